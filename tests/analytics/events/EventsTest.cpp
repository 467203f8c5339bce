#include <gmock/gmock.h>

#include "analytics/events/EventBatch.h"
#include "analytics/events/EventTable.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr std::int64_t second = 10'000'000;

TEST(EventTable, WritesFieldsInItsOrderAndNamesFaults) {
    const EventTable& achievement = *EventTable::Find("achievement");
    const Json right = Json::Object({{"reward_type", "coins"}, {"reward_amount", 50}, {"action", "é"}, {"achievement_id", "a1"}});
    EXPECT_EQ(achievement.Write(right), R"({"achievement_id":"a1","action":"\u00e9","reward_amount":50,"reward_type":"coins"})");
    EXPECT_THAT(achievement.FaultsOf(right), IsEmpty());

    const Json wrong =
        Json::Object({{"achievement_id", std::string(51, 'x')}, {"action", "won"}, {"reward_amount", "50"}, {"color", "red"}});
    EXPECT_THAT(achievement.FaultsOf(wrong),
                ElementsAre("Field achievement_id is too big, maximum size is 50", "Field reward_amount is of another kind",
                            "Field reward_type is required but wasn't set", "Field color isn't known"));
}

TEST(EventTable, LeavesOutWhoThePlayerIsElsewhere) {
    const EventTable& init = *EventTable::Find("client_init");
    EXPECT_EQ(init.WithoutPersonalFields(
                  R"({"bundle_id":"b","device_display_height":1280.5,"device_id":"7f","email":"a@b.c","platform":"linux"})"),
              R"({"bundle_id":"b","device_display_height":1280.5,"device_id":"","platform":"linux"})");
}

TEST(EventBatch, GroupsEventsByTypeAndSignsThem) {
    std::vector<PendingEvent> events{{"u\"1", "9", "tutorial", R"({"a":1})", 2 * second},
                                     {"u\"1", "9", "chest", "{ }", 3 * second},
                                     {"u\"1", "9", "tutorial", R"(x{"b":2})", 4 * second}};
    EXPECT_EQ(
        EventBatch::BuildBody(events, 10 * second),
        R"({"global_parameters":{"timestamp":10000,"user_id":"u\"1","session_id":"9"},"events":{"chest":[{"timestamp":3000,"event_age":7000}],)"
        R"("tutorial":[{"timestamp":2000,"event_age":8000,"a":1},{"timestamp":4000,"event_age":6000,"b":2}]}})");
    // The well-known example of this signature
    EXPECT_EQ(EventBatch::Checksum("The quick brown fox jumps over the lazy dog", "key"), "3nybhbi3iqa8ino29wqQcBydtNk=");
}

TEST(EventBatch, KeepsEventsInLines) {
    const std::vector<PendingEvent> events{{"u 1", "", "chest", R"({"placement":"Main"})", 42}, {"u\n2", "9", "chest", "{}", 43}};
    const std::string lines = EventBatch::Serialize(events);
    EXPECT_EQ(lines, "userId u 1\nsessionId \ntype chest\njson {\"placement\":\"Main\"}\ntimeCreated 42\nend\n")
        << "a line break forges no line";
    const std::vector<PendingEvent> back =
        EventBatch::Deserialize(lines + "type chest\nend\n\nuserId\ntype a\njson {}\ntimeCreated x\nend\njson {}\n");
    ASSERT_EQ(back.size(), 2u) << "without an object, or cut off";
    EXPECT_EQ(EventBatch::Serialize({back[0]}), lines);
    EXPECT_EQ(back[1].timeCreated, 0);
}

}  // namespace
