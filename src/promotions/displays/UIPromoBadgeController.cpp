#include "promotions/displays/UIPromoBadgeController.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/objects/TypeInfo.h"

REGISTER(UIPromoBadgeController_Shop) {
    FIELDS(btDefault);
}
REGISTER(UIPromoBadgeController, UIPromoBadgeController_Shop) {
    FIELDS(enterAnimName, exitAnimName, enterAnimSpeed, exitAnimSpeed);
    METHODS(OnShow, Hide, StartExitAnim);
}

void UIPromoBadgeController_Shop::OnWake() {
    if (btDefault) btDefault->SetActive(false);
}

void UIPromoBadgeController::OnWake() {
    UIPromoBadgeController_Shop::OnWake();
    ClipPlayer& clips = *Get<ClipPlayer>();
    if (ClipState* enter = clips.State(enterAnimName)) enter->speed = enterAnimSpeed;
    if (ClipState* exit = clips.State(exitAnimName)) exit->speed = exitAnimSpeed;
}

void UIPromoBadgeController::OnShow() {
    if (!isBadgeVisibilityLocked) SetupPromoBadge();
}

void UIPromoBadgeController::SetupPromoBadge() {
    Object().SetActive(true);
    ClipPlayer& clips = *Get<ClipPlayer>();
    if (!clips.DefaultClip()) return;
    clips.Reset();
    clips.Play(enterAnimName);
}

void UIPromoBadgeController::Hide() {
    Get<ClipPlayer>()->Stop();
    currentAnimBeforeDisable.clear();
    Object().SetActive(false);
}

void UIPromoBadgeController::StartExitAnim() {
    Get<ClipPlayer>()->Play(exitAnimName);
}

float UIPromoBadgeController::GetExitAnimationDuration() const {
    return Get<ClipPlayer>()->Length(exitAnimName);
}

void UIPromoBadgeController::SetVisible(bool isVisible) {
    isBadgeVisibilityLocked = !isVisible;
    Object().SetActive(isVisible);
    if (isVisible) SetupPromoBadge();
}

void UIPromoBadgeController::OnFrame() {
    ClipPlayer& clips = *Get<ClipPlayer>();
    currentAnimBeforeDisable.clear();
    for (const std::string& name : {enterAnimName, exitAnimName})
        if (clips.IsPlaying(name)) {
            currentAnimBeforeDisable = name;
            currentAnimTimeBeforeDisable = clips.State(name)->NormalizedTime();
            return;
        }
}

void UIPromoBadgeController::OnEnable() {
    if (currentAnimBeforeDisable.empty()) return;
    ClipPlayer& clips = *Get<ClipPlayer>();
    clips.Stop();
    if (clips.Play(currentAnimBeforeDisable)) clips.State(currentAnimBeforeDisable)->SetNormalizedTime(currentAnimTimeBeforeDisable);
}
