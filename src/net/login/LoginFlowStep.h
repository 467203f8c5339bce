#pragma once

#include <concepts>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Enumeration.h"

namespace Corvalen::ZOLoginFlow {

/// Whose account the player signs in with.
enum class IdSource { None, Guest, Facebook, Apple };
VALUE_NAMES(IdSource, None, Guest, Facebook, Apple)

/// What the steps of one login tell each other.
struct LoginFlowState {
    IdSource loginTarget = IdSource::None;
    IdSource currentIdSource = IdSource::None;   // of the session that runs when the login starts
    IdSource lastUsedIdSource = IdSource::None;  // as the device remembers it
    std::string serverAuthenticationToken;       // from the login target's own sign-in
    std::string alternateToken;                  // to be kept just before the server login
};

class LoginFlowGraph;

/// One thing that a login does. Belongs to a graph, and leads on to the next step.
class LoginFlowStep {
public:
    virtual ~LoginFlowStep() = default;

    /// Performs this step and all that follow it directly. Does nothing in a graph that was aborted.
    void Execute();
    LoginFlowStep& SetNext(LoginFlowStep& next);

protected:
    virtual void PerformStep() = 0;
    virtual void PerformStepAbort() {}

    LoginFlowState& State() const;
    /// For whoever answers later: the call is dropped once the login has been aborted or replaced.
    template <typename F>
    auto IfStillWanted(F call) const;

private:
    friend class LoginFlowGraph;

    LoginFlowGraph* graph = nullptr;
    LoginFlowStep* directSuccessor = nullptr;
};

/// A step with several ways on. Ends with OnResult, at once or later.
class BranchingLoginFlowStep : public LoginFlowStep {
public:
    using Successors = std::map<std::string_view, LoginFlowStep*>;

    void SetSuccessors(Successors successors) { successorsByResultId = std::move(successors); }
    /// A result without a successor ends the walk.
    virtual void OnResult(std::string_view resultId);

private:
    Successors successorsByResultId;
};

/// The steps of one login and their common state. Steps stay as long as the graph, also when it was aborted.
class LoginFlowGraph : public std::enable_shared_from_this<LoginFlowGraph> {
public:
    using Action = void (*)(LoginFlowState& state);

    template <std::derived_from<LoginFlowStep> Step, typename... Args>
    Step& Add(Args&&... args) {
        auto step = std::make_unique<Step>(std::forward<Args>(args)...);
        Step& added = *step;
        added.graph = this;
        steps.push_back(std::move(step));
        return added;
    }
    /// A step that is done when the function returns.
    LoginFlowStep& Add(Action action);

    void Abort();
    bool IsAborted() const { return isAborted; }

    LoginFlowState state;

private:
    std::vector<std::unique_ptr<LoginFlowStep>> steps;
    bool isAborted = false;
};

template <typename F>
auto LoginFlowStep::IfStillWanted(F call) const {
    return [wanted = graph->weak_from_this(), call = std::move(call)](auto&&... answer) {
        const std::shared_ptr<LoginFlowGraph> login = wanted.lock();
        if (login && !login->IsAborted()) call(answer...);
    };
}

}  // namespace Corvalen::ZOLoginFlow
