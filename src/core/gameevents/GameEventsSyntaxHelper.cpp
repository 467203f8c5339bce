/*
 * Runs scripts against an event and its listener. Run reduces one group after the other, and for
 * each call inside them Compute picks a built-in or a command of the listener. A missing result or
 * not-a-number means failure.
 */
#include "core/gameevents/GameEventsSyntaxHelper.h"

#include <cmath>
#include <optional>

#include "core/gameevents/Expression.h"
#include "core/gameevents/GameEventItem.h"
#include "core/gameevents/GameEventTriggerData.h"

namespace ZOGameEvents {

namespace {

std::optional<std::string> Check(std::string_view argument) {
    size_t first = argument.find(',');
    if (first == std::string_view::npos) {
        double number = EvaluateExpression(argument);
        // Passes the number on, so CHECK(5) comes to "5" and can be used further.
        return number > 0 ? CallScript::TextOf(number) : std::nullopt;
    }
    size_t second = argument.find(',', first + 1);
    if (second == std::string_view::npos) return std::nullopt;
    // Calls inside both branches have already run by now, because inner calls are reduced first;
    // the choice is only between their results. "2 > 1, 10, 20" gives " 10".
    if (EvaluateExpression(argument.substr(0, first)) > 0) return std::string(argument.substr(first + 1, second - first - 1));
    size_t third = argument.find(',', second + 1);
    return std::string(argument.substr(second + 1, third == std::string_view::npos ? third : third - second - 1));
}

std::optional<std::string> Variable(std::string_view key, const GameEventTriggerData* triggerData) {
    const auto* value = triggerData ? triggerData->GetData(key) : nullptr;
    if (!value || std::holds_alternative<std::monostate>(*value)) return std::nullopt;
    // The text goes in without quotes. To compare words a script puts them around the call:
    // 'VAR(name)' = 'abc'.
    return GameEventTriggerData::TextOf(*value);
}

std::optional<std::string> Compute(std::string_view name, std::string_view argument, const GameEventTriggerData* triggerData,
                                   GameEventItem* item) {
    if (name.empty()) return CallScript::TextOf(EvaluateExpression(argument));
    if (name == "CHECK" || name == "IF") return Check(argument);
    if (name == "VAR" || name == "lVAR") return Variable(argument, triggerData);
    // Built-in names come first, so a command stored as CHECK isn't reached from scripts.
    if (item && item->HasCustomCommand(name)) return item->InvokeCustomCommand(name, argument, triggerData);
    return std::nullopt;
}

}  // namespace

bool GameEventScript::Run(const GameEventTriggerData* triggerData, GameEventItem* gameEventItem) const {
    const auto compute = [=](std::string_view name, std::string_view argument) {
        return Compute(name, argument, triggerData, gameEventItem);
    };
    // Any number passes, even 0; only CHECK and IF ask for more. What earlier groups did stays
    // done when a later one fails.
    for (const CallScript::Group& group : calls.Groups())
        if (std::isnan(group.Reduce(compute).value_or(NAN))) return false;
    return true;
}

double GameEventsSyntaxHelper::Evaluate(std::string_view expression) {
    return EvaluateExpression(expression);
}

}  // namespace ZOGameEvents
