#include "ui/states/AppStateManager.h"

#include <cstdlib>

#include "ui/screens/UIManager.h"
#include "ui/states/UIAppStateShower.h"

REGISTER(AppStateManager) {}

namespace StateManager {

const AppState& AppStateManager::GetState(bool ignoreOverrides) const {
    return LooksAtOverride(ignoreOverrides) ? *overridingState : statesCronicles.back();
}

void AppStateManager::Notify(const StepDescription& before, const StepDescription& after) {
    if (before.major != after.major)
        MajorStateChanged.Raise(before.major, after.major);
    else if (before.minor != after.minor)
        MinorStateChanged.Raise(before.minor, after.minor);
}

// Changes

AppStateManager& AppStateManager::ChangeState(State majorState, const Step& minorState) {
    if (statesCronicles.back().MajorState() == majorState) return ChangeMinorState(minorState);
    const StepDescription before = GetStep();
    statesCronicles.emplace_back(majorState, minorState);
    if (!overridingState) Notify(before, GetStep());
    return *this;
}

AppStateManager& AppStateManager::ChangeMinorState(const Step& minorState) {
    const StepDescription before = GetStep();
    statesCronicles.back().SetMinorState(minorState);
    if (!overridingState) Notify(before, GetStep());
    return *this;
}

AppStateManager& AppStateManager::Back(bool canGoBackToMajorState, bool ignoreOverrides, bool canExitOverrideState) {
    const AppState& state = GetState(ignoreOverrides);
    const Step previous = state.GetPreviousStep();
    if (LooksAtOverride(ignoreOverrides)) {
        if (state.HasPreviousStep()) return SetOverridingState(state.MajorState(), previous);
        return canExitOverrideState ? RemoveOverridingState() : *this;
    }
    if (state.HasPreviousStep()) return ChangeMinorState(previous);
    if (!canGoBackToMajorState || statesCronicles.size() < 2) return *this;
    const StepDescription before = statesCronicles[statesCronicles.size() - 2].Description();
    return ChangeState(before.major, before.minor);
}

AppStateManager& AppStateManager::SetOverridingState(State majorState, const Step& minorState) {
    const StepDescription before = GetStep();
    if (overridingState && overridingState->MajorState() == majorState)
        overridingState->SetMinorState(minorState);
    else
        overridingState = AppState(majorState, minorState);
    Notify(before, GetStep());
    return *this;
}

AppStateManager& AppStateManager::RemoveOverridingState() {
    const StepDescription before = GetStep();
    overridingState.reset();
    Notify(before, GetStep());
    return *this;
}

// What was before

int AppStateManager::GetOlderMajorStateIdx(bool ignoreOverrides) const {
    const int count = static_cast<int>(statesCronicles.size());
    return LooksAtOverride(ignoreOverrides) ? -count : 1 - count;
}

const AppState* AppStateManager::GetPreviousMajorState(bool ignoreOverrides) const {
    if (LooksAtOverride(ignoreOverrides)) return &statesCronicles.back();
    return statesCronicles.size() < 2 ? nullptr : &statesCronicles[statesCronicles.size() - 2];
}

const AppState& AppStateManager::GetMajorStateAt(int stateDistance, bool ignoreOverrides) const {
    int back = std::abs(stateDistance);
    Expect(-back >= GetOlderMajorStateIdx(ignoreOverrides), "stateDistance must be a number between GetOlderMajorStateIdx() and 0");
    if (LooksAtOverride(ignoreOverrides) && back-- == 0) return *overridingState;
    return statesCronicles[statesCronicles.size() - 1 - static_cast<size_t>(back)];
}

bool AppStateManager::HasPreviousStep(bool ignoreOverrides) const {
    return GetState(ignoreOverrides).HasPreviousStep() || HasPreviousMajorState(ignoreOverrides);
}

StepDescription AppStateManager::GetPreviousStep(int step, bool ignoreOverrides) const {
    int back = std::abs(step);
    if (back == 0) return GetStep();
    for (int distance = 0; distance >= GetOlderMajorStateIdx(ignoreOverrides); distance--) {
        const AppState& state = GetMajorStateAt(distance, ignoreOverrides);
        if (back < state.GetStepsCount()) return {state.MajorState(), state.GetPreviousStep(back)};
        back -= state.GetStepsCount();
    }
    return {};
}

bool AppStateManager::WasInMajorState(State major, bool ignoreOverrides) const {
    const AppState* previous = GetPreviousMajorState(ignoreOverrides);
    return previous && previous->MajorState() == major;
}

bool AppStateManager::WasInStep(State major, const Step& minor, bool ignoreOverrides) const {
    return HasPreviousStep(ignoreOverrides) && GetPreviousStep(1, ignoreOverrides) == StepDescription{major, minor};
}

bool AppStateManager::WasInMinorState(const Step& minor, bool ignoreOverrides) const {
    return HasPreviousStep(ignoreOverrides) && GetPreviousStep(1, ignoreOverrides).minor == minor;
}

void AppStateManager::ClearHistory() {
    parenthesis.clear();
    statesCronicles.erase(statesCronicles.begin(), statesCronicles.end() - 1);
}

std::string AppStateManager::GetStateAsString(std::string_view layer) const {
    if (layer == "Major") return Name(CurrentMajor());
    if (layer == "Minor") return CurrentMinor().value_or("");
    if (layer == "Extra") return extraStates.empty() ? "" : Name(extraStates.front().extraState);
    return GetState().ToString();
}

std::string AppStateManager::StringDump(int maxStates) const {
    const size_t count = statesCronicles.size(), most = static_cast<size_t>(std::max(maxStates, 0));
    std::string text;
    for (size_t i = most == 0 || most > count ? 0 : count - most; i < count; i++)
        text += (text.empty() ? "" : "; --> ") + statesCronicles[i].StringDump();
    return text + (overridingState ? overridingState->StringDump() : "");
}

// Places to return to

void AppStateManager::OpenParenthesis(const std::string& name, bool onlyIfNotAlreadyPresent) {
    if (onlyIfNotAlreadyPresent && !name.empty() && !parenthesis.empty() && parenthesis.back().name == name) return;
    parenthesis.push_back({name, statesCronicles.size() - 1, GetState().GetStepsCount() - 1});
}

bool AppStateManager::FindParenthesis(const std::string& name) {
    while (!name.empty() && !parenthesis.empty() && parenthesis.back().name != name) parenthesis.pop_back();
    return !parenthesis.empty();
}

void AppStateManager::CloseParenthesis(const std::string& name) {
    if (!FindParenthesis(name)) return;
    const Parenthesis place = parenthesis.back();
    parenthesis.pop_back();
    const AppState& state = statesCronicles[place.stateIdx];
    const Step step = state.GetStepFromBeginning(place.stepIdx);
    ChangeState(state.MajorState(), step);
}

void AppStateManager::RemoveParenthesis(const std::string& name) {
    if (FindParenthesis(name)) parenthesis.pop_back();
}

// Extra states

void AppStateManager::AddExtraState(ExtraState extraState) {
    extraStates.push_back({extraState});
    ExtraStateAdded.Raise(extraStates.back());
}

void AppStateManager::RemoveExtraState(ExtraState extraState) {
    if (std::erase_if(extraStates, [&](const ExtraStateData& data) { return data.extraState == extraState; }) > 0)
        ExtraStateRemoved.Raise(extraState);
}

// For developers

void AppStateManager::ShowStateNotice() {
    if (UIManager::Instance) UIManager::Instance->Show<UIAppStateShower>();
}
void AppStateManager::HideStateNotice() {
    if (UIManager::Instance) UIManager::Instance->Hide<UIAppStateShower>();
}

}  // namespace StateManager
