#include "flow/tutorial/TimedBoxTutorial.h"

#include "core/text/Translation.h"
#include "flow/home/UIMain.h"
#include "flow/tutorial/TutorialManager.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/boxes/UIUnlockBoxPopup.h"
#include "rewards/cards/UIOpenBoxPage.h"
#include "rewards/match/UIRewardPage.h"
#include "ui/screens/UIManager.h"

REGISTER(TimedBoxTutorial, TutorialState) {}
REGISTER(FirstBoxReminder) {}

namespace {

enum class Hand { None, AtBackButton, AtBox };

struct View {
    Hand hand;
    const char* message;  // null for none
    bool isRewardDimmed, isMainDimmed, isRewardBlocked, isMainBlocked;
};
constexpr View views[]{
    {Hand::None, nullptr, false, false, true, false},
    {Hand::AtBackButton, nullptr, true, false, true, false},
    {Hand::AtBox, "tutorial_bags_start", false, true, false, true},
    {Hand::None, nullptr, false, true, false, false},
    {Hand::None, "tutorial_bags_cooldown", false, true, false, true},
    {Hand::AtBox, nullptr, false, true, false, true},
    {Hand::None, nullptr, false, false, false, false},
};

TutorialManager& Tutorial() {
    return *TutorialManager::Instance();
}
BoxesManager& Boxes() {
    return *BoxesManager::Instance();
}

}  // namespace

bool TimedBoxTutorial::IsRunning() {
    return TutorialManager::Instance() && Tutorial().IsInState<TimedBoxTutorial>();
}

bool TimedBoxTutorial::CanCloseUnlockBoxPopup() const {
    return !IsRunning() || Boxes().IsThereTimedBoxOpening() || Boxes().IsThereTimedBoxReady();
}

void TimedBoxTutorial::OnEnter() {
    ServeRoomsBelow<IBoxTutorial>(this);
    if (Boxes().FullSlotsNumber() == 0) return Tutorial().EndTutorials();
    UIManager& screens = *UIManager::Instance;
    uiTutorial = screens.Show<UITutorial>();
    screens.Get<UIMain>()->ShowStart.WhileActive(this, &TimedBoxTutorial::OnMainShown);
    UIUnlockBoxPopup& popup = *screens.Get<UIUnlockBoxPopup>();
    popup.ShowStart.WhileActive(this, &TimedBoxTutorial::OnUnlockBoxPopupShown);
    popup.HideStart.WhileActive(this, &TimedBoxTutorial::OnUnlockBoxPopupHidden);
    screens.Get<UIOpenBoxPage>()->ShowStart.WhileActive(this, &TimedBoxTutorial::OnOpenBoxPageShown);
    RewardMoments::RewardSequenceEnded.WhileActive(this, &TimedBoxTutorial::OnRewardBoxReceived);
    RewardMoments::BoxContentsReceived.WhileActive(this, &TimedBoxTutorial::OnOpenBoxReceivedItems);

    autoStepWhenEntered = !std::exchange(wasInterrupted, false);
    if (!autoStepWhenEntered) OnMainShown(nullptr);
}

void TimedBoxTutorial::OnStep(int step) {
    if (step < OnBoxOpened && Boxes().FullSlotsNumber() == 0) return Tutorial().EndTutorials();
    ShowView();
}

void TimedBoxTutorial::ShowView() {
    const int step = Tutorial().GetTutorialStep();
    if (!uiTutorial || step < 0 || step > OnBoxOpened) return;
    UIManager& screens = *UIManager::Instance;
    const bool isReward = screens.IsActiveInScene<UIRewardPage>(), isMain = screens.IsActiveInScene<UIMain>();
    const View& view = views[step];
    const bool isCovered = screens.IsActiveInScene<UIPopup>();  // one thing at a time
    uiTutorial->ToggleGrayAreaForReward(view.isRewardDimmed && isReward && !isCovered);
    uiTutorial->ToggleGrayAreaForMain(view.isMainDimmed && isMain && !isCovered);
    uiTutorial->ToggleRaycastForReward(view.isRewardBlocked && isReward);
    uiTutorial->ToggleRaycastForMain(view.isMainBlocked && isMain);
    if (isCovered)
        uiTutorial->HideHandAnim();
    else if (view.hand == Hand::AtBackButton && isReward)
        uiTutorial->DisplayHandAnimForReward();
    else if (view.hand == Hand::AtBox && isMain)
        uiTutorial->DisplayHandAnimForTimedBox();
    else
        uiTutorial->HideHandAnim();
    if (view.message && isMain && !isCovered)
        uiTutorial->DisplayMessage(Translation::Text(view.message));
    else
        uiTutorial->HideMessage();
}

void TimedBoxTutorial::OnFrame() {
    if (!IsRunning()) return;
    if (Tutorial().GetTutorialStep() < OnBoxInMain && UIManager::Instance->IsActiveInScene<UIMain>()) OnMainShown(nullptr);  // began there
    if (Tutorial().IsInStep(OnBoxUnlocked) && Boxes().IsThereTimedBoxReady()) Tutorial().Step();
    ShowView();
}

void TimedBoxTutorial::OnRewardBoxReceived() {
    if (IsRunning() && Tutorial().IsInStep(StartReward)) Tutorial().Step();
}

void TimedBoxTutorial::OnMainShown(UIObject*) {
    if (!IsRunning()) return;
    TutorialManager& tutorial = Tutorial();
    if (tutorial.GetTutorialStep() <= RewardToMain) tutorial.GoToStep(OnBoxInMain);
    const TimedBox* box = Boxes().GetTutorialTimedBox();
    if (!box || !IsRunning()) return;
    if (box->state == TimedBox::waiting && tutorial.GetTutorialStep() <= OpenedBoxPopup) tutorial.GoToStep(OnBoxUnlocked);
    if (box->state == TimedBox::ready && tutorial.GetTutorialStep() <= OnBoxUnlocked) tutorial.GoToStep(OnBoxReady);
}

void TimedBoxTutorial::OnUnlockBoxPopupShown(UIObject*) {
    if (IsRunning() && Tutorial().IsInStep(OnBoxInMain)) Tutorial().Step();
}

void TimedBoxTutorial::OnUnlockBoxPopupHidden(UIObject*) {
    if (IsRunning() && Tutorial().IsInStep(OpenedBoxPopup)) Tutorial().Step();
}

void TimedBoxTutorial::OnOpenBoxPageShown(UIObject*) {
    if (IsRunning()) Tutorial().GoToStep(OnBoxOpened);
}

void TimedBoxTutorial::OnOpenBoxReceivedItems() {
    if (IsRunning()) Tutorial().GoToStep(steps);
}

void TimedBoxTutorial::OnInterrupt() {
    wasInterrupted = true;
    OnExit();
}

void TimedBoxTutorial::OnExit() {
    UIManager::Instance->Hide<UITutorial>();
}

void FirstBoxReminder::OnStart() {
    UIManager::Instance->Get<UIMain>()->ShowStart.Add(this, &FirstBoxReminder::OnMainEntered);
}

void FirstBoxReminder::OnMainEntered(UIObject*) {
    TutorialManager& tutorial = Tutorial();
    if (tutorial.IsInState<TimedBoxTutorial>() || tutorial.GetStateDone<TimedBoxTutorial>() || !Boxes().GetTutorialTimedBox()) return;
    tutorial.GoToState<TimedBoxTutorial>();
}
