// What the server tells the shop by itself.
#include "menu/UIPopupPriorityManager.h"
#include "net/link/BaseCallbackHandler.h"
#include "protocol/Request.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"
#include "shop/deals/DealsManager.h"

namespace {

class OnShopDeal final : public BaseCallbackHandler {
public:
    OnShopDeal() {
        RegisterEvent<golf::req::shop_cards>(&OnShopDeal::ClubDeals);
        RegisterEvent<golf::req::update_shop_cards>(&OnShopDeal::DailyDeals);
    }

private:
    void ClubDeals(const golf::req& message) {
        if (auto* deals = DealsManager::Instance(); deals && message.shop_card_data) deals->SetupDeals(*message.shop_card_data);
    }
    void DailyDeals(const golf::req& message) {
        auto* deals = GolfDailyDealsManager::Instance();
        if (deals && message.shop_deal_status_data) deals->ReceivedDataFromServer(*message.shop_deal_status_data);
    }
};
CALLBACK_HANDLER(OnShopDeal)

class OnDailyBonus final : public BaseCallbackHandler {
public:
    OnDailyBonus() { RegisterEvent<golf::req::trigger_daily_bonus>(&OnDailyBonus::Received); }

private:
    void Received(const golf::req&) {
        if (auto* popups = UIPopupPriorityManager::Instance()) popups->OnDailyBonusReceived();
    }
};
CALLBACK_HANDLER(OnDailyBonus)

}  // namespace
