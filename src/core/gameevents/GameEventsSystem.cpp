/*
 * Delivers typed events to the listeners of their type, through one channel per type. Static
 * registrations collect type descriptions, and Initialize turns each into an instance held by its
 * channel. Events fired before the first AddGameEventItem queue up in one shared list, which that
 * call drains once its bindings are registered. From then on a firing goes straight to its
 * channel, where conditions decide which actions run. Reset empties the channels in place, because
 * references to them are held elsewhere.
 */
#include "core/gameevents/GameEventsSystem.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

#include "engine/objects/World.h"

namespace ZOGameEvents {

namespace {

std::vector<GameEventDescription>& RegisteredTypes() {
    // A local static, since registrations run during static initialization of other source files,
    // in no fixed order.
    static std::vector<GameEventDescription> types;
    return types;
}

struct Listener {
    std::shared_ptr<GameEventFunctionToDelegate> binding;
    std::shared_ptr<GameEventItem> item;
    const void* requestor = nullptr;

    // Compares pointers, so a removal matches only if the item hands out the same binding objects
    // as when it was added.
    bool operator==(const Listener&) const = default;
};

/// One walk over the listeners of a type. Actions may fire the same type again, hence the chain.
struct Pass {
    size_t next = 0;
    Pass* outer = nullptr;
};

}  // namespace

/// All about one event type. Made when somebody first mentions the type, and never moved.
struct GameEventsSystem::Channel {
    std::unique_ptr<GameEventFunction> function;  // none for a type that is not registered: nothing is delivered then
    bool hasHooks = false;
    // Stays true after the last listener has left, until Reset.
    bool hadListeners = false;
    std::vector<Listener> listeners;
    Pass* running = nullptr;

    void Remove(const Listener& listener);
    void Dispatch(GameEventTriggerData& triggerData);
};

namespace {

struct WaitingEvent {
    GameEventsSystem::Channel& channel;
    std::shared_ptr<GameEventTriggerData> triggerData;
};

std::deque<WaitingEvent> waiting;
bool isInitialized = false;
bool isReady = false;

auto& Channels() {
    // References to the elements of an unordered_map survive rehashing; the static references in
    // TriggerGameEvent and the waiting events rely on that.
    static std::unordered_map<GameEventType, GameEventsSystem::Channel> channels;
    return channels;
}

/// Listeners belong to one game: they go when it ends.
struct EndOfGame final : System {
    ~EndOfGame() override { GameEventsSystem::Reset(); }
};

}  // namespace

void GameEventsSystem::Channel::Remove(const Listener& listener) {
    auto last = std::find(listeners.rbegin(), listeners.rend(), listener);
    if (last == listeners.rend()) return;
    // Turns the reverse iterator into an index: with 5 listeners and a match at index 3, rend() -
    // last is 4, so index is 3.
    size_t index = listeners.rend() - last - 1;
    listeners.erase(listeners.begin() + index);
    // A walk that is past this place must not leave out the listener that moved up.
    for (Pass* pass = running; pass; pass = pass->outer)
        if (pass->next > index) --pass->next;
}

void GameEventsSystem::Channel::Dispatch(GameEventTriggerData& triggerData) {
    struct Walk : Pass {
        // Makes this walk the innermost one, so Remove can correct it; the destructor hands the
        // place back, on an exception too.
        explicit Walk(Channel& channel) : Pass{0, channel.running}, channel(channel) { channel.running = this; }
        ~Walk() { channel.running = outer; }
        Channel& channel;
    } walk(*this);

    function->Trigger(triggerData);
    GameEventFunction::Items updated;
    // The size is read anew each round, so a listener that an action adds is still visited in this
    // walk.
    while (walk.next < listeners.size()) {
        // Moving next on before the action runs lets a listener remove itself: at index 2 next is
        // 3, Remove lowers it to 2, and the follower that moved there comes next.
        Listener listener = listeners[walk.next++];  // a copy: an action may remove it
        if (!listener.binding->IsMetBy(triggerData, *listener.item)) continue;
        for (size_t i = 0; i < listener.binding->delegatesAndActions.size(); ++i) {
            // Several bindings of one item may run, but AfterTrigger gets the item once.
            if (std::find(updated.begin(), updated.end(), listener.item) == updated.end()) updated.push_back(listener.item);
            auto action = listener.binding->delegatesAndActions[i];
            if (action.delegateFunction) action.delegateFunction(*listener.item, triggerData, action.actionDescriptor);
        }
    }
    function->AfterTrigger(triggerData, updated.empty() ? nullptr : &updated);
}

GameEventRegistration::GameEventRegistration(const GameEventDescription& description) {
    RegisteredTypes().push_back(description);
}

GameEventsSystem::Channel& GameEventsSystem::ChannelOf(GameEventType type) {
    return Channels().try_emplace(type).first->second;
}

void GameEventsSystem::Initialize() {
    if (isInitialized) return;
    // Set before the work, so that a Startup that leads back here returns at once.
    isInitialized = true;
    if (World::Exists()) World::Current().Get<EndOfGame>();
    for (const GameEventDescription& type : RegisteredTypes()) {
        Channel& channel = ChannelOf(type.type);
        channel.function = type.create();
        channel.hasHooks = type.hasHooks;
        channel.function->Startup();
    }
}

void GameEventsSystem::Trigger(Channel& channel, const std::shared_ptr<GameEventTriggerData>& triggerData) {
    // Until the first listener comes, events of unregistered types are queued as well; they are
    // dropped on delivery.
    if (!isReady) {
        waiting.push_back({channel, triggerData});
    } else if (channel.function && (channel.hasHooks || !channel.listeners.empty())) {
        channel.Dispatch(*triggerData);
    }
}

void GameEventsSystem::AddGameEventItem(const std::shared_ptr<GameEventItem>& gameEventItem, const void* requestor) {
    Initialize();
    isReady = true;
    for (int i = 0; i < gameEventItem->GetEventFunctionsNumber(); ++i) {
        Listener listener{gameEventItem->GetEventFunctionToDelegate(i), gameEventItem, requestor};
        Channel& channel = ChannelOf(listener.binding->gameEventFunctionType);
        channel.hadListeners = true;
        if (std::find(channel.listeners.begin(), channel.listeners.end(), listener) == channel.listeners.end())
            channel.listeners.push_back(std::move(listener));
    }
    while (!waiting.empty()) {
        WaitingEvent event = std::move(waiting.front());
        // Taken out before delivery, because an action may add an item, and that nested call
        // drains the same queue.
        waiting.pop_front();
        Trigger(event.channel, event.triggerData);
    }
}

void GameEventsSystem::RemoveGameEventItem(const std::shared_ptr<GameEventItem>& gameEventItem, const void* requestor) {
    for (int i = 0; i < gameEventItem->GetEventFunctionsNumber(); ++i) {
        Listener listener{gameEventItem->GetEventFunctionToDelegate(i), gameEventItem, requestor};
        Channel& channel = ChannelOf(listener.binding->gameEventFunctionType);
        if (!channel.hadListeners) return;
        channel.Remove(listener);
    }
}

void GameEventsSystem::ForgetWaiting() {
    // Leaves isReady alone: if no listener has come yet, later events are still kept.
    waiting.clear();
}

std::optional<GameEventType> GameEventsSystem::FindType(std::string_view name) {
    for (const GameEventDescription& type : RegisteredTypes())
        if (type.name == name) return type.type;
    return std::nullopt;
}

void GameEventsSystem::Reset() {
    // The entries stay and only their contents go, so cached channel references remain usable for
    // the next game.
    for (auto& [type, channel] : Channels()) channel = {};
    waiting.clear();
    isInitialized = isReady = false;
}

}  // namespace ZOGameEvents
