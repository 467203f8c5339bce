#include "seasons/pass/UISeasonUnlockPopup.h"

#include "engine/time/Clocks.h"
#include "presentation/audio/GameAudioManager.h"
#include "ui/screens/UIManager.h"

REGISTER(UISeasonUnlockPopup, UIPopup) {
    FIELDS(tfDescription, explosion, goldLock, silverLock, durationBase);
}

void UISeasonUnlockPopup::PlayShowSound() {
    GameSounds::Play("season_padlock");
}

void UISeasonUnlockPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    duration = durationBase;
}

void UISeasonUnlockPopup::Setup(bool isSeasonPassUnlock) {
    tfDescription->SetKey(isSeasonPassUnlock ? "battle_pass_unlocked" : "battle_pass_tier_unlock");
    explosion->SetActive(isSeasonPassUnlock);
    goldLock->SetActive(isSeasonPassUnlock);
    silverLock->SetActive(!isSeasonPassUnlock);
    if (!isSeasonPassUnlock) return GameSounds::Play("lucky_hole_in_one");
    GameSounds::Play("lucky_ball_in_area_ok", 0.4f);
    if (GameAudioManager* sounds = GameAudioManager::Instance.Get()) sounds->PlaySoundDelayed("reward_you_win_in", 3.82f);
}

void UISeasonUnlockPopup::OnFrame() {
    if (duration <= 0) return;
    duration -= FrameTime::Delta();
    if (duration <= 0) UIManager::Instance->Hide(*this);
}
