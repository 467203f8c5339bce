#pragma once

#include "engine/animation/Animator.h"
#include "engine/objects/Event.h"
#include "promotions/displays/UIPromoGfx.h"

/// How the layout of an offer comes and goes in the shop, by the animator beside it. It can be used only while it stands still.
class PromoShopBadgeController : public Component {
public:
    Event<> idleEnterAction;

    bool IsInIdleState() const { return !Get<Animator>() || Get<Animator>()->IsIn("Idle"); }
    float ExitAnimationDuration() const;  // seconds
    void ForceIdleState();
    void TriggerEnterAnimation(bool advanceForward) { Move(advanceForward ? "EnterFromRight" : "EnterFromLeft"); }
    void TriggerExitAnimation(bool advanceForward) { Move(advanceForward ? "ExitToLeft" : "ExitToRight"); }

    virtual void SetButtonUnlockedState(bool on);

    void OnWake() override;

private:
    void Move(const char* trigger);
    void IdleEnterAnimationEvent(std::string state);
};
