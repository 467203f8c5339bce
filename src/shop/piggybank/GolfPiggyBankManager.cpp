#include "shop/piggybank/GolfPiggyBankManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/FeatureSwitches.h"
#include "config/handlers/GoalsConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "engine/data/Numbers.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "menu/UIHeader.h"
#include "menu/UIPopupPriorityManager.h"
#include "menu/doors/Purchases.h"
#include "menu/doors/Shop.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "protocol/PiggyBank.h"
#include "protocol/Shop.h"
#include "rewards/Delivery.h"
#include "shop/SoftPurchasesManager.h"
#include "shop/piggybank/PiggyBankNotice.h"
#include "shop/piggybank/PiggyBankPopups.h"
#include "shop/piggybank/UIOpenPiggyBankPage.h"
#include "ui/RoomsAbove.h"
#include "ui/popups/InputBlock.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/popups/WaitSign.h"
#include "ui/screens/UIManager.h"

using golf::req;
using PiggyBank::PiggyBankStatus;

REGISTER(GolfPiggyBankManager) {}

PiggyBankStatus::PiggyBankStatus(const golf::piggy& told)
    : id(told.id),
      current_progression(static_cast<int>(std::min(told.current_progression, told.goal))),
      max_progression(static_cast<int>(told.goal)),
      productId(told.product_id),
      cost{static_cast<int>(told.cost), told.currency, CostData::TypeOf(told.currency)} {
    for (const golf::piggy_reward& reward : told.rewards)
        rewards.push_back({static_cast<int>(reward.product_id), static_cast<int>(reward.amount)});
}

void GolfPiggyBankManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IPiggyBank>(this);
    UIPopupPriorityManager& popups = *UIPopupPriorityManager::GetOrCreate(true);
    popups.TurnOf(AutomaticPopup::FirstPiggyBank).Do(this, [this] {
        if (canShowEarnedPopup && IsPiggyBankVisible()) UIManager::Instance->Show<UIPiggyBankEarnedPopup>();
    });
    popups.TurnOf(AutomaticPopup::PiggyBank).Do(this, [this] {
        if (!unseen.empty())
            ShowOpened();
        else if (CanPiggyBankPopupBeShown())
            UIManager::Instance->Show<UIPiggyBankPopup>();
    });
}

// What the server tells

bool GolfPiggyBankManager::IsFeatureUnlocked() {
    const PlayerData* player = PlayerData::Instance();
    return PiggyBankFeatureConfig::IsFeatureEnabled() && player &&
           player->ActivityDetails->Level() >= ConfigurationHandlers::Current().golfPiggyBankConfigs->MinLevelForFeature;
}

void GolfPiggyBankManager::OnSessionStateReceived(const std::vector<golf::piggy_points>& told) {
    isBuying = false;
    opening.Stop();  // the home page comes first
    if (!PiggyBankFeatureConfig::IsFeatureEnabled()) return;
    PlayerData::Instance()->ActivityDetails->OnLevelChanged.Once(this, &GolfPiggyBankManager::OnLevelChanged);
    SendPiggyBankStatusRequest();
    if (told.empty()) return;
    points.clear();
    for (const golf::piggy_points& box : told) points.push_back({static_cast<int>(box.product_id), static_cast<int>(box.points)});
    std::ranges::reverse(points);  // of equals the last one comes first
    std::ranges::stable_sort(points, {}, &PiggyBank::PiggyBankPointsConfigData::points);
}

void GolfPiggyBankManager::OnLevelChanged(int) {
    if (status || asking.IsAwaited() || !IsFeatureUnlocked()) return;
    canShowEarnedPopup = true;
    SendPiggyBankStatusRequest();
}

void GolfPiggyBankManager::SendPiggyBankStatusRequest() {
    if (!IsFeatureUnlocked()) return status.reset();
    asking = Question::Ask<req::piggy_status_response>(golf::Message(req::get_piggy_status), this, [this](const auto& answer) {
        const auto* told = answer.Success();
        if (!told) return;
        isBuying = false;
        OnPiggyBankStatusReceived(told->piggy_bank ? &*told->piggy_bank : nullptr);
        if (status) CheckIfPlayerPrefAreWellSet();
    });
}

void GolfPiggyBankManager::OnPiggyBankStatusReceived(const golf::piggy* told) {
    const bool wasThere = status.has_value();
    status = told ? std::optional(PiggyBankStatus(*told)) : std::nullopt;
    OnPiggyBankStatusChangedAction.Raise();
    IShop* shop = RoomAbove<IShop>();
    if (shop && status.has_value() != wasThere) shop->RefreshItems();
}

void GolfPiggyBankManager::ReceivePiggyBankProgressionUpdateResponse(int told) {
    if (!status) return;
    isJustCompleted = false;
    const int before = status->current_progression, now = std::min(told, status->max_progression);
    if (now == before) return;
    status->current_progression = now;
    OnPiggyBankStatusUpdatedAction.Raise(before, now);
    if (auto* notices = GolfNotification::NotificationsManager::Instance())
        notices->EnqueueNotification(std::make_shared<PiggyBankNotifData>(before, now, status->max_progression));
    if (!status->IsCompleted()) return;
    isJustCompleted = true;
    Filled.Raise(status->id);
    CheckIfPlayerPrefAreWellSet();
}

// Buying

bool GolfPiggyBankManager::IsPiggyBankOwned() const {
    const ProductInfo* bought = PlayerData::Instance()->UserProducts->GetProductInfo(ProductIdsMapper::PiggyBank);
    return bought && bought->quantity > 0;
}

bool GolfPiggyBankManager::IsPiggyBankInAppPurchase() const {
    const ProductData* product = status ? ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(status->productId) : nullptr;
    return product && product->PurchaseType == "inapp_purchase";
}

void GolfPiggyBankManager::TryBuyPiggyBankRequest() {
    if (!IsPiggyBankCompleted() || isBuying) return;
    const CostData& cost = status->cost;
    const bool isPaid = IsPiggyBankOwned(), isForMoney = IsPiggyBankInAppPurchase();
    if (!isPaid && !isForMoney && !PlayerData::Instance()->CurrenciesData->CanAfford(cost.CurrencyType, cost.Cost))
        return UIManager::Instance->Get<UIHeader>()->GoToShopFor(cost.CurrencyType);
    Opened.Raise(status->id);
    if (isPaid) return Claim();
    if (!isForMoney) return TryBuyPiggyBank();
    if (IPurchases* store = RoomAbove<IPurchases>())
        store->Checkout(status->productId, [self = Ref<GolfPiggyBankManager>(this)](Prizes&) {
            if (self) self->Claim();
        });
}

/// The server sends what is in the bank right after its answer.
void GolfPiggyBankManager::TryBuyPiggyBank() {
    isBuying = true;
    SoftPurchasesManager::Instance()->RequestSoftPurchase({status->productId, status->cost},
                                                          [self = Ref<GolfPiggyBankManager>(this)](const auto& answer) {
                                                              if (!self) return;
                                                              if (const auto* sold = answer.Success())
                                                                  Delivery(*answer).Take(sold->product_updates);
                                                              else if (answer)
                                                                  self->ShowError();
                                                          });
    Start(WaitForPrizes());
}

/// It was paid with real money, or before.
void GolfPiggyBankManager::Claim() {
    isBuying = true;
    GolfNetworkManager::Send(golf::Message(req::claim_piggy));
    Start(WaitForPrizes());
}

Routine GolfPiggyBankManager::WaitForPrizes() {
    constexpr double patience = 15;  // seconds
    InputBlock untilTheyCome = InputBlock::Hold();
    WaitSign::Show();
    const double end = FrameTime::Now() + patience;
    while (isBuying && FrameTime::Now() < end) co_await NextFrame();
    untilTheyCome.Release();
    if (!isBuying) co_return;
    ShowError();
    SendPiggyBankStatusRequest();
}

void GolfPiggyBankManager::ShowError() {
    isBuying = false;
    UIFeedbackMessage::Say("feedback_error");
}

void GolfPiggyBankManager::ReceiveClaimPiggyBankResponse(const req& message) {
    isBuying = false;
    const golf::claim_piggy_response& claimed = message.claim_piggy_response_data.OrDefault();
    if (claimed.status != golf::claim_piggy_response::success) return;
    if (IsPiggyBankOwned())
        PlayerData::Instance()->UserProducts->UpdateProduct(ProductIdsMapper::PiggyBank, golf::user_info_update::product, 0, false);
    UIManager::Instance->Hide<UIPiggyBankPopup>();
    unseen = Delivery(message).Take(claimed.items_won);
    OnPiggyBankStatusReceived(claimed.next_piggy_bank ? &*claimed.next_piggy_bank : nullptr);
    CheckIfPlayerPrefAreWellSet();
    if (status) unseen.push_back(BoxItem::Make(ProductIdsMapper::PiggyBank, Numbers::ParseInt(status->id).value_or(1)));
    opening = Start(OpenNow());
}

/// It may have come with a new session, which ends this wait: then it is opened over the home page.
Routine GolfPiggyBankManager::OpenNow() {
    co_await NextFrame();
    const IMatchState* match = RoomAbove<IMatchState>();
    if (!match || match->IsOffgame()) ShowOpened();
}

void GolfPiggyBankManager::ShowOpened() {
    if (unseen.empty()) return;  // the home page was clear, and has shown it
    UIManager::Instance->Get<UIOpenPiggyBankPage>()->SetReceivedItems(std::move(unseen));
    unseen.clear();
    UIManager::Instance->Show<UIOpenPiggyBankPage>();
}

// The reminder

namespace {

/// A moment of the player that is kept as local ticks.
class Date {
public:
    explicit Date(const char* name) : key(PlayerData::Instance()->Id() + name) {}

    bool IsKnown() const { return Settings::Player().Has(key); }
    void SetNow() const { Settings::Player().SetText(key, std::to_string(WallClock::LocalTicks())); }
    void Forget() const { Settings::Player().Delete(key); }
    int64_t DaysSince() const {
        constexpr int64_t day = 24 * 60 * 60 * WallClock::ticksPerSecond;
        return (WallClock::LocalTicks() - Numbers::ParseWhole(Settings::Player().GetText(key)).value_or(0)) / day;
    }

private:
    std::string key;
};

Date LastCompleted() {
    return Date("_last_time_piggy_bank_completed");
}
Date LastReminder() {
    return Date("_last_time_piggy_bank_popup_shown");
}

}  // namespace

void GolfPiggyBankManager::CheckIfPlayerPrefAreWellSet() {
    const bool isFull = IsPiggyBankCompleted();
    if (isFull == LastCompleted().IsKnown()) return;
    if (isFull)
        LastCompleted().SetNow();
    else
        LastCompleted().Forget();
    LastReminder().Forget();
}

bool GolfPiggyBankManager::CanPiggyBankPopupBeShown() const {
    if (!IsPiggyBankVisible() || !LastCompleted().IsKnown()) return false;
    if (!LastReminder().IsKnown()) return true;
    if (LastReminder().DaysSince() == 0) return false;
    const int64_t days = LastCompleted().DaysSince();
    int64_t due = 1, next = 2;  // each is the sum of the two before
    while (due < days) next += std::exchange(due, next);
    return due == days;
}

void GolfPiggyBankManager::SetPiggyBankPopupShown() {
    LastReminder().SetNow();
}
