#pragma once

#include <map>
#include <vector>

#include "core/scene/Manager.h"
#include "flow/tutorial/TutorialState.h"

/// Leads a new player through the chapters below its object, and keeps the place with the server.
class TutorialManager final : public Manager<TutorialManager> {
public:
    /// Off: there is no tutorial, and everything counts as done.
    static inline bool TUTORIAL = true;

    Event<> Ended;

    /// With what the server has kept.
    void SessionStart(int tutorialStateId, const std::vector<int>& completedStates);
    /// False for one that doesn't exist.
    bool GoToState(int stateId);
    template <typename State>
    bool GoToState() {
        const TutorialState* state = Find<State>();
        return state && GoToState(state->id);
    }
    bool GoToNextState();
    /// Past the last step the chapter is complete.
    void Step() { GoToStep(tutorialStep + 1); }
    void GoToStep(int step);
    void EndTutorials();
    void SkipTutorials();
    static void ResetTutorialOnServer();

    bool IsInTutorial() const;
    bool IsInHardTutorial() const;
    template <typename State>
    bool IsInState() const {
        return TUTORIAL && dynamic_cast<const State*>(tutorialState.Get());
    }
    bool IsInStep(int step) const { return TUTORIAL && tutorialState && tutorialStep == step; }
    int GetTutorialStep() const { return TUTORIAL && tutorialState ? tutorialStep : -1; }
    int GetTutorialStateId() const { return TUTORIAL && tutorialState ? tutorialState->id : -1; }
    template <typename State>
    bool GetStateDone() const {
        const TutorialState* state = Find<State>();
        return !TUTORIAL || (state && state->done);
    }

    void Subscribe(ITutorialAffectedItem& item);
    void Unsubscribe(const ITutorialAffectedItem& item);
    bool IsUsable(const ITutorialAffectedItem& item) const { return !LockOf(item); }
    bool IsLockedVisible(const ITutorialAffectedItem& item) const;

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;

private:
    template <typename State>
    const TutorialState* Find() const {
        for (const auto& [id, state] : allTutorials)
            if (dynamic_cast<const State*>(state.Get())) return state.Get();
        return nullptr;
    }
    void Initialize();
    void StateEnter(int stateId);
    void StateExit();
    void Interrupt();
    void MarkAllDone();
    void SynchServer(int index) const;
    const LockedAffectedItems* LockOf(const ITutorialAffectedItem& item) const;
    std::vector<Ref<ITutorialAffectedItem>> LiveItems();
    void UpdateAffectedItems();
    void OnConnectionEnded();

    bool tutorialStarted = false, exitedGracefully = false;
    std::map<int, Ref<TutorialState>> allTutorials;
    Ref<TutorialState> tutorialState;
    int tutorialStep = 0;
    std::vector<Ref<ITutorialAffectedItem>> allAffectedItems;
};
