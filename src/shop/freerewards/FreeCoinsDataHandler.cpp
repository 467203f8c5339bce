#include "shop/freerewards/FreeCoinsDataHandler.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/FeatureSwitches.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "core/gameevents/AchievementEvent.h"
#include "engine/time/Clocks.h"
#include "menu/Menu.h"
#include "menu/UIPopupPriorityManager.h"
#include "menu/doors/PrizePopup.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "protocol/Shop.h"
#include "rewards/Delivery.h"
#include "rewards/boxes/BoxesManager.h"
#include "ui/screens/UIManager.h"

REGISTER(FreeCoinsDataHandler) {}

// One of them

void FreeCoinsDataHandler::Bonus::Take(const golf::free_bonus& state) {
    readyAt = NativeTime::Now() + std::max(state.interval_in_secs - state.secs_since_last, 0);
    amount = state.delta_amount;
}

float FreeCoinsDataHandler::Bonus::SecondsLeft() const {
    const double left = readyAt - NativeTime::Now();
    return readyAt < 0 || left < 0 ? -1 : static_cast<float>(left);
}

bool FreeCoinsDataHandler::Bonus::IsReady() const {
    const GolfNetworkManager* network = GolfNetworkManager::Instance();
    return readyAt >= 0 && SecondsLeft() <= 0 && !collecting.IsAwaited() && network && network->IsConnected();
}

// Both

void FreeCoinsDataHandler::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IFreeCoins>(this);
    ServeRoomsBelow<IFreeChest>(this);
}

void FreeCoinsDataHandler::UpdateData(const std::vector<golf::free_bonus>& bonuses) {
    for (const golf::free_bonus& bonus : bonuses)
        (bonus.type == golf::free_bonus::chest ? FreeChestBonusData : FreeCoinsBonusData).Take(bonus);
    freeCoinsBonusReady = freeChestBonusReady = false;
}

void FreeCoinsDataHandler::OnFrame() {
    const bool areCoinsReady = IsFreeCoinsBonusReady(), isChestReady = IsFreeChestBonusReady();
    if (areCoinsReady == freeCoinsBonusReady && isChestReady == freeChestBonusReady) return;
    freeCoinsBonusReady = areCoinsReady;
    freeChestBonusReady = isChestReady;
    OnRewardReadyListeners.Raise();
}

bool FreeCoinsDataHandler::IsFreeCoinsBonusReady() const {
    return FreeCoinsBonusData.IsReady();
}
bool FreeCoinsDataHandler::IsFreeChestBonusReady() const {
    return IsFreeChestActive() && FreeChestBonusData.IsReady();
}

int FreeCoinsDataHandler::FreeCoinsBonusAmount() const {
    return std::max(FreeCoinsBonusData.amount, ConfigurationHandlers::Current().GeneralConfigs->GetIntValue("freeCoinsBonus", 500));
}
bool FreeCoinsDataHandler::IsFreeChestActive() const {
    return ConfigurationHandlers::Current().GeneralConfigs->GetBoolValue("isFreeChestEnabled", false);
}

// Collecting

void FreeCoinsDataHandler::Collect(Bonus& bonus, bool isChest, std::function<void(const golf::req&)> collected) {
    if (bonus.collecting.IsAwaited()) return;
    using Request = golf::collect_free_bonus_request;
    golf::req request = golf::Message<golf::req::collect_free_bonus_request>({.type = isChest ? Request::chest : Request::coins});
    bonus.collecting = Question::Ask<golf::req::collect_free_bonus_response>(
        std::move(request), this, [&bonus, collected = std::move(collected)](const auto& answer) {
            const auto* result = answer.Success();
            if (!result) return;
            bonus.Take(*result->next_bonus);
            collected(*answer);
        });
}

void FreeCoinsDataHandler::CollectCoins(std::function<void(Prizes&)> collected) {
    Collect(FreeCoinsBonusData, false, [this, collected = std::move(collected)](const golf::req& answer) {
        const auto& paid = answer.collect_free_bonus_response_data->result;
        if (paid) {
            AchievementEvent.Raise("free_coins", {{"amount", paid->delta_amount}});
            CoinsCollected.Raise(paid->delta_amount);
            Prizes prizes = Delivery(answer).Take(std::vector{*paid});
            if (!prizes.empty()) collected(prizes);
            Delivery::CreditAll(prizes);
        }
        OnRewardReadyListeners.Raise();
    });
}

void FreeCoinsDataHandler::CollectCoinsInPopup(std::function<void()> closed) {
    CollectCoins([closed = std::move(closed)](Prizes& prizes) {
        RoomAbove<IPrizePopup>()->Show(
            {.titleKey = "freecoins_reward_title", .item = std::exchange(prizes, {}).front(), .collected = closed});
    });
}

bool FreeCoinsDataHandler::AsksToSignInFirst() {
    if (FreeCoinsConfig::Config() != FreeCoinsConfig::only_with_fb_login || Menu::IsSignedInWithFacebook()) return false;
    if (UIObject* invitation = Menu::Open("UIFacebookInviteLoginPopup")) invitation->Call("Setup", true);
    UIPopupPriorityManager::GetOrCreate()->FacebookLoginPrizeCollected.Once(this, &FreeCoinsDataHandler::OnSignInPrizeCollected);
    wantsCoinsAfterSignIn = true;
    return true;
}

void FreeCoinsDataHandler::OnSignInPrizeCollected() {
    if (std::exchange(wantsCoinsAfterSignIn, false)) Start(CollectWhenBoxIsOpen());
}

/// The prize may be a box.
Routine FreeCoinsDataHandler::CollectWhenBoxIsOpen() {
    do co_await NextFrame();
    while (UIManager::Instance->FindShown("UIOpenBoxPage"));
    CollectCoinsInPopup();
}

void FreeCoinsDataHandler::RequestContents() {
    Collect(FreeChestBonusData, true, [this](const golf::req& answer) {
        const golf::free_bonus bonus = answer.collect_free_bonus_response_data->next_bonus.OrDefault();
        if (bonus.items_won.empty())
            UIManager::Instance->Show("UIMain");  // it wasn't due
        else
            BoxesManager::Instance()->OnFreeChestResponse(Delivery(answer).Take(bonus.items_won));
        OnRewardReadyListeners.Raise();
    });
}
