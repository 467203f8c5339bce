// The rules that join others.
#include "config/GolfABTests.h"
#include "engine/objects/TypeInfo.h"
#include "promotions/rules/Parameters.h"

using namespace Orv_RuledActions;

namespace {

/// {"And": {"UserLevel": {...}, "WinStreak": {...}}}. All are asked, also when the answer is known.
struct CompositeRule : Rule {
    void Initialize(const Json& parameters) final {
        Assert(parameters.IsObject(), "the rules to join are no object");
        for (const Json::Member& child : parameters.Members()) childRules.push_back(Make(child.name, child.value));
    }

protected:
    size_t CountMet() const {
        size_t met = 0;
        for (const std::shared_ptr<Rule>& rule : childRules) met += rule->ConditionIsMet() ? 1 : 0;
        return met;
    }
    std::vector<std::shared_ptr<Rule>> childRules;
};
struct And final : CompositeRule {
    bool ConditionIsMet() override { return CountMet() == childRules.size(); }
};
struct Or final : CompositeRule {
    bool ConditionIsMet() override { return CountMet() > 0; }
};

struct Not final : Rule {
    void Initialize(const Json& parameters) override {
        Assert(parameters.Size() == 1, "Expected only one value");
        ruleToNegate = Make(parameters);
    }
    bool ConditionIsMet() override { return !ruleToNegate->ConditionIsMet(); }

private:
    std::shared_ptr<Rule> ruleToNegate;
};

struct PassRule final : NoParametersRule {
    bool ConditionIsMet() override { return true; }
};
struct FailRule final : NoParametersRule {
    bool ConditionIsMet() override { return false; }
};

/// Another rule for each group of a test; "default" for players who aren't in it.
struct AbTestedRule final : Rule {
    void Initialize(const Json& parameters) override {
        Assert(parameters.Has("TestName"), "Expected 'TestName'");
        Assert(parameters.Has("Groups"), "Expected 'Groups'");
        Assert(parameters.Size() == 2, "Expected only 'TestName' and 'Groups'");
        Assert(parameters["Groups"].IsObject(), "'Groups' is no object");
        abTestName = Word(parameters["TestName"]);
        for (const Json::Member& group : parameters["Groups"].Members()) rulesByAbTestGroup[group.name] = Make(group.value);
    }
    bool ConditionIsMet() override {
        const auto rule = rulesByAbTestGroup.find(GolfABTests::GetGroupOrControl(abTestName));
        return rule != rulesByAbTestGroup.end() && rule->second->ConditionIsMet();
    }

private:
    std::string abTestName;
    std::map<std::string, std::shared_ptr<Rule>> rulesByAbTestGroup;
};

}  // namespace

REGISTER(And, Rule) {}
REGISTER(Or, Rule) {}
REGISTER(Not, Rule) {}
REGISTER(PassRule, Rule) {}
REGISTER(FailRule, Rule) {}
REGISTER(AbTestedRule, Rule) {}
