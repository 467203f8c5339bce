#include "net/login/LoginFlowStep.h"

#include <utility>

#include "engine/data/Log.h"

namespace Corvalen::ZOLoginFlow {

namespace {

class ActionStep final : public LoginFlowStep {
public:
    explicit ActionStep(LoginFlowGraph::Action action) : action(action) {}

private:
    void PerformStep() override { action(State()); }

    LoginFlowGraph::Action action;
};

}  // namespace

void LoginFlowStep::Execute() {
    const std::shared_ptr<LoginFlowGraph> login = graph->shared_from_this();  // a step may start another login, which replaces this one
    for (LoginFlowStep* step = this; step && !login->IsAborted(); step = step->directSuccessor) step->PerformStep();
}

LoginFlowStep& LoginFlowStep::SetNext(LoginFlowStep& next) {
    directSuccessor = &next;
    return *this;
}

LoginFlowState& LoginFlowStep::State() const {
    return graph->state;
}

void BranchingLoginFlowStep::OnResult(std::string_view resultId) {
    const auto successor = successorsByResultId.find(resultId);
    if (successor == successorsByResultId.end()) return Log::Error("The login ends here: nothing follows the result \"{}\"", resultId);
    successor->second->Execute();
}

LoginFlowStep& LoginFlowGraph::Add(Action action) {
    return Add<ActionStep>(action);
}

void LoginFlowGraph::Abort() {
    if (std::exchange(isAborted, true)) return;
    for (const auto& step : steps) step->PerformStepAbort();
}

}  // namespace Corvalen::ZOLoginFlow
