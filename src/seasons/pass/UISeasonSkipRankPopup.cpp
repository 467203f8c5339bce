#include "seasons/pass/UISeasonSkipRankPopup.h"

#include "config/handlers/SeasonConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "seasons/pass/UISeasonMenu.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UISeasonSkipRankPopup, UIPopup) {
    FIELDS(tfCost, freeItemRect, premiumItemRect, pool);
    METHODS(Signal_OnSkipRelease);
}

void UISeasonSkipRankPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    SeasonManager& season = *SeasonManager::Instance();
    season.OnSeasonStatusChanged.WhileActive(this, &UISeasonSkipRankPopup::OnSeasonStatusChanged);
    const SeasonProgressionConfigData* rank = season.RankRow(season.Rank());
    if (!rank) return;
    cost = rank->SkipCost;
    tfCost->SetText(std::to_string(cost));
    const UISeasonItemData free = SeasonItemDataFactory::OfRank(*rank, PrizeType::FREE);
    const UISeasonItemData premium = SeasonItemDataFactory::OfRank(*rank, PrizeType::PREMIUM1);
    pool->Show(freeItem, free, free.itemStatus, *freeItemRect);
    pool->Show(premiumItem, premium, premium.itemStatus, *premiumItemRect);
}

void UISeasonSkipRankPopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    pool->Return(freeItem);
    pool->Return(premiumItem);
}

void UISeasonSkipRankPopup::OnSeasonStatusChanged() {
    if (SeasonManager::Instance()->State == SeasonState::INACTIVE) UIManager::Instance->Hide(*this);
}

void UISeasonSkipRankPopup::Signal_OnSkipRelease() {
    if (IsHiding()) return;
    UIManager::Instance->Hide(*this);
    if (!PlayerData::Instance()->CurrenciesData->CanAfford(CostData::HardCurrency, cost))
        return UIManager::Instance->Get<UISeasonMenu>()->OnCannotAffordSkipRank();
    GameSounds::Play("menu_stats_upgrade_ready");
    SeasonManager::Instance()->SendSkipRankRequest();
}
