#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

namespace golf {
struct item_won;
}

/// One step of the ladder of videos, with its prize.
class ProgressiveRewardAdContent final : public Component {
public:
    enum State { Idle, Collected, Disabled };  // Idle: the next one

    Ref<Text> LogoNumber, AmountText;
    Ref<ImageView> PrizeIcon, card, videoIcon;
    Ref<SceneObject> shineEffect, collectButton, collectedMark;
    Ref<SceneObject> collectFx, resetFx;
    Ref<ClipPlayer> animator;

    Event<> Tapped;

    /// `size` of the picture, which grows with each prize of one kind.
    void Setup(int position, const golf::item_won& prize, int size, State state);
    /// With a movement, when it has changed.
    void SetState(State state);
    /// All steps are there again: this one comes after so many seconds.
    void ComeAgain(float delay);
    State GetCurrentState() const { return currentState; }
    Vector3 PrizePosition() const { return PrizeIcon->Object().Position(); }

    void Signal_OnCollectRelease();

private:
    void ShowState();
    Routine AppearAfter(float delay);

    State currentState = Disabled;
};
