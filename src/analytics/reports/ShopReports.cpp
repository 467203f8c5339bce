/*
 * Reports visits to the shop, the popup with free things and the piggy bank. A shop visit is
 * gathered in shopVisit from entering to leaving: OnShopDoor notes the button beforehand, changes
 * of deals and purchases are added on the way, and OnShopExit sends it all as one shop_visit
 * event. The popup with free things works alike through freeItems, which taps and watched videos
 * change until the popup closes. Piggy bank events and collected coins need no such state and are
 * sent at once.
 */
#include "analytics/reports/ShopReports.h"

#include <algorithm>

#include "ads/GolfVideoAds.h"
#include "analytics/GolfHalvern.h"
#include "analytics/UIStateDetector.h"
#include "analytics/reports/ReportValues.h"
#include "config/handlers/ShopConfigurationHandler.h"
#include "config/player/ProductIdsMapper.h"
#include "engine/data/Numbers.h"
#include "engine/time/Clocks.h"
#include "menu/UIFooter.h"
#include "menu/doors/VideoLadder.h"
#include "protocol/Shop.h"
#include "shop/SoftPurchasesManager.h"
#include "shop/freerewards/FreeCoinsDataHandler.h"
#include "shop/freerewards/UIFreeCoinsPopup.h"
#include "shop/piggybank/GolfPiggyBankManager.h"
#include "shop/screen/UIShopPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(ShopReports) {}

namespace {

constexpr std::string_view proposed = "proposed", clicked = "clicked", notAvailable = "not_available";

/// Players know a bank by its level, which is its id.
Json LevelOf(const std::string& bank) {
    // The id "12" is sent as level 12; an id that is not a number is sent as 0.
    return Json::Object({{"piggy_bank_level", Numbers::ParseInt(bank).value_or(0)}});
}

const char* GetShopButtonStatus() {
    // Several of these marks may be active together; the first that matches wins, so the balloon
    // hides a new deal, and a new deal hides the small badge.
    const UIFooter& footer = *UIManager::Instance->Get<UIFooter>();
    return footer.IsFreeRewardBalloonActive() ? "collect_rewards_balloon"
           : footer.IsNewDealBadgeActive()    ? "new_deal"
           : footer.IsMiniBadgeActive()       ? "just_mini-badge"
                                              : "normal";
}

/// Some players have no daily offers in the shop that shows over another page.
bool AreDealsHiddenInPopup() {
    const ShopSectionConfig* section = UIShopPopup::FindSection(std::string("DailyOffers"));
    // A section that is not found counts as shown, so its deals are reported.
    return section && !section->ShowInPopup;
}

}  // namespace

void ShopReports::OnStart() {
    UIStateDetector::Instance()->Entered.Add(this, &ShopReports::OnScreenEntered);
    UIStateDetector::Instance()->Left.Add(this, &ShopReports::OnScreenLeft);
    Menu::ShopVisited.Add(this, &ShopReports::OnShopDoor);
    GolfDailyDealsManager::Instance()->OnDealsChanged.Add(this, &ShopReports::OnDealsChanged);
    SoftPurchasesManager::Instance()->Answered.Add(this, &ShopReports::OnVirtualPurchase);

    FreeCoinsDataHandler& bonus = *FreeCoinsDataHandler::Instance();
    bonus.OnRewardReadyListeners.Add(this, &ShopReports::OnRewardReady);
    bonus.CoinsCollected.Do(this, [](int coins) {
        GolfHalvern::Report("free_coins_collected", Json::Object({{"coins", coins}, {"placement", UIStateDetector::CurrentPage()}}));
    });
    UIFreeCoinsPopup::BoxTapped.Do(this, [this] { freeItems.FreeChest = clicked; });
    UIFreeCoinsPopup::CoinsTapped.Do(this, [this, &bonus] {
        freeItems.FreeCoins = clicked;
        // Read at the tap, because the exit of the popup sends the amount that was on offer when
        // the player took it.
        freeItems.FreeCoinsAmount = bonus.FreeCoinsBonusAmount();
    });
    GolfVideoAds::GetOrCreate(true)->OnVideoAdsWatched.Do(this, [this](const std::string& placement, const std::string&) {
        const IVideoLadder* videos = RoomAbove<IVideoLadder>();
        if (placement != GolfVideoAds::progressiveRewardAdId || !videos || !videos->Ladder()) return;
        // The prize index counts from 1, the vector from 0: prize 1 marks element 0. An index of 0
        // wraps round to a huge step, and index 5 gives step 4, past the four elements; the check
        // below drops both.
        const auto step = static_cast<size_t>(videos->Ladder()->prize_index - 1);
        if (step < freeItems.ProgressiveRewards.size()) freeItems.ProgressiveRewards[step] = true;
    });

    GolfPiggyBankManager& bank = *GolfPiggyBankManager::Instance();
    bank.PopupAppeared.Do(this, [](const std::string& id) { GolfHalvern::Report("piggy_bank_show", LevelOf(id)); });
    bank.Filled.Do(this, [](const std::string& id) { GolfHalvern::Report("piggy_bank_fill", LevelOf(id)); });
    bank.Opened.Do(this, [](const std::string& id) {
        Json event = LevelOf(id);
        event.Set("placement", UIStateDetector::CurrentPage());
        GolfHalvern::Report("piggy_bank_open", event);
    });
}

void ShopReports::OnScreenEntered(const std::string& name) {
    if (name == "ShopPopup") OnShopEnter();
    if (name == "FreeCoinsPopup") OnFreeItemsPopupEnter();
}

void ShopReports::OnScreenLeft(const std::string& name) {
    // The visit may already have ended with the purchase of a box, and OnShopExit needs one to be
    // there.
    if (name == "ShopPopup" && shopVisit) OnShopExit();
    if (name == "FreeCoinsPopup") OnFreeItemsPopupExit();
}

// The shop

void ShopReports::OnShopDoor(Menu::ShopDoor door) {
    // Indexed by the value of the door, so the order must follow Menu::ShopDoor.
    constexpr const char* names[] = {"footer", "currency_bar", "free_rewards"};
    const UIManager& screens = *UIManager::Instance;
    // A door used while the shop is already open, as popup or as page, must not replace the button
    // that led to this visit.
    if (screens.IsActiveInScene<UIShopPopup>() || screens.IsActiveInScene<UIShopPage>()) return;
    openingButton = names[static_cast<size_t>(door)];
    // Taken at the press, because the marks on the button may have changed by the time the visit
    // is reported.
    buttonStatus = GetShopButtonStatus();
}

void ShopReports::OnShopEnter() {
    shopVisit = {.entryTimeStamp = NativeTime::Now(),
                 .Origin = UIStateDetector::PreviousPage(),
                 .SectionEntry = UIShopPopup::SectionShownAtStartup,
                 .ShopWasShownAsPopup = UIManager::Instance->Get<UIShopPopup>()->IsShownAsPopup(),
                 .DealsItems = DealsItem::CreateDealsList()};
    // Random items settled by earlier purchases are carried over into the fresh list, so that the
    // deals show what the player really got.
    replacements.Apply(shopVisit->DealsItems);
}

void ShopReports::OnDealsChanged() {
    // Told of the change even when nobody is in the shop, because replacements outlives a single
    // visit.
    replacements.OnDealsChanged();
    if (!shopVisit || !GolfDailyDealsManager::Instance()->IsDealNew()) return;
    // The old deals are set aside before the new list takes their place; otherwise the purchases
    // noted on them would be missing from the report.
    shopVisit->ElapsedDealsItems.insert(shopVisit->ElapsedDealsItems.end(), shopVisit->DealsItems.begin(), shopVisit->DealsItems.end());
    shopVisit->DealsItems = DealsItem::CreateDealsList();
}

/// A box that was bought is opened at once: the visit ends with it.
void ShopReports::OnVirtualPurchase(const golf::purchase_product_result& purchase) {
    if (purchase.result != golf::purchase_product_result::success) return;
    const DailyOffer* deal = GolfDailyDealsManager::Instance()->GetCurrentOfferById(purchase.purchase_id);
    // Runs before the check for a visit, so that a purchase made outside the shop is still known
    // when OnShopEnter applies the replacements.
    if (deal) replacements.Detect(*deal, purchase);
    if (!shopVisit) return;
    if (deal) replacements.Apply(shopVisit->DealsItems);
    const std::uint64_t eventId = purchase.virtual_purchase_event_id;
    shopVisit->VirtualPurchaseEventIds.push_back(eventId);
    bool hasBox = false;
    for (const golf::user_info_update& update : purchase.product_updates) {
        // Both sides are compared through ItemOf, so that cards of a club match a deal that names
        // the club, and the reverse.
        const int received = ItemOf(update.product_id);
        const auto item =
            std::ranges::find_if(shopVisit->DealsItems, [&](const DealsItem& one) { return ItemOf(one.SettledId()) == received; });
        if (item != shopVisit->DealsItems.end()) item->OnPurchaseEvent(eventId);
        hasBox |= ProductIdsMapper::ProductIsBag(update.product_id);
    }
    // Waits until all updates are handled: OnShopExit empties shopVisit, whose deals the loop is
    // still searching.
    if (hasBox) OnShopExit();
}

void ShopReports::OnShopExit() {
    // Moves the visit out and leaves the member empty, so that the screen closing later does not
    // report it again. Callers must make sure that there is a visit.
    ShopVisitData ended = *std::exchange(shopVisit, {});
    // Settles the status of the deals still on offer before CreateDealItemDict writes them out
    // below.
    for (DealsItem& item : ended.DealsItems) item.UpdateStatusOnShopExit();
    Json items = Json::List(), purchases = Json::List();
    // Only deals_items is left empty when the popup hides the deals; purchases are listed either
    // way.
    const bool hasDeals = !(ended.ShopWasShownAsPopup && AreDealsHiddenInPopup());
    for (const auto* list : {&ended.DealsItems, &ended.ElapsedDealsItems})
        for (const DealsItem& item : *list)
            if (hasDeals) items.Add(item.CreateDealItemDict());
    // Here the replaced deals come first, so purchases from older offers precede those from the
    // current one. A deal bought twice gives two entries with the same item id.
    for (const auto* list : {&ended.ElapsedDealsItems, &ended.DealsItems})
        for (const DealsItem& item : *list)
            for (std::uint64_t id : item.PurchaseEventIds())
                purchases.Add(Json::Object({{"item_id", item.SettledId()}, {"purchase_event_id", id}}));

    Json event = Json::Object({{"deals_items", std::move(items)},
                               {"deals_purchases", std::move(purchases)},
                               {"duration", Rounded(NativeTime::Now() - ended.entryTimeStamp)},
                               {"placement", ended.Origin},
                               {"section_entry", ended.SectionEntry},
                               {"shop_button_placement", ended.ShopWasShownAsPopup ? "" : openingButton},
                               {"shop_button_status", ended.ShopWasShownAsPopup ? "" : buttonStatus}});
    Json ids = Json::List();
    for (std::uint64_t id : ended.VirtualPurchaseEventIds) ids.Add(id);
    if (ids.Size() > 0) event.Set("virtual_purchase_event_ids", Json::List({ids}));  // the service wants a list in a list
    GolfHalvern::Report("shop_visit", event);
    // Back to the defaults, so that a later visit that no door announced does not inherit this
    // button.
    openingButton = "";
    buttonStatus = "normal";
}

// What is free

void ShopReports::OnFreeItemsPopupEnter() {
    // Starts afresh, which also forgets taps and videos from an earlier visit; what is ready now
    // is then marked by OnRewardReady.
    freeItems = {.Placement = UIStateDetector::PreviousPage()};
    OnRewardReady();
}

void ShopReports::OnRewardReady() {
    const FreeCoinsDataHandler& bonus = *FreeCoinsDataHandler::Instance();
    // Also runs when a reward becomes ready while the popup is open, and then sets the status to
    // proposed whatever it was before.
    if (bonus.IsFreeCoinsBonusReady()) freeItems.FreeCoins = proposed;
    if (bonus.IsFreeChestBonusReady()) freeItems.FreeChest = proposed;
}

void ShopReports::OnFreeItemsPopupExit() {
    Json event = Json::Object(
        {{"free_chest_status", freeItems.FreeChest}, {"free_coins_status", freeItems.FreeCoins}, {"placement", freeItems.Placement}});
    if (freeItems.FreeCoins == clicked) event.Set("free_coins_amount", freeItems.FreeCoinsAmount);
    const IVideoLadder* videos = RoomAbove<IVideoLadder>();
    // Stays -1 without a ladder, which matches no step. With prize index 3 it is 2, so the third
    // step is proposed, while the others are clicked if their video was watched during this visit
    // and not available if not.
    const int next = videos && videos->Ladder() ? videos->Ladder()->prize_index - 1 : -1;
    for (size_t step = 0; step < freeItems.ProgressiveRewards.size(); step++) {
        const std::string_view status = freeItems.ProgressiveRewards[step] ? clicked
                                        : static_cast<int>(step) == next   ? proposed
                                                                           : notAvailable;
        event.Set("progressive_ad_" + std::to_string(step + 1) + "_status", status);
    }
    GolfHalvern::Report("free_items", event);
}
