#include <gmock/gmock.h>
#include <google/protobuf/util/message_differencer.h>

#include "engine/data/Enumeration.h"
#include "protocol/Codec.h"
#include "protocol/Missions.h"
#include "protocol/Player.h"
#include "protocol/Profile.h"
#include "protocol/Request.h"
#include "protocol/Session.h"
#include "protocol/StockLibrary.h"

using golf::req;

namespace {

std::string Bytes(std::initializer_list<int> values) {
    return std::string(values.begin(), values.end());
}

req Request(req::type_enum type) {
    req request;
    request.type = type;
    return request;
}

TEST(Codec, SpeaksWithTheStockLibrary) {
    StockLibrary stock;
    for (int round = 0; round < 300; round++) {
        SCOPED_TRACE(round);
        auto sent = stock.New("req"), answered = stock.New("req");
        stock.Fill(*sent);
        auto received = golf::Decode<req>(sent->SerializeAsString());
        ASSERT_TRUE(received);
        EXPECT_FALSE(received->unknownFields);
        std::string bytes = golf::Encode(*received);
        ASSERT_TRUE(answered->ParseFromString(bytes));
        EXPECT_TRUE(google::protobuf::util::MessageDifferencer::Equivalent(*sent, *answered));
        EXPECT_EQ(golf::Decode<req>(bytes), received);
    }
}

TEST(Codec, WritesRequiredFieldsAndLeavesDefaultsOut) {
    req ping = Request(req::ping);
    ping.ping_data = golf::ping{};
    EXPECT_EQ(golf::Encode(ping), Bytes({0x08, 11, 0x42, 2, 0x08, 0}));
    req choice = Request(req::change_ownership);
    choice.stat_data = "none";
    EXPECT_EQ(golf::Encode(choice), Bytes({0x08, 89}));
    EXPECT_EQ(golf::Decode<req>(Bytes({0x08, 89}))->stat_data, "none");
    // The one list that travels packed; either form is read.
    golf::user_data profile{.achievements_data = {1, 300}, .badges = {1, 2}};
    EXPECT_THAT(golf::Encode(profile), testing::HasSubstr(Bytes({0x6a, 3, 1, 0xac, 2, 0xc0, 1, 1, 0xc0, 1, 2})));
    EXPECT_EQ(golf::Decode<golf::user_data>(Bytes({0xc2, 1, 2, 1, 2}))->badges, profile.badges);
}

TEST(Codec, NeverMakesSuccessOutOfNothing) {
    auto answer = golf::Decode<golf::claim_mission_response>("");
    ASSERT_TRUE(answer);
    EXPECT_NE(answer->status, golf::claim_mission_response::success);
}

TEST(Codec, RefusesUnlistedValuesExceptNewKindsOfMessages) {
    EXPECT_FALSE(golf::Decode<golf::disconnect>(Bytes({0x08, 7, 0x10, 0})));
    EXPECT_FALSE(golf::Decode<req>(Bytes({0x08, 9, 0x3a, 2, 0x08, 7})));
    auto unknown = golf::Decode<req>(Bytes({0x08, 0x91, 1}));
    ASSERT_TRUE(unknown);
    EXPECT_EQ(unknown->type, 145);
    EXPECT_EQ(Name(req::ping), "ping");
}

TEST(Codec, KeepsFieldsThatItDoesNotKnow) {
    std::string newer = Bytes({0x08, 5, 0x20, 9, 0x2a, 1, 'x', 0x33, 0x08, 1, 0x34});  // tags 4 and 5, and a group with tag 6
    auto ping = golf::Decode<golf::tier_info>(newer);
    ASSERT_TRUE(ping);
    EXPECT_EQ(golf::Encode(*ping), Bytes({0x08, 5, 0x10, 0}) + newer.substr(2));
}

TEST(Codec, SurvivesDamagedBytes) {
    StockLibrary stock;
    auto message = stock.New("req");
    for (int round = 0; round < 5; round++) stock.Fill(*message);
    std::string bytes = message->SerializeAsString();
    for (size_t length = 0; length < bytes.size(); length += 1 + length / 64) {
        golf::Decode<req>(std::string_view(bytes).substr(0, length));  // the sanitizers watch
        std::string damaged = bytes;
        damaged[length] = static_cast<char>(damaged[length] ^ (1 << length % 8));
        golf::Decode<req>(damaged);
    }

    struct Case {
        const char* what;
        std::string bytes;
    };
    std::string nested, greedy;
    for (int depth = 0; depth < 99; depth++) {  // a replayed session state in a session state in ...
        std::string length = Bytes({static_cast<int>(nested.size() % 128 | 0x80), static_cast<int>(nested.size() / 128)});
        nested = (depth % 3 == 0 ? Bytes({0x12}) : depth % 3 == 1 ? Bytes({0xb2, 7}) : Bytes({0x1a})) + length + nested;
    }
    for (int i = 0; i < 100000; i++) greedy += Bytes({0xb2, 7, 2, 0x12, 0});  // five bytes that ask for a whole message each
    greedy = Bytes({0x1a, static_cast<int>(greedy.size() & 0x7f) | 0x80, static_cast<int>(greedy.size() >> 7 & 0x7f) | 0x80,
                    static_cast<int>(greedy.size() >> 14)}) +
             greedy;
    for (const auto& [what, wrong] : {Case{"endless nesting", nested}, Case{"too much memory", greedy}, Case{"tag 0", Bytes({0, 0})},
                                      Case{"endless number", std::string(11, '\xff')}, Case{"stray end of a group", Bytes({0x0c})}}) {
        EXPECT_FALSE(golf::Decode<req>(wrong)) << what;
    }
}

}  // namespace
