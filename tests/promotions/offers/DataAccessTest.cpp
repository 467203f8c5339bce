#include <gtest/gtest.h>

#include <array>

#include "engine/data/Log.h"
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

// What was written before there was JSON.
TEST(DataAccess, ReadsItsOlderForm) {
    const auto load = [](std::string record, std::string* told = nullptr) {
        DataAccess access{.PropertyName = "IsEnabled", .jsonSerializedData = "", .serializedData = std::move(record)};
        access.Load([&](std::string_view mistake) {
            if (told) *told = mistake;
        });
        return access.tree;
    };
    const std::string level = R"(<DataNode>
        <Default nil="true"/>
        <Entries>
          <DataNode> <UserPropertyInfo type="FloatUserPropertyInfo"><Max>4.5</Max><Min>0</Min></UserPropertyInfo>
            <Value type="StoreChanges[]"><StoreChanges><ProductToActivate>a</ProductToActivate></StoreChanges></Value> </DataNode>
          <DataNode> <UserPropertyInfo type="StringUserPropertyInfo"><Expected>7</Expected></UserPropertyInfo>
            <Value type="bool">true</Value> </DataNode>
        </Entries>
        <MethodId>10</MethodId>
        <Parameters> <anyType type="int">3</anyType> <anyType type="string">3</anyType> </Parameters>
        <PersistenceKey>level</PersistenceKey>
        <PersistenceResetEvents><string>again</string></PersistenceResetEvents>
        <Value type="Color">#FFD24A</Value> </DataNode>)";
    EXPECT_EQ(load(level).Write(), Json::Parse(R"({"Entries": [
        {"UserPropertyInfo": {"FloatUserPropertyInfo": {"Max": 4.5, "Min": 0}}, "Value": [{"ProductToActivate": "a"}]},
        {"UserPropertyInfo": {"StringUserPropertyInfo": {"Expected": "7"}}, "Value": true}],
        "MethodId": 10, "Parameters": [3, "3"], "PersistenceKey": "level", "PersistenceResetEvents": ["again"], "Value": "#FFD24A"})")
                                       ->Write());

    for (const auto& [written, instead, expected] : std::vector<std::array<const char*, 3>>{
             {"type=\"bool\"", "type=\"file\"", "Value has no type \"file\""},
             {"<MethodId>10", "<MethodId>ten", "MethodId can't be \"ten\""},
             {"<Default", "<Other", "a node has no \"Other\""},
             {"FloatUserPropertyInfo", "UserPropertyInfo", "can't be compared"},
             {"</DataNode>)", "", "damaged"},
         }) {
        SCOPED_TRACE(instead);
        std::string damaged = level, told;
        const size_t place = damaged.find(written);
        if (place == std::string::npos)
            damaged.resize(damaged.size() / 2);
        else
            damaged.replace(place, std::string_view(written).size(), instead);
        const LogCapture quiet;
        EXPECT_TRUE(load(damaged, &told).IsNull());
        EXPECT_TRUE(told.find(expected) != std::string::npos) << told;
    }
}
