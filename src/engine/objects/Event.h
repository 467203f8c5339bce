#pragma once

#include <algorithm>
#include <cstring>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/objects/Ref.h"

/// Calls (object, method) pairs in the order in which they were added, over a snapshot: a handler may add, remove or destroy anything.
/// A subscription ends with its receiver, or with the end of its activity: see WhileActive. A clone of the owner starts without
/// subscribers.
template <typename... Args>
class Event {
public:
    Event() = default;
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }
    Event(Event&&) = default;
    Event& operator=(Event&&) = default;

    /// The same pair may stand in the list more than once.
    template <typename T, typename U>
    void Add(T* receiver, void (U::*method)(Args...)) {
        Append(Make(receiver, method));
    }
    /// At most one subscription of this pair: an earlier one is replaced.
    template <typename T, typename U>
    void Once(T* receiver, void (U::*method)(Args...)) {
        Remove(receiver, method);
        Append(Make(receiver, method));
    }
    /// Like Once, until the component is switched off, a screen when it has gone: for OnEnable and InvokeShowStart. Nothing needs to end
    /// it.
    template <typename T, typename U>
    void WhileActive(T* component, void (U::*method)(Args...)) {
        Remove(component, method);
        Append(EndingWith(component->Activity(), Make(component, method)));
    }
    template <typename T, typename F>
    requires std::is_invocable_v<F&, Args...>
    void WhileActive(T* component, F function) { Append(EndingWith(component->Activity(), Make(component, std::move(function)))); }
    /// Takes away one subscription of this pair, the last that was added; none is fine.
    template <typename T, typename U>
    void Remove(T* receiver, void (U::*method)(Args...)) {
        Erase(Make(receiver, method));
    }

    void Add(void (*function)(Args...)) { Append(Make(function)); }
    void Remove(void (*function)(Args...)) { Erase(Make(function)); }

    /// Calls a function object as long as its owner lives. Taken away together with everything else of this owner.
    template <typename T, typename F>
    requires std::is_invocable_v<F&, Args...>
    void Do(T* owner, F function) { Append(Make(owner, std::move(function))); }
    void RemoveAll(const Tracked* owner) {
        if (!handlers) return;
        List& list = Writable();
        std::erase_if(list, [&](const Handler& handler) { return handler.hasReceiver && handler.receiver.Get() == owner; });
    }

    void Clear() { handlers.reset(); }
    bool IsEmpty() const { return !handlers || std::ranges::none_of(*handlers, &Handler::IsAlive); }

    void Raise(Args... args) const {
        if (!handlers) return;
        std::shared_ptr<List> snapshot = handlers;
        for (const Handler& handler : *snapshot)
            if (handler.IsAlive()) handler.call(handler, args...);
    }

private:
    struct Handler {
        Ref<Tracked> receiver;
        Ref<const Tracked> activity;
        bool hasReceiver = false, endsWithActivity = false;
        void* object = nullptr;
        alignas(void*) unsigned char method[2 * sizeof(void*)] = {};
        void (*call)(const Handler&, Args...) = nullptr;
        std::shared_ptr<std::function<void(Args...)>> closure;

        bool IsAlive() const { return (!hasReceiver || receiver) && (!endsWithActivity || activity); }
        bool SamePairAs(const Handler& other) const {
            return !closure && !other.closure && object == other.object && call == other.call &&
                   std::memcmp(method, other.method, sizeof method) == 0;
        }
    };
    using List = std::vector<Handler>;

    template <typename T, typename U>
    static Handler Make(T* receiver, void (U::*method)(Args...)) {
        static_assert(sizeof method <= sizeof(Handler::method));
        Handler handler;
        if constexpr (std::derived_from<T, Tracked>) {
            handler.receiver = Ref<Tracked>(static_cast<Tracked*>(receiver));
            handler.hasReceiver = true;
        }
        handler.object = static_cast<U*>(receiver);
        std::memcpy(handler.method, &method, sizeof method);
        handler.call = [](const Handler& self, Args... args) {
            void (U::*method)(Args...);
            std::memcpy(&method, self.method, sizeof method);
            (static_cast<U*>(self.object)->*method)(args...);
        };
        return handler;
    }

    template <typename T, typename F>
    static Handler Make(T* owner, F function) {
        Handler handler;
        handler.receiver = Ref<Tracked>(owner);
        handler.hasReceiver = true;
        handler.closure = std::make_shared<std::function<void(Args...)>>(std::move(function));
        handler.call = [](const Handler& self, Args... args) { (*self.closure)(args...); };
        return handler;
    }

    static Handler EndingWith(const Tracked& activity, Handler handler) {
        handler.activity = &activity;
        handler.endsWithActivity = true;
        return handler;
    }

    static Handler Make(void (*function)(Args...)) {
        Handler handler;
        std::memcpy(handler.method, &function, sizeof function);
        handler.call = [](const Handler& self, Args... args) {
            void (*function)(Args...);
            std::memcpy(&function, self.method, sizeof function);
            function(args...);
        };
        return handler;
    }

    /// A list that is being walked stays as it is; the change goes into a copy.
    List& Writable() {
        if (!handlers)
            handlers = std::make_shared<List>();
        else if (handlers.use_count() > 1)
            handlers = std::make_shared<List>(*handlers);
        return *handlers;
    }
    void Append(Handler handler) {
        List& list = Writable();
        std::erase_if(list, [](const Handler& one) { return !one.IsAlive(); });
        list.push_back(std::move(handler));
    }
    void Erase(const Handler& handler) {
        if (!handlers) return;
        for (size_t i = handlers->size(); i-- > 0;) {
            if (!(*handlers)[i].SamePairAs(handler)) continue;
            List& list = Writable();
            list.erase(list.begin() + static_cast<ptrdiff_t>(i));
            return;
        }
    }

    std::shared_ptr<List> handlers;
};
