#include "promotions/displays/PromoShopBadgeController.h"

#include "engine/animation/Clip.h"
#include "engine/objects/TypeInfo.h"

REGISTER(PromoShopBadgeController) {
    METHODS(TriggerEnterAnimation, TriggerExitAnimation);
}

void PromoShopBadgeController::OnWake() {
    if (Animator* turns = Get<Animator>()) turns->StateEntered.Once(this, &PromoShopBadgeController::IdleEnterAnimationEvent);
}

float PromoShopBadgeController::ExitAnimationDuration() const {
    if (const Animator* turns = Get<Animator>())
        for (const AnimationClip* clip : turns->Clips())
            if (clip->name.find("Exit") != std::string::npos) return clip->length;
    return 0;
}

void PromoShopBadgeController::ForceIdleState() {
    if (Animator* turns = Get<Animator>()) turns->Play("Idle");
    IdleEnterAnimationEvent("Idle");
}

void PromoShopBadgeController::Move(const char* trigger) {
    Animator* turns = Get<Animator>();
    if (!turns) return;
    turns->SetTrigger(trigger);
    SetButtonUnlockedState(false);
}

void PromoShopBadgeController::IdleEnterAnimationEvent(std::string state) {
    if (state != "Idle") return;
    SetButtonUnlockedState(true);
    idleEnterAction.Raise();
}

void PromoShopBadgeController::SetButtonUnlockedState(bool on) {
    if (UIPromoGfx* offer = Get<UIPromoGfx>()) on ? offer->UnlockBuyButtons() : offer->LockBuyButtons();
}
