#include "shop/deals/UIShopDealSection.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/GeneralValues.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "menu/doors/Promotions.h"
#include "shop/deals/DealCardMotion.h"
#include "shop/deals/DealsManager.h"
#include "shop/deals/UIShopDealDescriptionPopup.h"
#include "shop/piggybank/GolfPiggyBankManager.h"
#include "ui/screens/UIManager.h"

REGISTER(UIShopDealSection, UIScrollableArea) {
    FIELDS(DealsImageObject, reducedFooter, TfTimer, TfReducedSubtitle, cards, updating, allShopDealItems);
}

bool UIShopDealSection::ShouldExist() {
    const GeneralConfigHandler& general = *ConfigurationHandlers::Current().GeneralConfigs;
    return PlayerData::Instance()->ActivityDetails->Level() < GeneralValues::GetMinLevelGroupShopRevampType() &&
           general.GetGroupShopRevampTypes() == GroupShopRevampTypes::Default;
}

bool UIShopDealSection::IsReduced() {
    const GolfPiggyBankManager* bank = GolfPiggyBankManager::Instance();
    const IPromotions* promotions = RoomAbove<IPromotions>();
    return (bank && bank->IsPiggyBankVisible()) || (promotions && (promotions->HasShopOffer() || !promotions->PrizePromotion().empty()));
}

void UIShopDealSection::OnCreate(const std::any&, UISectionScroller&) {
    const bool isReduced = IsReduced();
    DealsImageObject->SetActive(!isReduced);
    reducedFooter->SetActive(isReduced);
    DealsManager& deals = *DealsManager::Instance();
    deals.OnDealsChanged.Once(this, &UIShopDealSection::OnDealsChanged);
    deals.OnDealsAreEnding.Once(this, &UIShopDealSection::OnDealsAreEnding);
    deals.OnDealCardUpdated.Once(this, &UIShopDealSection::OnDealCardUpdated);
    for (size_t i = 0; i < allShopDealItems.size(); i++)
        allShopDealItems[i]->Tapped.Do(this, [i] { UIShopDealDescriptionPopup::ShowClubDeal(static_cast<int>(i)); });
    SetupCards();
    if (deals.GetThisDealIsEndingIn5Secs()) OnDealsAreEnding();
}

void UIShopDealSection::SetupCards() {
    const DealsManager& deals = *DealsManager::Instance();
    for (size_t i = 0; i < allShopDealItems.size(); i++) {
        const ShopCard* card = deals.GetThisDealCard(static_cast<int>(i));
        UIShopDealItem& item = *allShopDealItems[i];
        item.Object().SetActive(card != nullptr);
        if (card) item.SetupDeal(card->productId, card->price);
    }
}

void UIShopDealSection::OnDealsAreEnding() {
    updating->SetActive(true);
    for (const auto& item : allShopDealItems) item->Get<DealCardMotion>()->AnimateExit();
}

/// The new cards come one after the other, where the old ones have gone.
void UIShopDealSection::OnDealsChanged() {
    SetupCards();
    if (!updating->IsActiveSelf()) return;
    updating->SetActive(false);
    constexpr float step = 0.15f;
    float delay = 0;
    for (const auto& item : allShopDealItems) {
        if (item->Object().IsActive()) item->Get<DealCardMotion>()->AnimateEntrance(delay);
        delay += step;
    }
}

void UIShopDealSection::OnDealCardUpdated(int index, const ShopCard& card) {
    if (static_cast<size_t>(index) < allShopDealItems.size())
        allShopDealItems[static_cast<size_t>(index)]->SetupDeal(card.productId, card.price);
}

void UIShopDealSection::OnFrame() {
    const float left = DealsManager::Instance()->GetThisDealRemainingTime() - DealsClock::endingSeconds;
    cards->interactable = left > 0;
    const std::string time = left > 0 ? UIUtils::SecondsToTimeString(left, "0") : Translation::Text("new_deals_coming");
    TfTimer->SetText(time);
    TfReducedSubtitle->SetText(left > 0 ? Translation::Text("shop_deals_subtitle") + " " + time : time);
}
