#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Effects.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

struct TierConfig;

/// Slides in below a tier's card while its starter kit is offered.
class UIStarterKitBt final : public Component {
public:
    Ref<SceneObject> rootGo;
    Ref<ClipPlayer> anim;  // "StarterKitBt@Enter" and "StarterKitBt@Exit"
    Ref<ImageView> bg;
    Ref<Text> txtDescription, txtTimer, txtButton;
    Ref<Outline> shwDescription, shwTimer;

    /// Each frame, with the tier in the middle.
    void Setup(bool canShow, const TierConfig* tierConfig);
    void OnInvokeHideEnd();
    void Signal_OnBtTierRelease();

    void OnWake() override;
    void OnFrame() override;

private:
    enum class State { Inactive, Download, Show, Idle, Hide };
    void SwitchState(State next);
    void SetupGfx();
    void UpdateTimer();

    State state = State::Inactive;
    int tierId = 0, starterKitId = 0;
    bool wasVisible = false;
    double lastUpdateTime = 0;  // of the game
};
