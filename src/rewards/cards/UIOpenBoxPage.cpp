#include "rewards/cards/UIOpenBoxPage.h"

#include "core/gameevents/AchievementEvent.h"
#include "core/gameevents/GolfGameEvents.h"
#include "core/scene/DatabaseHandler.h"
#include "core/text/Translation.h"
#include "core/time/TimeManager.h"
#include "engine/canvas/Pointer.h"
#include "engine/device/Input.h"
#include "menu/UICurrencyFeedback.h"
#include "menu/UIHeader.h"
#include "net/GameStatus.h"
#include "presentation/stage/Elements3D.h"
#include "rewards/BoxData.h"
#include "rewards/Delivery.h"
#include "rewards/RoomsAbove.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UIOpenBoxPage, UICardsSpawnPage) {
    Field("tapToOpen", &UIOpenBoxPage::tapToOpen);
    Field("collectAll", &UIOpenBoxPage::collectAll);
    Field("btBack", &UIOpenBoxPage::btBack);
    Field("stockRoot", &UIOpenBoxPage::stockRoot);
    Field("stockBadge", &UIOpenBoxPage::stockBadge);
    Field("tfStockBadgeLabel", &UIOpenBoxPage::tfStockBadgeLabel);
    Field("stockImage", &UIOpenBoxPage::stockImage);
    Method("OnBtBackRelease", &UIOpenBoxPage::OnBtBackRelease);
    Method("OnBtStockRelease", &UIOpenBoxPage::OnBtStockRelease);
    Method("OnCollectAllRelease", &UIOpenBoxPage::OnCollectAllRelease);
}

namespace {

constexpr double longestWait = 10;                                  // seconds for an answer, then the player may go
constexpr float betweenCards = 0.25f, betweenHurriedCards = 0.06f;  // seconds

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
    isAsking = itemsReceived = false;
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
    const auto* scene = scenes->BoxesRoot->GetInChildren<OpenBoxes3DElements>(true);
    Expect(scene != nullptr, "the scene of the boxes lacks its parts");
    box3d = scene->Box3DRef;
    CardsPositions = scene->CardsPositions;
    CardsRoot = scene->CardsRoot;
}

void UIOpenBoxPage::InvokeShowStart() {
    UICardsSpawnPage::InvokeShowStart();
    UIManager::Instance->Get<UIHeader>()->SetPageDescriptionText(Translation::Text("box_title"));
    returnTo = ScreenOf(opening.FromPrize);
    BeginBox(false);
}

void UIOpenBoxPage::InvokeShowEnd() {
    UICardsSpawnPage::InvokeShowEnd();
    UIManager::Instance->Hide<UIInputBlockingPopup>();
}

void UIOpenBoxPage::InvokeHideEnd() {
    if (IsInLuckyShot()) UIManager::Instance->Get<UICurrencyFeedback>()->StopFeedbackAnimation();
    UICardsSpawnPage::InvokeHideEnd();
    boxOpened = isAsking = itemsReceived = isReady = false;
    UIHeader& header = *UIManager::Instance->Get<UIHeader>();
    header.EnableCurrencyButtons(true);
    if (IsInLuckyShot()) UIManager::Instance->Hide(header);
    if (Elements3D* scenes = Elements3D::Instance()) scenes->OnOpenBoxExit();
}

// A box

void UIOpenBoxPage::BeginBox(bool isAnother) {
    isReady = inputsEnabled = boxOpened = isHurried = false;
    for (const Ref<SceneObject>& later : {btBack, stockRoot, collectAll, tapToOpen}) later->SetActive(false);
    for (RoutineHandle* ofLastBox : {&preparing, &spawning, &laying, &turning}) ofLastBox->Stop();
    preparing = Start(SetupPage(isAnother));
}

Routine UIOpenBoxPage::SetupPage(bool openingAnother) {
    if (openingAnother) {
        co_await Seconds(DestroyCards() + 0.25f);
        box3d->DestroyWithEffect();
        co_await Seconds(0.25f);
    }
    const Prizes known = std::move(m_kReceivedItems);
    ClearEquipTokens();
    if (itemsReceived) m_kReceivedItems = known;
    box3d->Setup(opening.category, opening.isGoldenChest);
    co_await Seconds(Box3d::untilItStands);
    isReady = true;
    if (isHurried)
        OpenBox();
    else
        tapToOpen->SetActive(true);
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
    if (opening.IsTimedBox() || opening.FromPrize != BoxOpening::NONE || itemsReceived) return true;
    const bool isCounted =
        opening.category == BoxCategory::common || opening.category == BoxCategory::premium || opening.category == BoxCategory::vip;
    return !isCounted || BoxesManager::Instance()->GetBoxAmount(opening.category) > 0;
}

/// Prizes may hold a box of such a kind that never stood in a slot.
static bool IsTimedKind(BoxCategory category) {
    return category == BoxCategory::timedCommon || category == BoxCategory::timedPremium || category == BoxCategory::timedVip;
}

void UIOpenBoxPage::OpenBox() {
    if (boxOpened || !MayOpen()) return;
    isHurried = !isReady;  // opens as soon as it stands
    if (!isReady) return;
    boxOpened = true;
    openTime = TimeManager::time();
    tapToOpen->SetActive(false);
    canRevealEffectBefore = !opening.IsTimedBox() && !IsTimedKind(opening.category);
    box3d->Open();
    BeginSpawning();
    if (itemsReceived)
        laying = Start(SetupAfterSpawn());
    else
        AskForContents();
    opening.FromPrize = BoxOpening::NONE;
    spawning = Start(BoxReward());
}

void UIOpenBoxPage::AskForContents() {
    isAsking = true;
    if (opening.FromPrize != BoxOpening::NONE) return;  // they are on their way
    if (opening.category != BoxCategory::free) return BoxesManager::Instance()->RequestContents(opening);
    if (IFreeChest* chest = RoomAbove<IFreeChest>()) chest->RequestContents();
}

Routine UIOpenBoxPage::BoxReward() {
    while (!box3d->HasBurst()) co_await NextFrame();
    for (int i = 0; i < spawnCount && CardCount() < DefineSpawnSetup(); i++) {
        SpawnCard(*box3d->spawnTr);
        co_await Seconds(isHurried ? betweenHurriedCards : betweenCards);
    }
}

// What is in it

void UIOpenBoxPage::TakeItems(Prizes items) {
    isAsking = false;
    itemsReceived = true;
    m_kReceivedItems = std::move(items);
    const ZOGameEvents::GameEventTriggerData chest{{"chestOpen", 1}, {"chestCategory", static_cast<int>(opening.category)}};
    AchievementEvent.Raise("open_chest", chest);
    ZOGameEvents::GameEventTriggerData opened{{"isTimedBox", opening.IsTimedBox()}};
    opened.AddData("category", static_cast<int>(opening.category));
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<open_chest_evt>(opened);
    RewardMoments::BoxContentsReceived.Raise();
}

void UIOpenBoxPage::ReceivedItems(Prizes items) {
    TakeItems(std::move(items));
    if (boxOpened) laying = Start(SetupAfterSpawn());
}

void UIOpenBoxPage::ReceiveItemsEarlier(Prizes items) {
    ReceivedItems(std::move(items));
}

Routine UIOpenBoxPage::SetupAfterSpawn() {
    co_await Until([this] { return !spawning.IsRunning(); });
    LayOut(*box3d->spawnTr);
    if (m_kReceivedItems.empty())
        LetLeave();
    else
        collectAll->SetActive(true);
}

void UIOpenBoxPage::OnAllTokensShown() {
    collectAll->SetActive(false);
    LetLeave();
    if (!IsInLuckyShot()) SetupStock();
}

void UIOpenBoxPage::LetLeave() {
    inputsEnabled = true;
    btBack->SetActive(true);
}

void UIOpenBoxPage::OnVideoAdResponseSuccess(const Prizes& items) {
    UICard* waiting = VideoCard();
    if (!waiting || items.empty()) return Delivery::CreditAll(items);
    m_kReceivedItems.push_back(items.front());
    waiting->OnVideoAdsDone(items.front());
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
    if (!inputsEnabled) return;
    CreditPrizes();
    isAsking = itemsReceived = false;
    BeginBox(true);
}

// Fingers

void UIOpenBoxPage::OnFrame() {
    const bool isTapped =
        Input::PointerWentDown() && !IsAnimating() && Pointer::IsEnabled() && !Pointer::ObjectAt(Input::PointerPosition());
    if (isTapped) Tap();
    if (boxOpened && !itemsReceived && !btBack->IsActiveSelf() && TimeManager::time() >= openTime + longestWait) LetLeave();
}

/// Whatever is happening, the next thing happens now.
void UIOpenBoxPage::Tap() {
    if (!boxOpened) return OpenBox();
    if (!box3d->HasBurst()) return box3d->Burst();
    isHurried = true;
    TapCards();
}

void UIOpenBoxPage::OnCollectAllRelease() {
    if (!turning) turning = Start(TurnCards());
}

void UIOpenBoxPage::OnBackButton() {
    if (!boxOpened || !box3d->HasBurst()) return Tap();
    if (itemsReceived && HasCards() && !AreAllTokensShown()) {
        if (AreAllTokensReady()) TapCards();
        return;
    }
    if (btBack->IsActiveSelf()) OnBtBackRelease();
}

void UIOpenBoxPage::OnBtBackRelease() {
    if (!std::exchange(inputsEnabled, false)) return;
    UIManager::Instance->HideAll<UIPage>();
    ShowWhereItCameFrom();
}

void UIOpenBoxPage::ShowWhereItCameFrom() {
    UIManager& screens = *UIManager::Instance;
    if (IsInLuckyShot()) return;
    if (GameStatus::Instance()->IsInReward()) {
        screens.Show("UIRewardPage");
        return;
    }
    screens.Show(std::exchange(opening.fromShop, false) ? "UIShopPage" : "UIMain");
    if (!returnTo.empty()) screens.Show(returnTo);
}
