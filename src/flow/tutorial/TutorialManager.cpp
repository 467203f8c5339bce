#include "flow/tutorial/TutorialManager.h"

#include <algorithm>

#include "analytics/GolfAnalytics.h"
#include "core/platform/PluginsUtils.h"
#include "engine/canvas/TextField.h"
#include "engine/device/Input.h"
#include "flow/match/MatchExchanges.h"
#include "net/GolfNetworkManager.h"

REGISTER(LockedAffectedItems) {
    FIELDS(itemId, dontShowLockedGfx);
}

REGISTER(TutorialState) {
    FIELDS(id, isHard, saveStateOnServer, steps, autoStepWhenEntered, autoNextStateWhenExited, lockedAffectedItemsGroups);
}

REGISTER(TutorialManager) {}

void TutorialManager::OnWake() {
    Manager::OnWake();
    Initialize();
}

void TutorialManager::Initialize() {
    if (!allTutorials.empty() || !TUTORIAL) return;
    for (TutorialState* state : Object().GetAllInChildren<TutorialState>(true)) {
        allTutorials[state->id] = state;
        state->Object().SetActive(false);
    }
}

void TutorialManager::OnStart() {
    if (GolfNetworkManager* connection = GolfNetworkManager::Instance())
        connection->OnConnectionEnded.Add(this, &TutorialManager::OnConnectionEnded);
}

/// For developers: from the beginning.
void TutorialManager::OnFrame() {
    if (!PluginsUtils::IsDevelopmentBuild() || !Input::WentDown(Key::Delete)) return;
    const auto hasFocus = [](const TextField* field) { return field->HasFocus(); };
    if (std::ranges::none_of(World::Current().FindAll<TextField>(), hasFocus)) GoToState(0);
}

// The chain

void TutorialManager::SessionStart(int tutorialStateId, const std::vector<int>& completedStates) {
    if (!TUTORIAL) return;
    Initialize();
    Interrupt();
    tutorialStarted = true;
    for (auto& [id, state] : allTutorials) state->done = std::ranges::find(completedStates, id) != completedStates.end();
    tutorialStarted = IsInTutorial() && allTutorials.contains(tutorialStateId);
    if (!tutorialStarted) return;
    for (const Ref<ITutorialAffectedItem>& item : LiveItems()) item->OnTutorialSessionStart();
    StateEnter(tutorialStateId);
}

/// What runs ends here, and begins again when it is entered.
void TutorialManager::Interrupt() {
    if (const Ref<TutorialState> state = std::exchange(tutorialState, nullptr); state && !exitedGracefully) {
        state->OnInterrupt();
        state->Object().SetActive(false);
    }
    tutorialStep = 0;
    exitedGracefully = false;
}

void TutorialManager::OnConnectionEnded() {
    Interrupt();
}

bool TutorialManager::GoToState(int stateId) {
    if (!TUTORIAL || !allTutorials.contains(stateId)) return false;
    StateEnter(stateId);
    return true;
}

bool TutorialManager::GoToNextState() {
    if (!TUTORIAL) return false;
    if (tutorialState && GoToState(tutorialState->id + 1)) return true;
    EndTutorials();
    return false;
}

void TutorialManager::StateEnter(int stateId) {
    Interrupt();
    tutorialState = allTutorials.at(stateId);
    tutorialState->Object().SetActive(true);
    tutorialStep = -1;
    if (tutorialState->saveStateOnServer) SynchServer(stateId);
    GolfAnalytics::OnTutorialStateBegun(std::string(tutorialState->Type().name));
    tutorialState->OnEnter();
    if (!tutorialState) return;  // it has ended the tutorial
    if (tutorialState->autoStepWhenEntered)
        GoToStep(0);
    else
        UpdateAffectedItems();
}

void TutorialManager::GoToStep(int step) {
    if (!TUTORIAL || !tutorialState || exitedGracefully) return;
    if (step >= tutorialState->steps) return StateExit();
    tutorialStep = step;
    tutorialState->OnStep(step);
    UpdateAffectedItems();
}

void TutorialManager::StateExit() {
    const Ref<TutorialState> state = tutorialState;
    exitedGracefully = state->done = true;
    GolfAnalytics::OnTutorialStateDone();
    state->OnExit();
    state->Object().SetActive(false);
    if (state->autoNextStateWhenExited) GoToNextState();
}

void TutorialManager::MarkAllDone() {
    for (auto& [id, state] : allTutorials) state->done = true;
    tutorialStarted = false;
    SynchServer(allTutorials.empty() ? 1 : allTutorials.rbegin()->first + 1);
}

void TutorialManager::EndTutorials() {
    if (!TUTORIAL) return;
    if (const Ref<TutorialState> state = std::exchange(tutorialState, nullptr)) {
        if (!exitedGracefully) state->OnInterrupt();  // nothing of it stays on the screen
        state->Object().SetActive(false);
    }
    exitedGracefully = false;
    for (const Ref<ITutorialAffectedItem>& item : LiveItems()) item->OnTutorialsEnded();
    MarkAllDone();
    GolfAnalytics::OnTutorialsEnded();
    Ended.Raise();
}

void TutorialManager::SkipTutorials() {
    if (!TUTORIAL) return;
    Interrupt();
    for (const Ref<ITutorialAffectedItem>& item : LiveItems()) item->OnTutorialsEnded();
    MarkAllDone();
}

void TutorialManager::SynchServer(int index) const {
    std::vector<int> completed;
    for (const auto& [id, state] : allTutorials)
        if (state->done) completed.push_back(id);
    OnTutorialShown::Send(index, completed);
}

void TutorialManager::ResetTutorialOnServer() {
    OnTutorialShown::Send(0, {});
}

// Questions

bool TutorialManager::IsInTutorial() const {
    return TUTORIAL && tutorialStarted && std::ranges::any_of(allTutorials, [](const auto& entry) { return !entry.second->done; });
}

bool TutorialManager::IsInHardTutorial() const {
    return TUTORIAL && tutorialStarted && tutorialState && tutorialState->isHard;
}

// Locked items

void TutorialManager::Subscribe(ITutorialAffectedItem& item) {
    if (std::ranges::find(allAffectedItems, &item) == allAffectedItems.end()) allAffectedItems.push_back(&item);
}

void TutorialManager::Unsubscribe(const ITutorialAffectedItem& item) {
    std::erase(allAffectedItems, &item);
}

/// The last one first.
std::vector<Ref<ITutorialAffectedItem>> TutorialManager::LiveItems() {
    std::erase(allAffectedItems, nullptr);
    return {allAffectedItems.rbegin(), allAffectedItems.rend()};
}

const LockedAffectedItems* TutorialManager::LockOf(const ITutorialAffectedItem& item) const {
    if (!TUTORIAL || !tutorialState) return nullptr;
    const std::vector<LockedAffectedItems>& locks = tutorialState->lockedAffectedItemsGroups;
    const auto lock = std::ranges::find(locks, item.GetGroupId(), &LockedAffectedItems::itemId);
    return lock == locks.end() ? nullptr : &*lock;
}

bool TutorialManager::IsLockedVisible(const ITutorialAffectedItem& item) const {
    const LockedAffectedItems* lock = LockOf(item);
    return lock && !lock->dontShowLockedGfx;
}

void TutorialManager::UpdateAffectedItems() {
    for (const Ref<ITutorialAffectedItem>& item : LiveItems())
        item->OnTutorialStateChanged(IsLockedVisible(*item), IsUsable(*item), GetTutorialStateId(), GetTutorialStep());
}
