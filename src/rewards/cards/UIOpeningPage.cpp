#include "rewards/cards/UIOpeningPage.h"

#include "core/time/TimeManager.h"
#include "engine/canvas/Pointer.h"
#include "engine/device/Input.h"
#include "menu/UIHeader.h"
#include "ui/screens/UIManager.h"

REGISTER(UIOpeningPage, UICardsSpawnPage) {
    FIELDS(tapToOpen, collectAll, btBack);
    METHODS(OnBtBackRelease, OnCollectAllRelease);
}

namespace {

constexpr double longestWait = 10;                                  // seconds for an answer, then the player may go
constexpr float betweenCards = 0.25f, betweenHurriedCards = 0.06f;  // seconds

}  // namespace

// Coming and going

void UIOpeningPage::UseScene(const SceneObject& root) {
    const auto* scene = root.GetInChildren<OpenBoxes3DElements>(true);
    Expect(scene != nullptr, "the scene of the boxes lacks its parts");
    box3d = scene->Box3DRef;
    CardsPositions = scene->CardsPositions;
    CardsRoot = scene->CardsRoot;
}

void UIOpeningPage::InvokeHideEnd() {
    UICardsSpawnPage::InvokeHideEnd();
    boxOpened = itemsReceived = isReady = false;
    UIManager::Instance->Get<UIHeader>()->EnableCurrencyButtons(true);
}

// A box

void UIOpeningPage::BeginBox(bool isAnother) {
    isReady = inputsEnabled = boxOpened = isHurried = false;
    for (const Ref<SceneObject>& later : {btBack, collectAll, tapToOpen}) later->SetActive(false);
    for (RoutineHandle* ofLastBox : {&preparing, &spawning, &laying, &turning}) ofLastBox->Stop();
    preparing = Start(SetupPage(isAnother));
}

Routine UIOpeningPage::SetupPage(bool openingAnother) {
    if (openingAnother) {
        co_await Seconds(DestroyCards() + 0.25f);
        box3d->DestroyWithEffect();
        co_await Seconds(0.25f);
    }
    const Prizes known = std::move(m_kReceivedItems);
    ClearEquipTokens();
    if (itemsReceived) m_kReceivedItems = known;
    SetupBox(*box3d);
    co_await Seconds(Box3d::untilItStands);
    isReady = true;
    if (isHurried)
        OpenBox();
    else
        tapToOpen->SetActive(true);
}

void UIOpeningPage::OpenBox() {
    if (boxOpened) return;
    if (!MayOpen()) return LetLeave();
    isHurried = !isReady;  // opens as soon as it stands
    if (!isReady) return;
    boxOpened = true;
    openTime = TimeManager::time();
    tapToOpen->SetActive(false);
    box3d->Open();
    RetrieveTokensSpawnPositions();
    if (itemsReceived) laying = Start(WillSetupAfterSpawn());
    OnOpened();
    spawning = Start(BoxReward());
}

Routine UIOpeningPage::BoxReward() {
    while (!box3d->HasBurst()) co_await NextFrame();
    OnBurst();
    for (int i = 0; i < currrentSpawnSetup && CardCount() < DefineSpawnSetup(); i++) {
        SpawnCard(*box3d->spawnTr);
        co_await Seconds(isHurried ? betweenHurriedCards : betweenCards);
    }
}

// What is in it

void UIOpeningPage::TakeContents(Prizes items) {
    itemsReceived = true;
    m_kReceivedItems = std::move(items);
    if (boxOpened) laying = Start(WillSetupAfterSpawn());
}

Routine UIOpeningPage::WillSetupAfterSpawn() {
    co_await Until([this] { return !spawning.IsRunning(); });
    LayOut(*box3d->spawnTr);
    if (m_kReceivedItems.empty())
        LetLeave();
    else
        collectAll->SetActive(true);
}

void UIOpeningPage::OnAllTokensShown() {
    collectAll->SetActive(false);
    LetLeave();
}

void UIOpeningPage::LetLeave() {
    inputsEnabled = true;
    btBack->SetActive(true);
}

// Fingers

void UIOpeningPage::OnFrame() {
    const bool isTapped =
        Input::PointerWentDown() && !IsAnimating() && Pointer::IsEnabled() && !Pointer::ObjectAt(Input::PointerPosition());
    if (isTapped) Tap();
    if (boxOpened && !itemsReceived && !btBack->IsActiveSelf() && TimeManager::time() >= openTime + longestWait) LetLeave();
}

void UIOpeningPage::Tap() {
    if (!boxOpened) return OpenBox();
    if (!box3d->HasBurst()) return box3d->Burst();
    isHurried = true;
    TapCards();
}

void UIOpeningPage::OnCollectAllRelease() {
    if (!turning) turning = Start(TurnCards());
}

void UIOpeningPage::OnBackButton() {
    if (!boxOpened && btBack->IsActiveSelf()) return OnBtBackRelease();
    if (!boxOpened || !box3d->HasBurst()) return Tap();
    if (itemsReceived && HasCards() && !AreAllTokensShownForBackBtn()) {
        if (AreAllTokensReady()) TapCards();
        return;
    }
    if (btBack->IsActiveSelf()) OnBtBackRelease();
}

void UIOpeningPage::OnBtBackRelease() {
    if (!std::exchange(inputsEnabled, false)) return;
    UIManager::Instance->HideAll<UIPage>();
    ShowWhereItCameFrom();
}
