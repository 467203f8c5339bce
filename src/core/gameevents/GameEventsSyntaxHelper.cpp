#include "core/gameevents/GameEventsSyntaxHelper.h"

#include <cmath>
#include <optional>

#include "core/gameevents/Expression.h"
#include "core/gameevents/GameEventItem.h"
#include "core/gameevents/GameEventTriggerData.h"
#include "engine/data/Numbers.h"

namespace ZOGameEvents {

namespace {

constexpr int MostPasses = 10;
constexpr std::string_view Blanks = " \t\r\n\f\v";
constexpr std::string_view ArgumentBlanks = " \n\t\r_[]";

bool IsWordPart(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || static_cast<unsigned char>(c) >= 0x80;
}

/// Where the word that ends before this place begins, not further back than `first`.
size_t WordStart(std::string_view text, size_t end, size_t first) {
    while (end > first && IsWordPart(text[end - 1])) --end;
    return end;
}

std::string_view Trim(std::string_view text, std::string_view characters) {
    size_t first = text.find_first_not_of(characters);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(characters) - first + 1);
}

/// For every opening parenthesis the place of its partner, or npos.
std::vector<size_t> Partners(std::string_view text) {
    std::vector<size_t> partners(text.size(), std::string_view::npos), open;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '(') {
            open.push_back(i);
        } else if (text[i] == ')' && !open.empty()) {
            partners[open.back()] = i;
            open.pop_back();
        }
    }
    return partners;
}

/// The end of a call whose parenthesis opens here. Inner parentheses belong to its text only when a space stands before each of them.
size_t CallEnd(std::string_view text, size_t parenthesis) {
    int depth = 0;
    for (size_t i = parenthesis + 1; i < text.size(); ++i) {
        if (text[i] == ')' && depth == 0) return i + 1;
        if (text[i] != '(' && text[i] != ')') continue;
        if (text[i - 1] != ' ') break;
        depth += text[i] == '(' ? 1 : -1;
    }
    return std::string_view::npos;
}

std::string TextOf(double number) {
    constexpr double LargestExact = 1e15;
    if (number == std::floor(number) && std::fabs(number) < LargestExact) return std::to_string(static_cast<int64_t>(number));
    return Numbers::General(number);
}

std::optional<std::string> NumberText(double number) {
    return std::isnan(number) ? std::nullopt : std::optional(TextOf(number));
}

std::optional<std::string> Check(std::string_view argument) {
    size_t first = argument.find(',');
    if (first == std::string_view::npos) {
        double number = EvaluateExpression(argument);
        return number > 0 ? NumberText(number) : std::nullopt;
    }
    size_t second = argument.find(',', first + 1);
    if (second == std::string_view::npos) return std::nullopt;
    if (EvaluateExpression(argument.substr(0, first)) > 0) return std::string(argument.substr(first + 1, second - first - 1));
    size_t third = argument.find(',', second + 1);
    return std::string(argument.substr(second + 1, third == std::string_view::npos ? third : third - second - 1));
}

std::optional<std::string> Variable(std::string_view key, const GameEventTriggerData* triggerData) {
    const auto* value = triggerData ? triggerData->GetData(key) : nullptr;
    if (!value || std::holds_alternative<std::monostate>(*value)) return std::nullopt;
    return GameEventTriggerData::TextOf(*value);
}

std::optional<std::string> Compute(std::string_view name, std::string_view argument, const GameEventTriggerData* triggerData,
                                   GameEventItem* item) {
    name = Trim(name, Blanks);
    argument = Trim(argument, ArgumentBlanks);
    if (name.empty()) return NumberText(EvaluateExpression(argument));
    if (name == "CHECK" || name == "IF") return Check(argument);
    if (name == "VAR" || name == "lVAR") return Variable(argument, triggerData);
    if (item && item->HasCustomCommand(name)) return item->InvokeCustomCommand(name, argument, triggerData);
    return std::nullopt;
}

void ReplaceAll(std::string& text, std::string_view part, std::string_view by) {
    for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + by.size())) text.replace(at, part.size(), by);
}

}  // namespace

GameEventScript::GameEventScript(std::string_view text) {
    std::vector<size_t> partners = Partners(text);
    size_t done = 0;
    for (size_t open = text.find('('); open != std::string_view::npos; open = text.find('(', open)) {
        size_t start = WordStart(text, open, done);
        if (start == open || partners[open] == std::string_view::npos) {
            ++open;
            continue;
        }
        done = open = partners[open] + 1;
        Group& group = groups.emplace_back();
        group.text = text.substr(start, done - start);
        FindCalls(group.text, group.calls);
    }
}

void GameEventScript::FindCalls(std::string_view text, std::vector<Call>& calls) {
    size_t done = 0;
    for (size_t open = text.find('('); open != std::string_view::npos; open = text.find('(', open)) {
        size_t end = CallEnd(text, open);
        if (end == std::string_view::npos) {
            ++open;
            continue;
        }
        calls.push_back({WordStart(text, open, done), end, open});
        done = open = end;
    }
}

bool GameEventScript::Run(const GameEventTriggerData* triggerData, GameEventItem* gameEventItem) const {
    for (const Group& group : groups)
        if (!Run(group, triggerData, gameEventItem)) return false;
    return true;
}

bool GameEventScript::Run(const Group& group, const GameEventTriggerData* triggerData, GameEventItem* gameEventItem) {
    std::string text = group.text;
    std::string before;  // the text in which the calls of this pass were found
    std::vector<Call> found;
    const std::vector<Call>* calls = &group.calls;
    for (int pass = 0; pass < MostPasses && !calls->empty(); ++pass) {
        before = text;
        for (const Call& call : *calls) {
            std::string_view whole = std::string_view(before).substr(call.start, call.end - call.start);
            size_t nameLength = call.parenthesis - call.start;
            auto result = Compute(whole.substr(0, nameLength), whole.substr(nameLength + 1, whole.size() - nameLength - 2), triggerData,
                                  gameEventItem);
            if (!result) return false;
            ReplaceAll(text, whole, *result);
        }
        found.clear();
        FindCalls(text, found);
        calls = &found;
    }
    return !std::isnan(EvaluateExpression(text));
}

double GameEventsSyntaxHelper::Evaluate(std::string_view expression) {
    return EvaluateExpression(expression);
}

}  // namespace ZOGameEvents
