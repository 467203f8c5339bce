#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// A short message over the match that goes by itself.
class MatchFlyer : public UIFlyer {
public:
    void InvokeShowEnd() override;
    /// It is in nobody's way: the key means the match.
    void OnBackButton() override;
};

/// A finished hole of a classic match.
class UIFlyerScoreClassic final : public MatchFlyer {
public:
    Ref<Text> pointsText, holeInCountText;
    void SetMessage() override;
};

/// A finished hole of a rush match.
class UIFlyerScoreRush final : public MatchFlyer {};

class UIFlyerHoleInOne final : public MatchFlyer {
public:
    Ref<AnimationClip> showInClassic, showInRush;  // the next hole of a rush doesn't wait
    void SetMessage() override;
};

class UIFlyerShootoutMiss final : public MatchFlyer {};

/// It has left the course, or lies in deep water.
class UIFlyerLostBall final : public MatchFlyer {};

/// The time is up.
class UIFlyerSuddenDeath final : public MatchFlyer {};

/// Somebody has finished a hole. Stays until it is hidden.
class UIFlyerHoleCompleted final : public UIFlyer {
public:
    Ref<Text> text;
    Color baseColor, playerNameColor{1, 1, 0, 1}, holeNameColor{1, 1, 0, 1};
    void SetMessage(const std::string& playerName, const std::string& holeName);
    using UIFlyer::SetMessage;
};

/// A ball power works from now on. Stays until it is hidden.
class UIFlyerPowerActivated final : public UIFlyer {
public:
    Ref<Text> text;
    Color powerNameColor{1, 1, 0, 1};
    void SetMessage(const std::string& powerName);
    using UIFlyer::SetMessage;
};
