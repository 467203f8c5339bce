#include "menu/UIPopupPriorityManager.h"

#include <algorithm>

#include "config/ConfigurationManager.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "engine/objects/TypeInfo.h"
#include "menu/Menu.h"
#include "menu/doors/PrizePopup.h"
#include "menu/doors/Promotions.h"
#include "net/login/OnConfigurationChanged.h"
#include "protocol/Request.h"
#include "protocol/Settings.h"
#include "ui/RoomsAbove.h"
#include "ui/screens/UIManager.h"

REGISTER(UIPopupPriorityManager) {}

namespace {

std::shared_ptr<BoxItem> Money(bool isHardCurrency, int amount) {
    return BoxItem::Make(isHardCurrency ? ProductIdsMapper::HardCurrency : ProductIdsMapper::SoftCurrency, amount);
}

/// For a gift that the new balances hold already: they show it when the player has collected it.
std::shared_ptr<BoxItem> TakeOff(const Earning& gift) {
    CurrenciesData& balances = *PlayerData::Instance()->CurrenciesData;
    gift.IsHardCurrency() ? balances.SpendHardCurrency(gift.Amount(), false) : balances.SpendSoftCurrency(gift.Amount(), false);
    return Money(gift.IsHardCurrency(), gift.Amount());
}

}  // namespace

void UIPopupPriorityManager::OnSessionStateReceived(const golf::session_state& data) {
    const bool isSamePlayer = session && session->player == data.user_id;
    gift = gift && isSamePlayer ? TakeOff(gift->earning) : nullptr;
    session = Session{.player = data.user_id,
                      .isClientUpdateAvailable = data.is_client_update_available,
                      .dailyBonus = data.daily_bonus_quantity,
                      .isDailyBonusHard = data.daily_bonus_type == golf::session_state::cash};
    canUpgradeGamePrize = true;
    showFacebookInviteLogin = false;
    if (!data.upgrade_bonus) return;

    session->upgradePrize = data.upgrade_bonus->delta_amount;
    session->isUpgradePrizeHard = data.upgrade_bonus->type == golf::user_info_update::cash;
    PlayerData* player = PlayerData::Instance();
    if (session->upgradePrize <= 0 || !player || !RoomAbove<IPrizePopup>()) return;
    // The balances hold it already: it is taken off until the player has collected it.
    if (session->isUpgradePrizeHard)
        player->CurrenciesData->SpendHardCurrency(session->upgradePrize, true);
    else
        player->CurrenciesData->SpendSoftCurrency(session->upgradePrize, true);
}

void UIPopupPriorityManager::OnConfigurationChangedReceived(const golf::configuration_changed& data) {
    newConfigurationVersion = data.new_configuration_version;
}

bool UIPopupPriorityManager::ConfigurationNeedUpdate() const {
    ConfigurationManager* configuration = ConfigurationManager::Instance();
    return newConfigurationVersion && configuration && configuration->GetUsedConfigurationVersion() < *newConfigurationVersion;
}

void UIPopupPriorityManager::OnWake() {
    Manager::OnWake();
    OnConfigurationChanged::Announced.Once(this, &UIPopupPriorityManager::OnConfigurationChangedReceived);
    TurnOf(AutomaticPopup::NewConfiguration).Once(this, &UIPopupPriorityManager::CheckUpdateConfigNeeded);
    TurnOf(AutomaticPopup::UpgradeInvite).Once(this, &UIPopupPriorityManager::CheckUpgradeGameInvite);
    TurnOf(AutomaticPopup::UpgradePrize).Once(this, &UIPopupPriorityManager::CheckUpgradeGamePrize);
    TurnOf(AutomaticPopup::FacebookInvitePrize).Once(this, &UIPopupPriorityManager::CheckFacebookInvitePrize);
    TurnOf(AutomaticPopup::FacebookInviteLogin).Once(this, &UIPopupPriorityManager::CheckFacebookInviteLogin);
}

// One pass

void UIPopupPriorityManager::OnFrame() {
    IMatchState* match = RoomAbove<IMatchState>();
    if (!UIManager::Instance || !match || !match->IsOffgame()) return;
    if (match->ShowsLuckyShotAtStartup() || UIManager::Instance->FindShown("UILuckyShotInGamePage")) return;

    CheckFacebookLoginPrize();
    CheckFirstSessionGift();
    for (Event<>& turn : turns) {
        RefreshNativePopups();
        if (!IsHomePageClear() || match->IsInTutorial()) {
            if (IsHomePageActive()) HomePageCovered.Raise();
            return;
        }
        turn.Raise();
    }
}

bool UIPopupPriorityManager::IsHomePageActive() {
    return UIManager::Instance->FindShown("UIMain") != nullptr;
}

bool UIPopupPriorityManager::IsHomePageClear() const {
    return IsHomePageActive() && UIManager::Instance->Popups().ActivePopupsCount() == 0 && !areThereActiveNativePopups;
}

void UIPopupPriorityManager::RefreshNativePopups() {
    const auto isShowing = [](const Ref<INativePopup>& popup) { return popup && popup->IsShowingNativePopup(); };
    const bool active = std::ranges::any_of(nativePopups, isShowing);
    if (std::exchange(areThereActiveNativePopups, active) == active) return;
    nativePopupIsUp = active ? InputBlock::Hold() : InputBlock();
    if (active) UIManager::Instance->Hide("UIFacebookInviteLoginPopup");
}

// Gifts

void UIPopupPriorityManager::CheckFacebookLoginPrize() {
    PlayerData* player = PlayerData::Instance();
    IPrizePopup* popup = RoomAbove<IPrizePopup>();
    if (!player || !player->FacebookLoginPrize.IsAvailable || !popup || !IsHomePageClear()) return;
    popup->Show({.titleKey = "gift_facebook_login_title",
                 .item = BoxItem::Make(player->FacebookLoginPrize.productId, player->FacebookLoginPrize.Amount),
                 .contents = player->FacebookLoginPrize.timedBagItems,
                 .collected = [self = Ref<UIPopupPriorityManager>(this)] {
                     if (self) self->FacebookLoginPrizeCollected.Raise();
                 }});
    player->InvalidateFacebookLoginPrize();
}

void UIPopupPriorityManager::OnDailyBonusReceived() {
    if (session) gift = Money(session->isDailyBonusHard, session->dailyBonus);
}

void UIPopupPriorityManager::CheckFirstSessionGift() {
    if (gift && !gift->earning.IsOpen()) gift.reset();
    IPrizePopup* popup = RoomAbove<IPrizePopup>();
    IPromotions* promotions = RoomAbove<IPromotions>();
    if (!gift || !popup || !IsHomePageClear()) return;
    if (promotions && promotions->IsOfferActive("OutOfCoins")) return;
    popup->Show({.titleKey = "gift_first_session_gift", .item = std::exchange(gift, nullptr)});
}

// The ordered checks

void UIPopupPriorityManager::CheckUpdateConfigNeeded() {
    if (!ConfigurationNeedUpdate() || ConfigurationManager::IsUploadingConfig) return;
    ConfigurationManager::Instance()->CheckConfigurationFile();
    newConfigurationVersion.reset();
}

void UIPopupPriorityManager::CheckUpgradeGameInvite() {
    if (!UpgradeGameInvite()) return;
    UIObject* popup = UIManager::Instance->Show("UIUpgradeGamePopup");
    if (popup) popup->Call("SetupPopup", true);  // it can be skipped
    session->isClientUpdateAvailable = false;
}

void UIPopupPriorityManager::CheckUpgradeGamePrize() {
    IPrizePopup* popup = RoomAbove<IPrizePopup>();
    if (!canUpgradeGamePrize || UpgradeGamePrize() < 0 || !popup) return;
    popup->Show({.titleKey = "upgrade_prize_title", .item = Money(IsUpgradeGamePrizeHardCurrency(), UpgradeGamePrize())});
    canUpgradeGamePrize = false;
}

void UIPopupPriorityManager::CheckFacebookInvitePrize() {
    PlayerData* player = PlayerData::Instance();
    if (!player || !player->FacebookReferralPrize.IsAvailable) return;
    if (UIManager::Instance->Show("UIFacebookInviteRewardPopup")) player->InvalidateFacebookInvitePrize();
}

void UIPopupPriorityManager::CheckFacebookInviteLogin() {
    IPromotions* promotions = RoomAbove<IPromotions>();
    if (!showFacebookInviteLogin || (promotions && promotions->WantsStartPagePopup())) return;
    if (!UIManager::Instance->Show("UIFacebookInviteLoginPopup")) return;
    Menu::LoginIncentiveShown.Raise();
    showFacebookInviteLogin = false;
}
