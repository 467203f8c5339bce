#pragma once

#include <string>
#include <vector>

#include "promotions/rules/Range.h"
#include "promotions/rules/Rule.h"

// How rules and actions are given their values. Everything here throws a RuleFault for what isn't written so.

namespace Orv_RuledActions {

/// 5, but not 5.0
int64_t WholeNumber(const Json& written);
std::string Word(const Json& written);
/// {"value": ...} and nothing else
const Json& OnlyValue(const Json& parameters);

/// {"value": 5} or {"range": ...}, which may stand beside other parameters.
class Comparison {
public:
    void Initialize(const Json& parameters);
    bool IsMetBy(int64_t value) const { return range ? range->Contains(value) : value == wanted; }

private:
    std::optional<Utils::Range> range;
    int64_t wanted = 0;
};

/// Holds while an amount of the player's is this one, or in that range.
struct RangeComparisonRule : Rule {
    void Initialize(const Json& parameters) final;
    bool ConditionIsMet() final { return comparison.IsMetBy(CurrentValue()); }

    virtual int64_t CurrentValue() const = 0;

private:
    Comparison comparison;
};

struct NoParametersRule : Rule {
    void Initialize(const Json& parameters) final {
        Assert(parameters.IsNull() || parameters == Json::Object(), "Passed parameters to a rule without parameters");
    }
};

struct OneParameterNamedValueActionRule : RuleAction {
    void Initialize(const Json& parameters) final { value = Word(OnlyValue(parameters)); }

protected:
    std::string value;
};

}  // namespace Orv_RuledActions
