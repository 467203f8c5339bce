#pragma once

#include <string>

#include "engine/objects/Component.h"

class Text;

/// Shows the time left on the text of its object. Counts on the device's own clock, so it is right after a pause of any length.
class CountdownShower final : public Component {
public:
    bool useActiveText = false, useFinishedText = false, useNotSetText = false;
    std::string activeTextId;  // its translation holds `targetToReplace` in place of the time
    std::string targetToReplace;
    std::string finishedTextId, notSetTextId;

    /// Once for each SetRemainigTime.
    Event<> OnTimeEnd;

    void SetRemainigTime(float seconds);
    /// No time is set any more.
    void Reset();
    /// Reads the translations anew.
    void Refresh();

    void OnWake() override;
    void OnEnable() override;
    void OnFrame() override { Update(); }

private:
    static constexpr float NotSet = -1;

    void Update();
    void Show(const std::string& text);
    void ShowNotSet();
    std::string TimeText(double remaining) const;

    Ref<Text> textUi;
    float remainingTimeAtSetup = NotSet;
    double timeAtSetup = 0;
    double lastUpdateTime = 0;
    bool shouldUpdate = false, forceUpdate = false, eventCalled = false;
    std::string activeText, notSetText, finishedText;
};
