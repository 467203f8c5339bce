#pragma once

#include "core/events/ActionQueue.h"

namespace Orv_ServicesUtils {

/// Brings callbacks of platform services from any thread to the main thread, whose owner drains them once a frame.
class CallbackEvents {
public:
    void AddEvent(ActionQueue::Action evt) {
        if (evt) queue.Add(std::move(evt));
    }
    void TryInvokeEvents() { queue.RunAll(); }

private:
    ActionQueue queue;
};

}  // namespace Orv_ServicesUtils
