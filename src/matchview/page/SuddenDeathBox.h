#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Text.h"

/// The last seconds of a hole, over a classic match. Moves the match's clock on, and ends the hole for the local player with it.
class SuddenDeathBox final : public Component {
public:
    Ref<SceneObject> SuddenDeathGo, SuddenDeathTimerGo, SuddenDeathTextGo;
    Ref<Text> SuddenDeathTimerText, SuddenDeathText;
    Ref<ClipPlayer> SuddenDeathAnim;

    /// Each frame, except during a countdown.
    void Step();

    void OnPause(bool paused) override;

private:
    static bool IsLocalPlayerDone();
    static bool IsEveryoneDone();
    void ShowText();
    void ShowTime(float timeLeft);
    void TimeIsUp() const;

    int suddenDeathCursor = 0;  // the second that stands there; 0 for none
    double lastStep = 0;        // real time
};
