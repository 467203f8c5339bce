/*
 * Runs linked steps in turn: the callback of each step starts the next with its result, and the
 * final callback gets the result of the last or aborted step.
 */
#include "core/events/ChainedAction.h"

namespace Orv_ServicesUtils {

void ChainedAction::Execute(GenericParameters parameters, Callback callback) {
    // Cleared on each run, so an abort counts only if requested after this step has started.
    hasAborted = false;
    RunAction(std::move(parameters), [self = shared_from_this(), callback = std::move(callback)](GenericParameters result) {
        if (!self->hasAborted && self->nextAction) {
            self->nextAction->Execute(std::move(result), callback);
        } else {
            SafeCall(callback, std::move(result));
        }
    });
}

void ChainedActionExecutor::Add(std::shared_ptr<ChainedAction> action) {
    if (!action) return;
    if (last) {
        last->SetNext(action);
    } else {
        first = action;
    }
    last = std::move(action);
}

void ChainedActionExecutor::Execute(GenericParameters parameters, ChainedAction::Callback callback) {
    if (first) first->Execute(std::move(parameters), std::move(callback));
}

}  // namespace Orv_ServicesUtils
