#include <gtest/gtest.h>

#include "engine/objects/TypeInfo.h"
#include "promotions/PromotionReports.h"
#include "promotions/rules/Range.h"
#include "promotions/rules/Rule.h"

using namespace Orv_RuledActions;

static Json Read(const std::string& text) {
    return Json::Parse(text).value();
}

TEST(Range, HoldsWhatIsBetweenItsEnds) {
    struct Case {
        const char* written;
        const char* text;
        std::vector<int> inside, outside;
    };
    for (const auto& [written, text, inside, outside] : {
             Case{R"({"inferior": {"value": 1, "included": true}, "superior": {"value": 3, "included": false}})", "[1; 3)", {1, 2}, {0, 3}},
             {R"({"inferior": {"value": 1, "included": false}, "superior": {"value": 3, "included": true}})", "(1; 3]", {2, 3}, {1, 4}},
             {R"({"inferior": {"value": 3, "included": true}, "superior": {"value": 1, "included": true}})", "[3; 1]", {}, {0, 1, 2, 3, 4}},
         }) {
        SCOPED_TRACE(written);
        const Utils::Range range(Read(written));
        EXPECT_EQ(range.ToString(), text);
        for (int value : inside) EXPECT_TRUE(range.Contains(value)) << value;
        for (int value : outside) EXPECT_FALSE(range.Contains(value)) << value;
    }
    EXPECT_TRUE(Utils::Range(Read(R"({"inferior": {"value": 5, "included": true}})")).Contains(1'000'000));
    EXPECT_FALSE(Utils::Range(Read(R"({"superior": {"value": 5, "included": true}})")).Contains(6));
    for (const char* wrong : {"{}", "5", R"({"inferior": {"value": 1.5, "included": true}})", R"({"inferior": {"value": 1}})"})
        EXPECT_THROW(Utils::Range(Read(wrong)), RuleFault) << wrong;
}

TEST(Rule, JoinsOthers) {
    struct Case {
        const char* rule;
        bool isMet;
    };
    for (const auto& [rule, isMet] : {
             Case{R"({"PassRule": null})", true},
             {R"({"FailRule": {}})", false},
             {R"({"Not": {"FailRule": {}}})", true},
             {R"({"And": {"PassRule": {}, "FailRule": {}}})", false},
             {R"({"And": {}})", true},
             {R"({"Or": {"PassRule": {}, "FailRule": {}}})", true},
             {R"({"Or": {}})", false},
             {R"({"Or": {"And": {"PassRule": {}, "Not": {"FailRule": {}}}}})", true},
         })
        EXPECT_EQ(Rule::Make(Read(rule))->ConditionIsMet(), isMet) << rule;
    for (const char* wrong :
         {"{}", "[]", R"({"NoSuchRule": {}})", R"({"TestAction": {"value": "x"}})", R"({"PassRule": {"value": 1}})",
          R"({"Not": {"PassRule": {}, "FailRule": {}}})", R"({"PassRule": {}, "FailRule": {}})", R"({"UserLevel": {"value": 5.0}})",
          R"({"And": 5})", R"({"Or": []})", R"({"PassRule": "x"})", R"({"UserLevel": {}})", R"({"AbTestedRule": {"TestName": "rush"}})",
          R"({"LastPurchasedProduct": {"value": 5}})"})
        EXPECT_THROW(Rule::Make(Read(wrong)), RuleFault) << wrong;
}

static std::vector<std::string> counted;

// A row that is wrong takes nothing else away.
TEST(RuledActions, RunInTheOrderOfTheSheet) {
    PromotionReports::AttributionEvent.Add([](const std::string& id) { counted.push_back(id); });
    const auto send = [](const std::string& id) { return R"([{"SendAdjustEventAction": {"value": ")" + id + R"("}}])"; };
    const std::string pass = R"({"PassRule": null})", fail = R"({"FailRule": null})";
    RuledActions actions;
    actions.DefineRulesByEvent({
        {"won", true, send("first"), pass, " "},
        {"won", true, "NoSuchAction", pass, ""},
        {"won", false, send("off"), pass, ""},
        {"won", true, send("suppressed"), pass, pass},
        {"won", true, send("not now"), fail, ""},
        {"won", true, R"({"SendAdjustEventAction": {"value": "second"}})", pass, fail},
        {"lost", true, send("other"), pass, ""},
        {" ", true, send("nameless"), pass, ""},
    });
    actions.TryExecuteRulesForEvent("won");
    actions.TryExecuteRulesForEvent("drawn");
    EXPECT_EQ(counted, (std::vector<std::string>{"first", "second"}));
    PromotionReports::AttributionEvent.Clear();
}
