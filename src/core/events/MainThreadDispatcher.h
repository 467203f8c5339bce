#pragma once

#include <functional>

namespace Corvalen::Core {

/// Hands actions from any thread to the main thread, which runs them in order at the start of its next frame.
/// Actions that are added while these run follow in the same frame. One that throws ends the pass; the others run in the next frame.
class MainThreadDispatcher {
public:
    using Action = std::function<void()>;

    static bool IsMainThread();

    /// On the main thread `runImmediately` runs the action at once.
    static void Invoke(Action action, bool runImmediately);

    /// Returns after the main thread has run the action; at once when called there. What the action throws is thrown here.
    /// When the game ends first, the action never runs and this throws std::runtime_error.
    static void InvokeAndWait(Action action);
};

}  // namespace Corvalen::Core
