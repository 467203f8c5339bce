#include <gtest/gtest.h>

#include "engine/objects/TypeInfo.h"
#include "promotions/offers/DataAccess.h"
#include "promotions/offers/OfferConfig.h"
#include "promotions/offers/PromoDelegates.h"
#include "promotions/offers/Trigger.h"

using namespace Corvalen::PromoSystem;

namespace {

struct Player final : DataAccessDelegate {
    PropertyValue value;
    int asked = 0;
    PropertyValue Execute(int, const std::vector<Json>&) override { return asked++, value; }
};

struct Questions {
    std::string Resolve(const std::string& tree) { return values.Resolve(Json::Parse(tree).value()).Write(); }

    PromoEventDispatcher events;
    Player player;
    DataAccessPersistenceManager values{events, player};
};

}  // namespace

TEST(DataAccess, FindsWhatIsMeantForThisPlayer) {
    const std::string levels = R"({"MethodId": 10, "Value": "none", "Entries": [
        {"UserPropertyInfo": {"IntUserPropertyInfo": {"Min": 2, "Max": 4}}, "Value": "low"},
        {"UserPropertyInfo": {"IntUserPropertyInfo": {"Min": 4, "Max": 9}}, "Value": "high"},
        {"UserPropertyInfo": {"FloatUserPropertyInfo": {"Min": 0.5, "Max": 1}}, "Value": "part"},
        {"UserPropertyInfo": {"StringUserPropertyInfo": {"Expected": "it"}}, "Value": "Ciao"},
        {"UserPropertyInfo": {"BoolUserPropertyInfo": {"Expected": true}}, "Value": "yes"},
        {"UserPropertyInfo": {"DateTimeUserPropertyInfo": {"StartDate": 100, "EndDate": 200}}, "Value": "then"}]})";
    struct Case {
        PropertyValue value;
        const char* expected;
    };
    for (const auto& [value, expected] : {
             Case{1, "none"},
             {2, "low"},
             {4, "low"},  // the first that fits
             {5, "high"},
             {10, "none"},
             {0.499f, "part"},  // cents count
             {0.49f, "none"},
             {std::string("it"), "Ciao"},
             {std::string("en"), "none"},
             {true, "yes"},
             {false, "none"},
             {DateTime::FromUnixSeconds(200), "then"},
             {DateTime::FromUnixSeconds(201), "none"},
             {PropertyValue(), "none"},
         }) {
        SCOPED_TRACE(expected);
        Questions questions;
        questions.player.value = value;
        EXPECT_EQ(questions.Resolve(levels), '"' + std::string(expected) + '"');
    }
}

TEST(DataAccess, AsksFurtherWithinAnEntry) {
    Questions questions;
    questions.player.value = 3;
    EXPECT_EQ(
        questions.Resolve(R"({"MethodId": 10, "Value": 0, "Entries": [{"UserPropertyInfo": {"IntUserPropertyInfo": {"Min": 1, "Max": 9}},
        "MethodId": 20, "Default": {"Value": 5}, "Entries": []}]})"),
        "5");
    EXPECT_EQ(questions.player.asked, 2);
}

// Over restarts, too, until its event happens.
TEST(DataAccess, KeepsAnAnswerThatIsFrozen) {
    const std::string tree =
        R"({"MethodId": 10, "PersistenceKey": "level", "PersistenceResetEvents": ["again"], "Value": "old", "Entries": [
        {"UserPropertyInfo": {"IntUserPropertyInfo": {"Min": 7, "Max": 7}}, "Value": "seven"}]})";
    Json stored;
    {
        Questions questions;
        questions.player.value = 7;
        EXPECT_EQ(questions.Resolve(tree), "\"seven\"");
        questions.player.value = 8;
        EXPECT_EQ(questions.Resolve(tree), "\"seven\"");
        EXPECT_EQ(questions.player.asked, 1);
        EXPECT_EQ(questions.values.SavePersistenceKeys({"another"}).Size(), 0u);
        stored = questions.values.SavePersistenceKeys({"level"});
    }
    Questions questions;
    questions.values.LoadPersistenceKeys(Json::Parse(stored.Write()).value());
    questions.player.value = 8;
    EXPECT_EQ(questions.Resolve(tree), "\"seven\"");
    questions.events.PublishPromoEvent("again");
    EXPECT_EQ(questions.Resolve(tree), "\"old\"");
}
