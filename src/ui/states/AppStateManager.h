#pragma once

#include <vector>

#include "core/scene/Manager.h"
#include "ui/states/AppState.h"

namespace StateManager {

/// Where the player is, and was: pages and popups write it when they show and close, gameplay reads it to know what a touch means.
/// The chronicle only grows: going back adds the earlier place again. An overriding state stands above it for a while, such as the
/// pause popup of a match; changes below it are silent.
///
/// Queries look at the overriding state when there is one, unless told to ignore it.
class AppStateManager final : public Manager<AppStateManager> {
public:
    struct ExtraStateData {
        ExtraState extraState;
    };

    /// Old and new value, in this order.
    Event<State, State> MajorStateChanged;
    Event<Step, Step> MinorStateChanged;
    Event<ExtraStateData> ExtraStateAdded;
    Event<ExtraState> ExtraStateRemoved;

    /// False early at start-up and in tests of single features. The three below do nothing then.
    static bool HasBeenInitalized() { return Instance() != nullptr; }
    static void Change(State major, const Step& minor = {}) {
        if (Instance()) Instance()->ChangeState(major, minor);
    }
    static void ChangeMinor(const Step& minor) {
        if (Instance()) Instance()->ChangeMinorState(minor);
    }
    static void StepBack(bool canGoBackToMajorState = true) {
        if (Instance()) Instance()->Back(canGoBackToMajorState);
    }

    AppStateManager& ChangeState(State majorState, const Step& minorState = {});
    AppStateManager& ChangeMinorState(const Step& minorState);
    /// To the step before, else (if allowed) to the major state before.
    AppStateManager& Back(bool canGoBackToMajorState = true, bool ignoreOverrides = false, bool canExitOverrideState = false);
    AppStateManager& SetOverridingState(State majorState, const Step& minorState = {});
    AppStateManager& RemoveOverridingState();

    const AppState& GetState(bool ignoreOverrides = false) const;
    StepDescription GetStep(bool ignoreOverrides = false) const { return GetState(ignoreOverrides).Description(); }
    State CurrentMajor() const { return GetState().MajorState(); }
    const Step& CurrentMinor() const { return GetState().MinorState(); }
    /// "Major", "Minor", "Extra", or anything else for the whole state.
    std::string GetStateAsString(std::string_view layer) const;

    bool IsInState(const AppState& state, bool ignoreOverrides = false) const { return GetState(ignoreOverrides) == state; }
    bool IsInState(std::string_view state, bool ignoreOverrides = false) const { return IsInState(AppState(state), ignoreOverrides); }
    bool IsInMajorState(State major, bool ignoreOverrides = false) const { return GetState(ignoreOverrides).MajorState() == major; }
    bool IsInStep(State major, const Step& minor, bool ignoreOverrides = false) const {
        return GetStep(ignoreOverrides) == StepDescription{major, minor};
    }
    bool IsInMinorState(const Step& minor, bool ignoreOverrides = false) const { return GetState(ignoreOverrides).MinorState() == minor; }

    // What was before
    bool HasPreviousMajorState(bool ignoreOverrides = false) const { return GetPreviousMajorState(ignoreOverrides) != nullptr; }
    int GetOlderMajorStateIdx(bool ignoreOverrides = false) const;
    /// Null when there is none.
    const AppState* GetPreviousMajorState(bool ignoreOverrides = false) const;
    /// From 0, the present one, back to GetOlderMajorStateIdx(); the sign doesn't count.
    const AppState& GetMajorStateAt(int stateDistance, bool ignoreOverrides = false) const;
    bool HasPreviousStep(bool ignoreOverrides = false) const;
    /// Counted through all major states; the empty description when it began later.
    StepDescription GetPreviousStep(int step = 1, bool ignoreOverrides = false) const;
    bool WasInState(const AppState& state, bool ignoreOverrides = false) const {
        return WasInStep(state.MajorState(), state.MinorState(), ignoreOverrides);
    }
    bool WasInMajorState(State major, bool ignoreOverrides = false) const;
    bool WasInStep(State major, const Step& minor, bool ignoreOverrides = false) const;
    bool WasInMinorState(const Step& minor, bool ignoreOverrides = false) const;
    /// Forgets everything but the current major state.
    void ClearHistory();
    std::string StringDump(int maxStates = 0) const;

    // Places to return to
    void OpenParenthesis(const std::string& name = {}, bool onlyIfNotAlreadyPresent = false);
    /// Goes back to the last one, or to the last one of this name; those opened after it are dropped.
    void CloseParenthesis(const std::string& name = {});
    /// The same without going back.
    void RemoveParenthesis(const std::string& name = {});
    void ClearParenthesis() { parenthesis.clear(); }

    void AddExtraState(ExtraState extraState);
    void RemoveExtraState(ExtraState extraState);
    const std::vector<ExtraStateData>& GetAllExtraStates() const { return extraStates; }

    /// A line for developers with the current state, above everything.
    void ShowStateNotice();
    void HideStateNotice();

private:
    struct Parenthesis {
        std::string name;
        size_t stateIdx;
        int stepIdx;
    };

    bool LooksAtOverride(bool ignoreOverrides) const { return overridingState && !ignoreOverrides; }
    /// Tells what differs between two descriptions.
    void Notify(const StepDescription& before, const StepDescription& after);
    /// Drops what was opened after the last one of this name; false when there is none.
    bool FindParenthesis(const std::string& name);

    std::vector<AppState> statesCronicles{AppState(State::Application_Loading)};  // the oldest first, never empty
    std::optional<AppState> overridingState;
    std::vector<ExtraStateData> extraStates;
    std::vector<Parenthesis> parenthesis;
};

}  // namespace StateManager

using StateManager::AppStateManager;
