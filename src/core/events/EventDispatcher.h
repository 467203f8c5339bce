#pragma once

#include <algorithm>
#include <any>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/data/Log.h"

namespace Corvalen::Core {

/// Publish and subscribe by event value, safe from every thread. Callbacks run on the publishing thread, outside the lock,
/// over a snapshot: they may subscribe, unsubscribe and publish. One that throws is logged and the others still run.
template <typename E, typename... Arguments>
class BaseEventDispatcher {
public:
    using Callback = std::function<void(const E& evt, Arguments... arguments)>;
    /// Whoever a subscription belongs to; only its address counts.
    using Subscriber = const void*;

    /// A second callback of the same subscriber for the same event replaces the first.
    /// Without a subscriber the callback stands for itself: the answer is what removes it.
    Subscriber AddSubscriber(const E& evt, Callback callback, Subscriber subscriber = nullptr) {
        Subscription added = Make(std::move(callback), subscriber);
        std::scoped_lock lock(guard);
        if (Find(globalSubscribers, added.subscriber) != globalSubscribers.end()) {
            Log::Info("Unable to subscribe a subscriber for a specific event because it is subscribing all events!");
            return added.subscriber;
        }
        Store(eventsToSubscribers[evt], added);
        return added.subscriber;
    }

    Subscriber AddSubscriberToAllEvents(Callback callback, Subscriber subscriber = nullptr) {
        Subscription added = Make(std::move(callback), subscriber);
        std::scoped_lock lock(guard);
        Store(globalSubscribers, added);
        return added.subscriber;
    }

    void RemoveSubscriber(const E& evt, Subscriber subscriber) {
        std::scoped_lock lock(guard);
        if (Find(globalSubscribers, subscriber) != globalSubscribers.end()) {
            Log::Warning("Unable to unsubscribe a subscriber from a specific event because it is subscribing all events!");
            return;
        }
        auto subscribers = eventsToSubscribers.find(evt);
        if (subscribers != eventsToSubscribers.end())
            std::erase_if(subscribers->second, [&](const Subscription& s) { return s.subscriber == subscriber; });
    }

    void RemoveAllSubscribers() {
        std::scoped_lock lock(guard);
        eventsToSubscribers.clear();
        globalSubscribers.clear();
    }

protected:
    void PublishImpl(const E& evt, const Arguments&... arguments) {
        for (const Subscription& subscription : Snapshot(evt)) {
            try {
                (*subscription.callback)(evt, arguments...);
            } catch (const std::exception& error) {
                Log::Error("A subscriber of an event failed: {}", error.what());
            }
        }
    }

private:
    struct Subscription {
        Subscriber subscriber;
        std::shared_ptr<const Callback> callback;
    };
    using Subscriptions = std::vector<Subscription>;

    static Subscription Make(Callback callback, Subscriber subscriber) {
        auto kept = std::make_shared<const Callback>(std::move(callback));
        return {subscriber ? subscriber : kept.get(), kept};
    }
    static auto Find(Subscriptions& list, Subscriber subscriber) {
        return std::find_if(list.begin(), list.end(), [&](const Subscription& s) { return s.subscriber == subscriber; });
    }
    static void Store(Subscriptions& list, const Subscription& subscription) {
        auto found = Find(list, subscription.subscriber);
        if (found == list.end()) {
            list.push_back(subscription);
        } else {
            *found = subscription;
        }
    }
    Subscriptions Snapshot(const E& evt) {
        std::scoped_lock lock(guard);
        auto found = eventsToSubscribers.find(evt);
        Subscriptions all = found == eventsToSubscribers.end() ? Subscriptions{} : found->second;
        all.insert(all.end(), globalSubscribers.begin(), globalSubscribers.end());
        return all;
    }

    std::mutex guard;
    std::map<E, Subscriptions> eventsToSubscribers;
    Subscriptions globalSubscribers;
};

/// Callbacks receive the event and a list of values; no list at all arrives as one empty value.
template <typename E>
class MultipleParametersEventDispatcher : public BaseEventDispatcher<E, std::vector<std::any>> {
public:
    void Publish(const E& evt) { this->PublishImpl(evt, {std::any()}); }
    void Publish(const E& evt, const std::vector<std::any>& args) { this->PublishImpl(evt, args); }
};

template <typename... Types>
class EventDispatcher;

/// Callbacks receive the event and one value.
template <typename E, typename T>
class EventDispatcher<E, T> : public BaseEventDispatcher<E, T> {
public:
    void Publish(const E& evt, const T& arg) { this->PublishImpl(evt, arg); }
};

/// EventDispatcher<>::GlobalInstance() serves the whole process, its events are names.
template <>
class EventDispatcher<> : public MultipleParametersEventDispatcher<std::string> {
public:
    static EventDispatcher& GlobalInstance() {
        static EventDispatcher instance;
        return instance;
    }
};

/// True for an absent collection and for one without elements.
template <typename Collection>
bool IsNullOrEmpty(const Collection* collection) {
    return !collection || collection->empty();
}

}  // namespace Corvalen::Core
