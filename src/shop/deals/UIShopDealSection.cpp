#include "shop/deals/UIShopDealSection.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/GeneralValues.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "shop/deals/DealCardMotion.h"
#include "shop/deals/DealsManager.h"
#include "shop/deals/UIShopDealDescriptionPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UIShopDealSection, UIScrollableArea) {
    Field("TfTimer", &UIShopDealSection::TfTimer);
    Field("allShopDealItems", &UIShopDealSection::allShopDealItems);
}

bool UIShopDealSection::ShouldExist() {
    const GeneralConfigHandler& general = *ConfigurationHandlers::Current().GeneralConfigs;
    return PlayerData::Instance()->ActivityDetails->Level() < GeneralValues::GetMinLevelGroupShopRevampType() &&
           general.GetGroupShopRevampTypes() == GroupShopRevampTypes::Default;
}

void UIShopDealSection::OnCreate(const std::any&, UISectionScroller&) {
    DealsManager& deals = *DealsManager::Instance();
    deals.OnDealsChanged.Once(this, &UIShopDealSection::OnDealsChanged);
    deals.OnDealsAreEnding.Once(this, &UIShopDealSection::OnDealsAreEnding);
    deals.OnDealCardUpdated.Once(this, &UIShopDealSection::OnDealCardUpdated);
    for (size_t i = 0; i < allShopDealItems.size(); i++)
        allShopDealItems[i]->Tapped.Do(this, [i] { UIShopDealDescriptionPopup::ShowClubDeal(static_cast<int>(i)); });
    OnDealsChanged();
}

void UIShopDealSection::OnDealsChanged() {
    const DealsManager& deals = *DealsManager::Instance();
    for (size_t i = 0; i < allShopDealItems.size(); i++) {
        const ShopCard* card = deals.GetThisDealCard(static_cast<int>(i));
        UIShopDealItem& item = *allShopDealItems[i];
        item.Object().SetActive(card != nullptr);
        item.Get<DealCardMotion>()->Rest();
        if (!card) continue;
        item.SetupDeal(card->productId, card->price);
        if (deals.GetThisDealIsEndingIn5Secs()) item.SetNotBuyable(false);
    }
}

void UIShopDealSection::OnDealsAreEnding() {
    for (const auto& item : allShopDealItems) item->SetNotBuyable(true);
}

void UIShopDealSection::OnDealCardUpdated(int index, const ShopCard& card) {
    if (static_cast<size_t>(index) < allShopDealItems.size())
        allShopDealItems[static_cast<size_t>(index)]->SetupDeal(card.productId, card.price);
}

void UIShopDealSection::OnFrame() {
    const float left = DealsManager::Instance()->GetThisDealRemainingTime() - DealsClock::endingSeconds;
    TfTimer->SetText(left > 0 ? Translation::Text("shop_deals_subtitle") + " " + UIUtils::SecondsToTimeString(left, "0")
                              : Translation::Text("new_deals_coming"));
}
