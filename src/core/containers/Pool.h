/*
 * Keeps idle objects in static queues, one per type T, so that callers reuse them instead of
 * allocating. Register supplies the allocator and must come first, since taking and recycling
 * throw without it. GetInstance hands out the object that has been free longest, or a newly
 * allocated one, and RecycleInstance puts an object at the back. Objects in use are not tracked:
 * the pool knows one again when it is recycled.
 */
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>

#include "core/containers/ConcurrentQueue.h"

/// Reusable objects of one type, shared by the whole program. Main thread only; ConcurrentPool is the twin for all threads.
/// Recycling an object that is already free is the caller's error.
template <typename T>
class Pool {
public:
    using Instance = std::shared_ptr<T>;
    using Allocator = std::function<Instance()>;
    using Callback = std::function<void(T&)>;

    static bool IsRegistered() { return instances.has_value(); }

    /// The first registration stays until DeRegister.
    static void Register(Allocator newAllocator, [[maybe_unused]] int capacity = 0) {
        if (IsRegistered()) return;
        if (!newAllocator) throw std::invalid_argument("Func<T> allocator can't be null");
        instances.emplace();
        allocator = std::move(newAllocator);
    }

    static void DeRegister(const Callback& onDeRegister = {}) {
        if (!IsRegistered()) return;
        // The free objects move out and the pool is reset before the callbacks run, so a callback
        // already finds the pool unregistered and can register it anew without disturbing this
        // loop.
        std::deque<Instance> free = std::move(*instances);
        instances.reset();
        allocator = {};
        if (!onDeRegister) return;
        for (const Instance& instance : free) onDeRegister(*instance);
    }

    static Instance GetInstance(const Callback& onGet = {}) {
        if (!IsRegistered()) throw std::logic_error("On GetInstance :: Pool is not registered");
        Instance instance;
        if (instances->empty()) {
            instance = allocator();
        } else {
            instance = std::move(instances->front());
            instances->pop_front();
        }
        if (onGet) onGet(*instance);
        return instance;
    }

    static void RecycleInstance(Instance toRecycle, const Callback& onRecycle = {}) {
        if (!IsRegistered()) throw std::logic_error("On RecycleInstance :: Pool is not registered");
        if (!toRecycle) return;
        // Runs before the object joins the queue: if the callback throws, the object does not
        // become free.
        if (onRecycle) onRecycle(*toRecycle);
        instances->push_back(std::move(toRecycle));
    }

private:
    inline static std::optional<std::deque<Instance>> instances;
    inline static Allocator allocator;
};

/// As Pool; once registered, objects can be taken and given back on any thread. The allocator runs on the caller's thread.
template <typename T>
class ConcurrentPool {
public:
    using Instance = std::shared_ptr<T>;
    using Allocator = std::function<Instance()>;

    static bool IsRegistered() { return instances != nullptr; }

    static void Register(Allocator newAllocator) {
        if (IsRegistered()) return;
        if (!newAllocator) throw std::invalid_argument("Func<T> allocator can't be null");
        // Set before `instances`, because that pointer is what IsRegistered looks at.
        allocator = std::move(newAllocator);
        instances = std::make_unique<ConcurrentQueue<Instance>>();
    }

    static void DeRegister() {
        instances.reset();
        allocator = {};
    }

    static Instance GetInstance() {
        if (!IsRegistered()) throw std::logic_error("On GetInstance :: Pool is not registered");
        Instance instance;
        // The queue's lock is released before the allocator runs, so two threads that both find
        // the queue empty each allocate an object.
        return instances->TryDequeue(instance) ? instance : allocator();
    }

    static void RecycleInstance(Instance toRecycle) {
        if (!IsRegistered()) throw std::logic_error("On RecycleInstance :: Pool is not registered");
        // Enqueue skips a pointer that is already queued, so recycling a free object again leaves
        // one entry.
        if (toRecycle) instances->Enqueue(std::move(toRecycle));
    }

private:
    inline static std::unique_ptr<ConcurrentQueue<Instance>> instances;
    inline static Allocator allocator;
};
