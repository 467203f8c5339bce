#include "rewards/cards/UIOpenBoxPage.h"

#include "core/gameevents/AchievementEvent.h"
#include "core/gameevents/GolfGameEvents.h"
#include "core/scene/DatabaseHandler.h"
#include "core/text/Translation.h"
#include "menu/UICurrencyFeedback.h"
#include "menu/UIHeader.h"
#include "menu/doors/Promotions.h"
#include "menu/doors/Shop.h"
#include "net/GameStatus.h"
#include "presentation/stage/Elements3D.h"
#include "rewards/BoxData.h"
#include "rewards/Delivery.h"
#include "rewards/RoomsAbove.h"
#include "ui/screens/UIManager.h"

REGISTER(UIOpenBoxPage, UIOpeningPage) {
    FIELDS(stockRoot, stockBadge, tfStockBadgeLabel, stockImage);
    METHODS(OnBtStockRelease);
}

namespace {

/// Who gave the box shows again afterwards.
const char* ScreenOf(BoxOpening::FromPrizeSituation from) {
    switch (from) {
        case BoxOpening::ProgressiveReward: return "UIFreeCoinsPopup";
        case BoxOpening::Season: return "UISeasonMenu";
        case BoxOpening::Missions: return "UIMissionPopup";
        case BoxOpening::Collections: return "UICollectionsPage";
        default: return "";
    }
}

}  // namespace

void UIOpenBoxPage::Prepare(const BoxOpening& next) {
    opening = next;
    isAsking = false;
    ForgetContents();
    if (!IsShown()) return;
    // Another box while this one shows: what it held is the player's.
    CreditPrizes();
    BeginBox(true);
}

// Coming and going

void UIOpenBoxPage::EnterScene() {
    Elements3D* scenes = Elements3D::Instance();
    Expect(scenes != nullptr, "boxes need the stage behind the menus");
    scenes->OnOpenBoxEnter();
    UseScene(*scenes->BoxesRoot);
}

void UIOpenBoxPage::InvokeShowStart() {
    UIOpeningPage::InvokeShowStart();
    UIManager::Instance->Get<UIHeader>()->SetPageDescriptionText(Translation::Text("box_title"));
    returnTo = opening.returnTo.empty() ? ScreenOf(opening.FromPrize) : opening.returnTo;
    BeginBox(false);
}

void UIOpenBoxPage::InvokeShowEnd() {
    UIOpeningPage::InvokeShowEnd();
    RewardMoments::BoxPageShown.Raise(opening.IsTimedBox(), opening.category == BoxCategory::tutorial);
}

void UIOpenBoxPage::InvokeHideEnd() {
    if (IsInLuckyShot()) UIManager::Instance->Get<UICurrencyFeedback>()->StopFeedbackAnimation();
    UIOpeningPage::InvokeHideEnd();
    isAsking = false;
    if (IsInLuckyShot()) UIManager::Instance->Hide<UIHeader>();
    if (Elements3D* scenes = Elements3D::Instance()) scenes->OnOpenBoxExit();
}

// A box

void UIOpenBoxPage::BeginBox(bool isAnother) {
    isAnotherBox = isAnother;
    stockRoot->SetActive(false);
    UIOpeningPage::BeginBox(isAnother);
}

/// Prizes may hold a box of such a kind that never stood in a slot.
static bool IsTimedKind(BoxCategory category) {
    return category == BoxCategory::timedCommon || category == BoxCategory::timedPremium || category == BoxCategory::timedVip;
}

void UIOpenBoxPage::SetupBox(Box3d& box) {
    canRevealEffectBefore = !opening.IsTimedBox() && !IsTimedKind(opening.category);
    const BoxData* look = DatabaseHandler::GetDatabaseOfType<BoxDatabase>().Get(Name(opening.category));
    Expect(look != nullptr, "a kind of box without a look");
    box.Setup(*look, opening.isGoldenChest);
}

int UIOpenBoxPage::DefineSpawnSetup() const {
    return opening.IsTimedBox() ? std::clamp(opening.timedBoxConfigRef->ItemNumber, 2, 4) : 2;
}

CustomizationItemRarity UIOpenBoxPage::GetDefaultRarityType() const {
    if (opening.category == BoxCategory::premium) return CustomizationItemRarity::premium;
    if (opening.category == BoxCategory::vip) return CustomizationItemRarity::vip;
    return CustomizationItemRarity::common;
}

/// The server would refuse a box that the player doesn't have.
bool UIOpenBoxPage::MayOpen() const {
    if (opening.IsTimedBox() || opening.FromPrize != BoxOpening::NONE || HasContents()) return true;
    const bool isCounted =
        opening.category == BoxCategory::common || opening.category == BoxCategory::premium || opening.category == BoxCategory::vip;
    return !isCounted || BoxesManager::Instance()->GetBoxAmount(opening.category) > 0;
}

void UIOpenBoxPage::OnOpened() {
    if (!HasContents()) AskForContents();
    opening.FromPrize = BoxOpening::NONE;
}

void UIOpenBoxPage::AskForContents() {
    isAsking = true;
    if (IPromotions* promotions = RoomAbove<IPromotions>(); promotions && opening.FromPrize == BoxOpening::Pom)
        return promotions->ClaimFinalPrize();
    if (opening.FromPrize != BoxOpening::NONE) return;  // they are on their way
    if (opening.category != BoxCategory::free) return BoxesManager::Instance()->RequestContents(opening);
    if (IFreeChest* chest = RoomAbove<IFreeChest>()) chest->RequestContents();
}

// What is in it

void UIOpenBoxPage::ReceivedItems(Prizes items) {
    isAsking = false;
    RewardMoments::BoxOpened.Raise(opening.category, items, isAnotherBox);
    TakeContents(std::move(items));
    const ZOGameEvents::GameEventTriggerData chest{{"chestOpen", 1}, {"chestCategory", static_cast<int>(opening.category)}};
    AchievementEvent.Raise("open_chest", chest);
    ZOGameEvents::GameEventTriggerData opened{{"isTimedBox", opening.IsTimedBox()}};
    opened.AddData("category", static_cast<int>(opening.category));
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<open_chest_evt>(opened);
    RewardMoments::BoxContentsReceived.Raise();
}

void UIOpenBoxPage::ReceiveItemsEarlier(Prizes items) {
    ReceivedItems(std::move(items));
}

void UIOpenBoxPage::OnAllTokensShown() {
    UIOpeningPage::OnAllTokensShown();
    if (!IsInLuckyShot()) SetupStock();
}

void UIOpenBoxPage::OnVideoAdResponseSuccess(const Prizes& items) {
    UICard* waiting = VideoCard();
    if (!waiting || items.empty()) return Delivery::CreditAll(items);
    const std::shared_ptr<BoxItem>& prize = items.front();
    m_kReceivedItems.push_back(prize);
    waiting->OnVideoAdsDone(prize->duplicateItem ? prize->duplicateItem : prize);
}

// The next one

void UIOpenBoxPage::SetupStock() {
    BoxesManager& boxes = *BoxesManager::Instance();
    if (opening.IsTimedBox() || opening.category == BoxCategory::free) return;
    const std::optional<BoxCategory> next = opening.isContinouosOpen                   ? boxes.GetNextBoxCategory()
                                            : boxes.GetBoxAmount(opening.category) > 0 ? std::optional(opening.category)
                                                                                       : std::nullopt;
    if (!next) return;
    opening.category = *next;
    const int left = boxes.GetBoxAmount(*next);
    stockRoot->SetActive(true);
    stockBadge->SetActive(left > 1);
    tfStockBadgeLabel->SetText(std::to_string(left));
    stockImage->SetSprite(boxes.IconOf(std::string(Name(*next))));
}

void UIOpenBoxPage::OnBtStockRelease() {
    if (!AreInputsEnabled()) return;
    CreditPrizes();
    isAsking = false;
    ForgetContents();
    BeginBox(true);
}

void UIOpenBoxPage::ShowWhereItCameFrom() {
    if (VideoCard()) RewardMoments::VideoCardLeft.Raise();
    UIManager& screens = *UIManager::Instance;
    if (IsInLuckyShot()) return;
    if (GameStatus::Instance()->IsInReward()) {
        screens.Show("UIRewardPage");
        return;
    }
    const bool toShop = std::exchange(opening.fromShop, false);
    const IPiggyBank* bank = RoomAbove<IPiggyBank>();
    IShop* shop = RoomAbove<IShop>();
    if (toShop && shop && bank && bank->IsJustCompleted()) shop->SetStart("PiggyBank", false);
    screens.Show(toShop ? "UIShopPage" : "UIMain");
    if (!returnTo.empty()) screens.Show(returnTo);
}
