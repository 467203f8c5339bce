#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "core/gameevents/GameEventTriggerData.h"
#include "core/gameevents/GameEventsSyntaxHelper.h"

namespace ZOGameEvents {

class GameEventItem;

/// The class of an event names it.
using GameEventType = std::type_index;

using GameEventActionDelegate =
    std::function<void(GameEventItem& thisGameEventItem, GameEventTriggerData& triggerData, const std::string& actionData)>;

/// A command that conditions and actions of one listener may call. No result means failure.
using CustomSyntaxCommandDelegate = std::function<std::optional<std::string>(
    std::string_view command, std::string_view action, const GameEventTriggerData* triggerData, GameEventItem& thisGameEventItem)>;

/// Binds actions to an event type under a condition; without a condition the actions always run.
class GameEventFunctionToDelegate {
public:
    struct DelegateAndActionContainer {
        GameEventActionDelegate delegateFunction;
        std::string actionDescriptor;
    };

    GameEventType gameEventFunctionType = typeid(void);
    std::vector<DelegateAndActionContainer> delegatesAndActions;

    void SetConditionDescriptor(std::string text);
    bool IsMetBy(const GameEventTriggerData& triggerData, GameEventItem& item) const { return condition.Run(&triggerData, &item); }

private:
    std::string conditionDescriptor;
    GameEventScript condition;
};

/// Puts a binding together step by step.
class GameEventFunctionToDelegateBuilder {
public:
    GameEventFunctionToDelegateBuilder& ChooseGameEventFunction(GameEventType type);
    GameEventFunctionToDelegateBuilder& ChooseConditionDescriptor(std::string text);
    GameEventFunctionToDelegateBuilder& AddDelegate(GameEventActionDelegate delegateFunction, std::string actionDescriptor);
    /// The finished binding; a second call gives none.
    std::shared_ptr<GameEventFunctionToDelegate> Create() { return std::move(builtItem); }

private:
    std::shared_ptr<GameEventFunctionToDelegate> builtItem = std::make_shared<GameEventFunctionToDelegate>();
};

/// One listener: its bindings and the commands that their texts may use.
class GameEventItem {
public:
    /// The same binding is never held twice.
    void AddEventFunctionToDelegate(std::shared_ptr<GameEventFunctionToDelegate> binding);
    int GetEventFunctionsNumber() const { return static_cast<int>(eventFunctionsToDelegates.size()); }
    /// None for an index out of range.
    std::shared_ptr<GameEventFunctionToDelegate> GetEventFunctionToDelegate(int idx) const;

    /// Stored in upper case; a second command of the name replaces the first.
    void CreateCustomCommand(std::string_view commandName, CustomSyntaxCommandDelegate methodToCall);
    /// Compares exactly: only the upper-case form is ever found.
    bool HasCustomCommand(std::string_view commandName) const { return customSyntaxCommands.contains(commandName); }
    std::optional<std::string> InvokeCustomCommand(std::string_view commandName, std::string_view action,
                                                   const GameEventTriggerData* triggerData);

private:
    std::vector<std::shared_ptr<GameEventFunctionToDelegate>> eventFunctionsToDelegates;
    std::map<std::string, CustomSyntaxCommandDelegate, std::less<>> customSyntaxCommands;
};

}  // namespace ZOGameEvents
