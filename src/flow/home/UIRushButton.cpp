#include "flow/home/UIRushButton.h"

#include "config/FeatureSwitches.h"
#include "config/GeneralValues.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "ui/GameSounds.h"

REGISTER(UIRushButton) {
    FIELDS(lockedGO, TfRushButton, TfRushButtonLocked, TfRushButtonSubtitle, lockAnim);
    METHODS(Signal_OnButtonRelease);
}

void UIRushButton::Setup(MenuMoment) {
    Object().SetActive(RushGameplayTypeConfig::IsRushEnabled());
    const PlayerData* player = PlayerData::Instance();
    const int neededLevel = GeneralValues::GetMinThresholdForRush();
    const bool isLocked = RushGameplayTypeConfig::Config() == RushGameplayTypeConfig::available_at_level && player &&
                          player->ActivityDetails->Level() < neededLevel;
    lockedGO->SetActive(isLocked);
    TfRushButton->SetKey("menu_rush");
    TfRushButtonLocked->SetKey("menu_rush");
    TfRushButtonSubtitle->SetText(Translation::Text("unlocks_at_level_2", {{"$1", std::to_string(neededLevel)}}));
}

void UIRushButton::Signal_OnButtonRelease() {
    if (lockAnim->IsPlaying()) return;
    GameSounds::Play("refused");
    lockAnim->Play();
}
