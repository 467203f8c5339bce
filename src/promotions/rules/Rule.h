#pragma once

#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "engine/data/Json.h"
#include "engine/objects/Asset.h"

namespace Orv_RuledActions {

/// What a designer wrote is no rule, or not with these parameters: its row of the sheet is left out.
struct RuleFault : std::runtime_error {
    using std::runtime_error::runtime_error;
};
void Assert(bool condition, const std::string& message);

/// A condition of the sheet "ruledActions": {"UserLevel": {"value": 3}} names a registered subclass and its parameters.
struct Rule : Part {
    /// Throws a RuleFault when the parameters are none of its own.
    virtual void Initialize(const Json& parameters) = 0;
    virtual bool ConditionIsMet() = 0;

    static std::shared_ptr<Rule> Make(const Json& rule);
    static std::shared_ptr<Rule> Make(const std::string& name, const Json& parameters);
};

/// What happens when it is met: {"TriggerPromoActivationAction": {"value": "promo_welcome"}}.
struct RuleAction : Part {
    virtual void Initialize(const Json& parameters) = 0;
    virtual void Execute() = 0;

    /// One action, a list of them, or names with commas between them.
    static std::vector<std::shared_ptr<RuleAction>> MakeAll(const std::string& text);
};

struct RuleDefinition {
    std::string eventName;
    bool isEnabled = false;
    std::shared_ptr<Rule> rule, suppressionRule;  // the second one may be missing
    std::vector<std::shared_ptr<RuleAction>> ruleActions;

    explicit RuleDefinition(const Utils::RuleConfiguration& row);
    /// Both conditions are asked, whatever the first one says.
    void Run() const;
};

/// "When this happens and that holds, do this."
class RuledActions {
public:
    /// All that were there before are gone. A row that is no rule gives a log line.
    void DefineRulesByEvent(const std::vector<Utils::RuleConfiguration>& rows);
    /// In the order of the sheet. A rule that fails is logged, and the others still run.
    void TryExecuteRulesForEvent(const std::string& eventName);

private:
    std::map<std::string, std::vector<RuleDefinition>> rulesByEvent;
};

}  // namespace Orv_RuledActions
