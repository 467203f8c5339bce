#include "promotions/rules/Rule.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"

using namespace Orv_RuledActions;

REGISTER(Rule) {}
REGISTER(RuleAction) {}

namespace Orv_RuledActions {

void Assert(bool condition, const std::string& message) {
    if (!condition) throw RuleFault(message);
}

template <typename Kind>
static std::shared_ptr<Kind> MakeNamed(const std::string& name, const Json& parameters) {
    const TypeInfo* type = Types::Find(name);
    Assert(type && type->makePart && type->IsA(TypeOf<Kind>()), "Class " + name + " not found");
    auto made = std::dynamic_pointer_cast<Kind>(type->makePart());
    made->Initialize(parameters);
    return made;
}

template <typename Kind>
static std::shared_ptr<Kind> MakeOnly(const Json& object) {
    Assert(object.IsObject() && object.Size() == 1, "Expected one value. No less, no more");
    const Json::Member& only = object.Members().front();
    return MakeNamed<Kind>(only.name, only.value);
}

std::shared_ptr<Rule> Rule::Make(const Json& rule) {
    return MakeOnly<Rule>(rule);
}
std::shared_ptr<Rule> Rule::Make(const std::string& name, const Json& parameters) {
    return MakeNamed<Rule>(name, parameters);
}

std::vector<std::shared_ptr<RuleAction>> RuleAction::MakeAll(const std::string& text) {
    std::vector<std::shared_ptr<RuleAction>> actions;
    const std::optional<Json> read = Json::Parse(text);
    if (!read) {  // names only
        std::string names = text;
        std::erase_if(names, [](char letter) { return std::string_view(" \t\r\n").find(letter) != std::string_view::npos; });
        for (size_t from = 0; from <= names.size();) {
            const size_t comma = std::min(names.find(',', from), names.size());
            actions.push_back(MakeNamed<RuleAction>(names.substr(from, comma - from), {}));
            from = comma + 1;
        }
        return actions;
    }
    Assert(read->IsList() || read->IsObject(), "Parsing error");
    if (read->IsObject()) return {MakeOnly<RuleAction>(*read)};
    for (const Json& one : read->Items()) actions.push_back(MakeOnly<RuleAction>(one));
    return actions;
}

static Json Read(const std::string& text) {
    std::string fault;
    std::optional<Json> read = Json::Parse(text, &fault);
    Assert(read.has_value(), fault);
    return *std::move(read);
}

RuleDefinition::RuleDefinition(const Utils::RuleConfiguration& row) : eventName(row.EventName), isEnabled(row.IsEnabled) {
    const auto isBlank = [](const std::string& text) { return text.find_first_not_of(" \t\r\n") == std::string::npos; };
    Assert(!isBlank(eventName), "EventName required");
    rule = Rule::Make(Read(row.RuleJson));
    ruleActions = RuleAction::MakeAll(row.RuleAction);
    if (!isBlank(row.SuppressionRuleJson)) suppressionRule = Rule::Make(Read(row.SuppressionRuleJson));
}

void RuleDefinition::Run() const {
    if (!isEnabled) return;
    const bool isSuppressed = suppressionRule && suppressionRule->ConditionIsMet();
    if (!rule->ConditionIsMet() || isSuppressed) return;
    for (const std::shared_ptr<RuleAction>& action : ruleActions) action->Execute();
}

void RuledActions::DefineRulesByEvent(const std::vector<Utils::RuleConfiguration>& rows) {
    rulesByEvent.clear();
    for (const Utils::RuleConfiguration& row : rows) try {
            rulesByEvent[row.EventName].emplace_back(row);
        } catch (const RuleFault& fault) {
            Log::Warning("Sheet ruledActions, row {} is left out: {}", row.Row, fault.what());
        }
}

void RuledActions::TryExecuteRulesForEvent(const std::string& eventName) {
    const auto rules = rulesByEvent.find(eventName);
    if (rules == rulesByEvent.end()) return;
    for (const RuleDefinition& definition : std::vector(rules->second)) try {  // an action may bring new rules
            definition.Run();
        } catch (const std::exception& fault) {
            Log::Error("A rule for {} failed: {}", eventName, fault.what());
        }
}

}  // namespace Orv_RuledActions
