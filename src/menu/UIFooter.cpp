#include "menu/UIFooter.h"

#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "menu/Menu.h"
#include "menu/MenuElement.h"
#include "menu/UIHeader.h"
#include "menu/doors/Boxes.h"
#include "menu/doors/ClubUpgrades.h"
#include "menu/doors/Promotions.h"
#include "menu/doors/Shop.h"
#include "net/GameStatus.h"
#include "ui/popups/UIBalloon.h"
#include "ui/screens/UIManager.h"

REGISTER(UIFooter, UISharedObject) {
    FIELDS(upgradeCountGO, tfUpgradeCount, badgeNewDealGO, tfNewDeal, miniBadgeGO, tfMiniBadge, freeRewardBaloonGo, tfFreeRewardBaloon);
    METHODS(Signal_OnNewDealClicked, Signal_OnShop, Signal_OnCustomize, Signal_OnHome, Signal_OnFriends, Signal_OnLeaderboard);
}

namespace {

/// A badge with a number; nothing below 1.
void ShowCount(SceneObject& badge, Text& label, int count) {
    badge.SetActive(count > 0);
    if (count > 0) label.SetText(std::to_string(count));
}

IPromotions::ShopBadge PromotionBadge() {
    IPromotions* promotions = RoomAbove<IPromotions>();
    return promotions ? promotions->GetShopBadge() : IPromotions::ShopBadge{};
}

bool IsOffline() {
    return PlayerData::Instance() && PlayerData::Instance()->LoginData.offlineMode;
}

}  // namespace

// Coming and going

void UIFooter::OnWake() {
    UISharedObject::OnWake();
    for (UIFooterButton* button : Object().GetAllInChildren<UIFooterButton>(true)) footerButtons.push_back(button);
    Expect(footerButtons.size() == 5, "the footer's layout has a button for each of the five main pages");
    ServeRoomsBelow<INewItemsBadge>(this);
}

void UIFooter::Show() {
    skipAnimation = IsShown();  // pages ask for the bar while it is there: it doesn't move again
    UISharedObject::Show();
}

void UIFooter::InvokeShowStart() {
    UISharedObject::InvokeShowStart();
    SetupTexts();
    UpdateUpgradeCount();
    if (IPromotions* promotions = RoomAbove<IPromotions>()) promotions->ShopBadgeChanged.Once(this, &UIFooter::OnRefreshBadgeState);
    OnRefreshBadgeState();
    StopMainButtonWobble();
    Menu::SetupElements(Object(), MenuMoment::Shown);
}

void UIFooter::SetupTexts() {
    for (const Ref<UIFooterButton>& button : footerButtons) button->SetupText();
}

void UIFooter::ToggleInputEnabled(bool on) {
    for (const Ref<UIFooterButton>& button : footerButtons) button->bt->SetInteractable(on);
}

// Selection

void UIFooter::FramePage(FooterButtonIds page, std::string_view titleKey) {
    UIManager& screens = *UIManager::Instance;
    screens.Get<UISharedBackground>()->SetSkipAnimation(true);
    screens.Show<UISharedBackground>();
    UIHeader& header = *screens.Show<UIHeader>();
    header.SetupLayout(UIHeader::Layout::ShowPageName);
    header.SetPageDescriptionText(Translation::Text(titleKey));
    UIFooter& footer = *screens.Show<UIFooter>();
    footer.SelectButton(page);
    footer.HideFreeRewards();
}

void UIFooter::SelectButton(FooterButtonIds id) {
    for (const Ref<UIFooterButton>& button : footerButtons) button == &ButtonOf(id) ? button->Select() : button->DeSelect();
}

void UIFooter::ForceDeselectButton(FooterButtonIds id) {
    ButtonOf(id).NormalState();
}

void UIFooter::StartMainButtonWobble() {
    if (!wobbling) wobbling = Start(WobbleMainButton());
}

Routine UIFooter::WobbleMainButton() {
    constexpr float pause = 4;
    while (true) {
        ButtonOf(FooterButtonIds::Home).Wobble();
        co_await Seconds(pause);
    }
}

// Badges

void UIFooter::UpdateUpgradeCount() {
    IClubUpgrades* clubs = RoomAbove<IClubUpgrades>();
    PlayerData* player = PlayerData::Instance();
    int upgrades = clubs ? clubs->GetPossibleClubsUpgradeCount() : 0, items = player ? player->UserProducts->NewItemsCount() : 0;
    ShowCount(*upgradeCountGO, *tfUpgradeCount, upgrades + items);
}

void UIFooter::SetBoxCount() {
    if (IBoxes* boxes = RoomAbove<IBoxes>()) currentBoxCount = boxes->GetBoxAmount();
    ShowCount(*miniBadgeGO, *tfMiniBadge, currentBoxCount);
}

void UIFooter::OnRefreshBadgeState() {
    if (!UIManager::Instance->FindShown("UIMain")) HideFreeRewards();
    if (!Object().IsActive()) return;
    SetBoxCount();
    const IPromotions::ShopBadge badge = PromotionBadge();
    if (badge.activePromotions < 1 || IsOffline()) return HideUIElements();
    if (badge.state == IPromotions::ShopBadge::FullBadge) return ShowNewDeal();
    if (badge.state == IPromotions::ShopBadge::MiniBadge && !badge.hasEnteredShop) return ShowMiniBadge();
    ShowIconOnly();
}

void UIFooter::ShowNewDeal() {
    ShowMiniBadge();
    badgeNewDealGO->SetActive(true);
    tfNewDeal->SetText(Translation::Text("promo_new_deal"));
    HideFreeRewards();
}

void UIFooter::ShowMiniBadge() {
    badgeNewDealGO->SetActive(false);
    CheckShowFacebookbadgeIncentivizer();
}

void UIFooter::CheckShowFacebookbadgeIncentivizer() {
    ShowCount(*miniBadgeGO, *tfMiniBadge, currentBoxCount + PromotionBadge().activePromotions);
}

void UIFooter::ShowIconOnly() {
    badgeNewDealGO->SetActive(false);
}

void UIFooter::ShowFreeRewards() {
    if (IsBubbleNewDealVisible()) return;
    tfFreeRewardBaloon->SetText(Translation::Text("free_rewards_baloon"));
    freeRewardBaloonGo->SetActive(true);
}

bool UIFooter::AreBadgesActive() const {
    return badgeNewDealGO && freeRewardBaloonGo && (badgeNewDealGO->IsActive() || freeRewardBaloonGo->IsActive());
}

// Buttons

bool UIFooter::MayLeaveFor(FooterButtonIds id) {
    return IsShown() && !ButtonOf(id).IsSelected() && !Menu::IsHeldInRoom();
}

UIObject* UIFooter::GoTo(FooterButtonIds id) {
    ButtonClicked.Raise(static_cast<int>(id));
    const std::string& page = ButtonOf(id).page;
    if (Menu::Has(page)) {  // else it is announced over the present page, which stays
        // Who comes from the results of a match has left them for good.
        if (GameStatus* game = GameStatus::Instance(); game && game->IsInReward()) game->QuitGameInstantly(true);
        UIManager::Instance->HideAll<UIPage>();
        UIManager::Instance->Hide<UIBalloon>();
    }
    return Menu::Open(page);
}

void UIFooter::Signal_OnShop() {
    if (!MayLeaveFor(FooterButtonIds::Shop)) return;
    Menu::ShopVisited.Raise(Menu::ShopDoor::Footer);
    if (IsBubbleNewDealVisible() && !PromotionBadge().shopSection.empty()) {
        ButtonClicked.Raise(static_cast<int>(FooterButtonIds::Shop));
        return Signal_OnNewDealClicked();
    }
    if (IShop* shop = RoomAbove<IShop>()) shop->SetStart({}, false);
    GoTo(FooterButtonIds::Shop);
}

void UIFooter::Signal_OnCustomize() {
    if (MayLeaveFor(FooterButtonIds::Customize)) GoTo(FooterButtonIds::Customize);
}

void UIFooter::Signal_OnHome() {
    if (!MayLeaveFor(FooterButtonIds::Home)) return;
    GoTo(FooterButtonIds::Home);
    StopMainButtonWobble();
}

void UIFooter::Signal_OnFriends() {
    if (!MayLeaveFor(FooterButtonIds::Friends) || !Menu::MayMeetFriends()) return;
    if (UIObject* social = GoTo(FooterButtonIds::Friends)) social->Call("ToggleBackButton", false);
}

void UIFooter::Signal_OnLeaderboard() {
    if (MayLeaveFor(FooterButtonIds::Leaderboard)) GoTo(FooterButtonIds::Leaderboard);
}

void UIFooter::Signal_OnNewDealClicked() {
    const std::string section = PromotionBadge().shopSection;
    if (!IsShown() || Menu::IsHeldInRoom() || !IsBubbleNewDealVisible()) return;
    if (section.empty()) return Signal_OnShop();  // the deal's pictures aren't there yet: the shop is all the same
    UIManager::Instance->Get<UIHeader>()->GoToShopSection(section);
}
