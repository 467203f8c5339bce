#include "shop/ShopSession.h"

#include "protocol/Request.h"
#include "shop/Store.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"
#include "shop/deals/DealsManager.h"
#include "shop/freerewards/FreeCoinsDataHandler.h"
#include "shop/piggybank/GolfPiggyBankManager.h"

void ShopSession::TakeFreeCoins(const golf::session_state& state) {
    if (auto* bonus = FreeCoinsDataHandler::Instance()) bonus->UpdateData(state.free_bonus_status);
}

void ShopSession::TakeDeals(const golf::session_state& state) {
    if (auto* deals = DealsManager::Instance()) deals->SetupDeals(*state.shop_deal_status);
}

void ShopSession::TakeDailyDeals(const golf::session_state& state) {
    auto* deals = GolfDailyDealsManager::Instance();
    if (deals && state.new_shop_deal_status) deals->ReceivedDataFromServer(*state.new_shop_deal_status);
}

void ShopSession::StartStore(const golf::session_state& state) {
    if (Store* store = Store::Instance()) store->StartSession(state.is_paying_customer);
}

void ShopSession::TakePiggyBank(const golf::session_state& state) {
    if (auto* bank = GolfPiggyBankManager::Instance()) bank->OnSessionStateReceived(state.piggy_points);
}
