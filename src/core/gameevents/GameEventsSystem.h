#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "core/gameevents/GameEventItem.h"

namespace ZOGameEvents {

/// Base of the event types. The engine keeps one instance of each registered class.
class GameEventFunction {
public:
    using Items = std::vector<std::shared_ptr<GameEventItem>>;

    virtual ~GameEventFunction() = default;
    /// Called once, right after the instance was made.
    virtual void Startup() {}
    /// Called first on every firing.
    virtual void Trigger(GameEventTriggerData&) {}
    /// Called last on every firing, with the listeners whose actions ran; null when there were none.
    virtual void AfterTrigger(GameEventTriggerData&, const Items*) {}
};

/// Makes an event type known under its name, which missions refer to. Stands beside the class, at namespace level.
#define GAME_EVENT(Type) \
    static const ::ZOGameEvents::GameEventRegistration Type##Registration(::ZOGameEvents::DescribeGameEvent<Type>(#Type))

/// Typed events with data, for listeners that bring conditions and actions.
/// Events fired before the first listener comes are kept and delivered to it, in order. Main thread only.
class GameEventsSystem {
public:
    /// Makes the instances of all registered event types, once.
    static void Initialize();

    /// An unregistered type does nothing. An action may fire further events, add listeners and remove them.
    template <typename T>
    static void TriggerGameEvent(const std::shared_ptr<GameEventTriggerData>& triggerData) {
        static Channel& channel = ChannelOf(typeid(T));  // found once: most events interest nobody and must cost next to nothing
        Trigger(channel, triggerData);
    }
    template <typename T>
    static void TriggerGameEvent(GameEventTriggerData triggerData = {}) {
        TriggerGameEvent<T>(std::make_shared<GameEventTriggerData>(std::move(triggerData)));
    }
    static void TriggerGameEvent(GameEventType type, const std::shared_ptr<GameEventTriggerData>& triggerData) {
        Trigger(ChannelOf(type), triggerData);
    }

    /// Registers every binding of the item; the same item with another requestor counts as another listener.
    static void AddGameEventItem(const std::shared_ptr<GameEventItem>& gameEventItem, const void* requestor);
    /// Undoes the latest registration of each binding, up to the first whose event type nobody ever listened to.
    static void RemoveGameEventItem(const std::shared_ptr<GameEventItem>& gameEventItem, const void* requestor);

    /// Events that were kept for the first listener don't concern him.
    static void ForgetWaiting();

    static std::optional<GameEventType> FindType(std::string_view name);

    /// Forgets listeners and waiting events, as at program start. Happens by itself when the game ends.
    static void Reset();

    struct Channel;

private:
    static Channel& ChannelOf(GameEventType type);
    static void Trigger(Channel& channel, const std::shared_ptr<GameEventTriggerData>& triggerData);
};

struct GameEventDescription {
    GameEventType type;
    std::string_view name;
    std::unique_ptr<GameEventFunction> (*create)();
    bool hasHooks;  // it wants to be called itself
};

template <typename T>
GameEventDescription DescribeGameEvent(std::string_view name) {
    using Hook = void (GameEventFunction::*)(GameEventTriggerData&);
    using LastHook = void (GameEventFunction::*)(GameEventTriggerData&, const GameEventFunction::Items*);
    bool hasHooks = !std::is_same_v<decltype(&T::Trigger), Hook> || !std::is_same_v<decltype(&T::AfterTrigger), LastHook>;
    return {typeid(T), name, []() -> std::unique_ptr<GameEventFunction> { return std::make_unique<T>(); }, hasHooks};
}

class GameEventRegistration {
public:
    explicit GameEventRegistration(const GameEventDescription& description);
};

}  // namespace ZOGameEvents
