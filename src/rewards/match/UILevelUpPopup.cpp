#include "rewards/match/UILevelUpPopup.h"

#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/TiersData.h"
#include "core/text/Translation.h"
#include "engine/data/Numbers.h"
#include "menu/CollectCurrency.h"
#include "menu/UIHeader.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UILevelUpPopup, UIPopup) {
    FIELDS(TfCongrats, TfLevelUp, TfLevel, TfCollectBtn, TfRewardLabel, TfRewardAmount, TfLevelUnlock, CollectBtn, medal, IconHardCurrGO,
           IconSoftCurrGO, RewardContainer, unlockSection);
    METHODS(Signal_OnCollectRelease);
}

std::string UILevelUpPopup::UnlockedTiers(int level) {
    std::string names;
    for (const TierConfig* tier : TiersData::GetOrderedUnlockedConfigTierListByLevel(level)) {
        if (tier->GameplayType != GameplayTypes::standard) continue;
        if (tier->IsProLevel()) return Translation::Text("unlock_all_pro_tier");
        names += (names.empty() ? "" : ", ") + tier->GetTierName();
    }
    return names;
}

void UILevelUpPopup::SetupReward(int level, std::shared_ptr<Earning> newAward) {
    if (award) award->Credit();
    award = std::move(newAward);
    const Earning& earning = *award;
    const bool hasReward = earning.Amount() > 0;
    RewardContainer->SetActive(hasReward);
    IconHardCurrGO->SetActive(earning.IsHardCurrency());
    IconSoftCurrGO->SetActive(!earning.IsHardCurrency());
    TfRewardAmount->SetText(Numbers::Grouped(earning.Amount()));
    newLevel = level;
    TfLevel->SetText(std::to_string(level));
    TfCongrats->SetKey("levelup_title");
    TfLevelUp->SetKey("levelup_descr");
    TfRewardLabel->SetKey("levelup_reward");
    TfCollectBtn->SetKey(hasReward ? "menu_collect" : "menu_continue");
    const std::string tiers = UnlockedTiers(level);
    unlockSection->SetActive(!tiers.empty());
    TfLevelUnlock->SetText(Translation::Text("unlock_gameplay_descr") + "\n" + tiers);
    CollectBtn->Object().SetActive(true);
}

void UILevelUpPopup::Signal_OnCollectRelease() {
    if (!CollectBtn->Object().IsActive() || IsHiding()) return;
    CollectBtn->Object().SetActive(false);
    UIManager::Instance->Show<UIHeader>();
    if (award) CollectCurrency(*award, RewardContainer->Position());
    Start(CloseLater());
}

Routine UILevelUpPopup::CloseLater() {
    co_await Seconds(0.6f);
    UIManager::Instance->Hide(*this);
}

void UILevelUpPopup::PlayShowSound() {
    GameSounds::Play("menu_congratulation_panel");
}

void UILevelUpPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    AppStateManager::ChangeMinor("LevelUpPopup");
    Start(RaiseLevel());
}

Routine UILevelUpPopup::RaiseLevel() {
    constexpr float untilItIsSeen = 0.85f, untilItIsLargest = 0.1f;
    TfLevel->SetText(std::to_string(newLevel - 1));
    co_await Seconds(untilItIsSeen);
    if (medal) medal->Restart("levelMedalRises");
    GameSounds::Play("club_gains_3");
    co_await Seconds(untilItIsLargest);
    TfLevel->SetText(std::to_string(newLevel));
}

void UILevelUpPopup::InvokeHideEnd() {
    if (award) award->Credit();  // closed by something else
    UIPopup::InvokeHideEnd();
    AppStateManager::StepBack();
}
