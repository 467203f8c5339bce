/*
 * Holds what one listener reacts to and the commands that its scripts may call. A builder fills a
 * binding step by step and gives it away in Create; from then on its pointer is null and further
 * steps fail their check. The finished binding goes into a GameEventItem, which hands it out by
 * index and passes itself to the commands it runs.
 */
#include "core/gameevents/GameEventItem.h"

#include <algorithm>

#include "engine/data/Expect.h"

namespace ZOGameEvents {

void GameEventFunctionToDelegate::SetConditionDescriptor(std::string text) {
    conditionDescriptor = std::move(text);
    // The script is taken apart here once, so IsMetBy can run it for each event without parsing.
    // It copies what it needs from the text.
    condition = GameEventScript(conditionDescriptor);
}

GameEventFunctionToDelegateBuilder& GameEventFunctionToDelegateBuilder::ChooseGameEventFunction(GameEventType type) {
    Expect(builtItem != nullptr, "the binding was already created");
    builtItem->gameEventFunctionType = type;
    return *this;
}

GameEventFunctionToDelegateBuilder& GameEventFunctionToDelegateBuilder::ChooseConditionDescriptor(std::string text) {
    Expect(builtItem != nullptr, "the binding was already created");
    builtItem->SetConditionDescriptor(std::move(text));
    return *this;
}

GameEventFunctionToDelegateBuilder& GameEventFunctionToDelegateBuilder::AddDelegate(GameEventActionDelegate delegateFunction,
                                                                                    std::string actionDescriptor) {
    Expect(builtItem != nullptr, "the binding was already created");
    builtItem->delegatesAndActions.push_back({std::move(delegateFunction), std::move(actionDescriptor)});
    return *this;
}

void GameEventItem::AddEventFunctionToDelegate(std::shared_ptr<GameEventFunctionToDelegate> binding) {
    auto& all = eventFunctionsToDelegates;
    // Compares pointers, not contents: two bindings built alike are both kept.
    if (std::find(all.begin(), all.end(), binding) == all.end()) all.push_back(std::move(binding));
}

std::shared_ptr<GameEventFunctionToDelegate> GameEventItem::GetEventFunctionToDelegate(int idx) const {
    return idx < 0 || idx >= GetEventFunctionsNumber() ? nullptr : eventFunctionsToDelegates[idx];
}

void GameEventItem::CreateCustomCommand(std::string_view commandName, CustomSyntaxCommandDelegate methodToCall) {
    // A call without a name is plain arithmetic to the script, so a command without one could not
    // be reached.
    if (commandName.empty()) return;
    std::string name(commandName);
    // Only ASCII letters change; the bytes of longer UTF-8 characters stay as they are. "giveItem"
    // is stored as "GIVEITEM".
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return c < 0x80 ? std::toupper(c) : c; });
    customSyntaxCommands.insert_or_assign(std::move(name), std::move(methodToCall));
}

std::optional<std::string> GameEventItem::InvokeCustomCommand(std::string_view commandName, std::string_view action,
                                                              const GameEventTriggerData* triggerData) {
    auto command = customSyntaxCommands.find(commandName);
    // Callers ask HasCustomCommand first; an unknown name is an error here, not a failed call.
    Expect(command != customSyntaxCommands.end(), "unknown command of a game event listener");
    return command->second(commandName, action, triggerData, *this);
}

}  // namespace ZOGameEvents
