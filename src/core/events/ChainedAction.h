#pragma once

#include <functional>
#include <memory>

#include "core/events/GenericParameters.h"

namespace Orv_ServicesUtils {

/// One asynchronous step of a chain. Each step hands its result to the next, the last one to the final callback.
/// A step that never calls back ends the chain silently. Steps live in shared pointers: a chain stays alive while one of its steps runs.
class ChainedAction : public std::enable_shared_from_this<ChainedAction> {
public:
    using Callback = std::function<void(GenericParameters)>;

    virtual ~ChainedAction() = default;

    void Execute(GenericParameters parameters, Callback callback);
    void SetNext(std::shared_ptr<ChainedAction> action) { nextAction = std::move(action); }
    /// Ends the chain after the running step, whose result goes straight to the final callback.
    void RequestAbort() { hasAborted = true; }

protected:
    /// Does the work and calls back with the result, now or later.
    virtual void RunAction(GenericParameters parameters, Callback callback) = 0;

    static void SafeCall(const Callback& callback, GenericParameters parameters) {
        if (callback) callback(std::move(parameters));
    }

private:
    std::shared_ptr<ChainedAction> nextAction;
    bool hasAborted = false;
};

/// A step that does its work at once and passes its input on.
class CustomChainedAction final : public ChainedAction {
public:
    explicit CustomChainedAction(Callback action) : action(std::move(action)) {}

protected:
    void RunAction(GenericParameters parameters, Callback callback) override {
        SafeCall(action, parameters);
        SafeCall(callback, std::move(parameters));
    }

private:
    Callback action;
};

class ChainedActionExecutor {
public:
    void Add(std::shared_ptr<ChainedAction> action);
    /// Does nothing for an empty chain: the callback is not called either.
    void Execute(GenericParameters parameters, ChainedAction::Callback callback);

private:
    std::shared_ptr<ChainedAction> first, last;
};

}  // namespace Orv_ServicesUtils
