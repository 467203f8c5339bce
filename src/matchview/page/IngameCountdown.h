#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Text.h"

/// "Ready? Go!", or what the shootout is about. Nobody can shoot before it ends.
class IngameCountdown final : public Component {
public:
    Ref<SceneObject> ReadyStartGo, Ready, StartGO;
    Ref<Text> ReadyText, StartText;
    Ref<ClipPlayer> ReadyAnim, StartAnim;

    Ref<SceneObject> ShootoutGO, ShootoutSubtitleGO;
    Ref<Text> ShootoutTitle, ShootoutPlace, ShootoutPlaceGlow, ShootoutSubtitle;
    Ref<ClipPlayer> ShootoutAnim, ShootoutSubtitleAnim;
    float WaitingTimeSubtitileShootout = 0.5f;  // seconds, once the player can play

    Event<> Ended;

    void StartReady(float seconds);
    void StartShootout(float seconds);
    void Stop();

    /// Each frame. True while it counts.
    bool Step(float seconds);

private:
    void Begin(float seconds);
    void Go();
    void HideWhenDone();
    void ShowPlace();
    Routine ShowSubtitle();

    float countDownDuration = 0, countDownTimer = 0;
    bool isEndedCountDownAnimation = true;
    RoutineHandle showingSubtitle;
};
