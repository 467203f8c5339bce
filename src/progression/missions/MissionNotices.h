#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/canvas/Text.h"
#include "notices/ProgressNotice.h"
#include "progression/missions/Mission.h"
#include "progression/missions/MissionPicture.h"
#include "ui/screens/UIObject.h"

/// A mission has come further.
class MissionNotifData final : public GolfNotification::ProgressData {
public:
    MissionNotifData(const ZOMissions::Mission& mission, std::uint32_t before, std::uint32_t now);

    const std::string MissionId;

    bool IsObsolete() const override;
};

class UIMissionProgressNotice final : public GolfNotification::ProgressNotice {
public:
    Ref<Text> tfMissionTitle;
    Ref<MissionPicture> missionIcon;

protected:
    void Fill(const GolfNotification::ProgressData& data) override;
};

/// A short line in the match, right when something special was counted.
class UIFlyerMissionFeedback final : public UIFlyer {
public:
    Ref<Text> tfLabel;

    void Setup(const std::string& text) { stringToShow = text; }

    void InvokeShowStart() override;
    void InvokeShowEnd() override;

private:
    std::string stringToShow;
};

/// Tells the player how the missions get on.
class GolfMissionProgressNotifier final : public Component {
public:
    void OnStart() override;

private:
    void OnMissionProgressChanged(const ZOMissions::Mission& mission, std::uint32_t before, std::uint32_t now);
    void OnScoreRequested(const ZOMissions::Mission& mission, std::uint32_t before, std::uint32_t now);
    Routine ShowFlyer(std::string text);

    std::map<std::string, std::weak_ptr<MissionNotifData>> MissionNotifications;  // the last one of each mission
};
