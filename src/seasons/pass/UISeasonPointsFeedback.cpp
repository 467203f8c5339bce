#include "seasons/pass/UISeasonPointsFeedback.h"

#include "core/time/TimeManager.h"
#include "seasons/pass/SeasonManager.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UISeasonPointsFeedback, UIPopup) {
    FIELDS(anim, tfAmount, claimGroup);
}

void UISeasonPointsFeedback::PlayShowSound() {
    GameSounds::Play("reward_trophy_increase");
}

void UISeasonPointsFeedback::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    animTime = -1;
    claimGroup->SetActive(SeasonManager::Instance()->HowManyClaimablesPrizes() > 0);
}

void UISeasonPointsFeedback::ShowAnimation(const Vector3& position, int amount) {
    anim->Object().SetPosition(position);
    tfAmount->SetText("+" + std::to_string(amount));
    anim->Restart();
    animTime = GetAnimTime();
}

void UISeasonPointsFeedback::OnFrame() {
    if (animTime <= 0) return;
    animTime -= TimeManager::deltaTime();
    if (animTime <= 0) UIManager::Instance->Hide(*this);
}
