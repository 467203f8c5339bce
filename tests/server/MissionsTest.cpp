// Missions are dealt, counted and paid once, whatever the game asks for. So are achievements.
#include <gmock/gmock.h>

#include "protocol/Message.h"
#include "protocol/Missions.h"
#include "protocol/Player.h"
#include "server/OnePlayer.h"
#include "server/Profile.h"

using golf::claim_mission_response;
using golf::mission;
using golf::replace_mission_request;
using golf::replace_mission_response;
using golf::req;

namespace {

constexpr int hour = 60 * 60, replaceProduct = 100025, newProduct = 100026;

struct Missions : testing::Test, OnePlayer {
    Missions() { SetLevel(2); }
    void SetLevel(int level) {
        Change([&](Player& player) { player.state.user_level = level; });
    }
    std::vector<mission> Held() { return Status()->missions; }
    golf::Optional<golf::get_missions_response> Status() {
        return Ask(PlayedMatch::Message(req::get_missions_request), req::get_missions_response).get_missions_response_data;
    }
    std::vector<std::string> Slots() {
        std::vector<std::string> slots;
        for (const mission& one : Held()) slots.push_back(one.slot_id);
        return slots;
    }
    mission InSlot(const std::string& slot) {
        for (const mission& one : Held())
            if (one.slot_id == slot) return one;
        return {};
    }
    std::uint32_t Score(const std::string& slot, std::uint32_t value) {
        req request = PlayedMatch::Message(req::score_mission_request);
        request.score_mission_request_data = golf::score_mission_request{.slot_id = slot, .value = value};
        return Ask(request, req::score_mission_response).score_mission_response_data->mission.OrDefault().current_progression;
    }
    claim_mission_response Claim(const std::string& slot) {
        req request = PlayedMatch::Message(req::claim_mission_request);
        request.claim_mission_request_data = golf::claim_mission_request{.slot_id = slot};
        return *Ask(request, req::claim_mission_response).claim_mission_response_data;
    }
    void Complete(const std::string& slot) { Score(slot, 1'000'000); }
    replace_mission_response Replace(const std::string& slot, replace_mission_request::type_enum type, std::uint32_t product = 0) {
        req request = PlayedMatch::Message(req::replace_mission_request);
        request.replace_mission_request_data = replace_mission_request{.type = type, .slot_id = slot, .purchase_id = product};
        return *Ask(request, req::replace_mission_response).replace_mission_response_data;
    }
};

TEST_F(Missions, ComeWithTheirLevel) {
    SetLevel(1);
    EXPECT_FALSE(Status());
    SetLevel(2);
    EXPECT_THAT(Slots(), testing::UnorderedElementsAre("slot_1", "slot_2", "slot_3", "big_chest"));
    EXPECT_EQ(Status()->secs_to_next_timestamp, -1);
}

TEST_F(Missions, CountUpToTheirGoalAndPayOnce) {
    const std::uint32_t goal = InSlot("slot_2").goal;  // three matches
    EXPECT_EQ(Score("slot_2", 2), 2u);
    EXPECT_EQ(Score("slot_2", 1), 2u) << "never back";
    EXPECT_EQ(Claim("slot_2").status, claim_mission_response::failure);
    EXPECT_EQ(Score("slot_2", 99), goal);
    EXPECT_EQ(Score("big_chest", 99), 0u) << "nobody counts for the chest";

    const int coins = game.Stored().Owned(Player::Coins);
    const claim_mission_response claimed = Claim("slot_2");
    EXPECT_EQ(claimed.prizes.front().delta_amount, game.Stored().Owned(Player::Coins) - coins);
    EXPECT_GT(claimed.prizes.front().delta_amount, 0);
    EXPECT_EQ(InSlot("big_chest").current_progression, static_cast<std::uint32_t>(claimed.prizes.back().final_amount));
    EXPECT_EQ(Claim("slot_2").status, claim_mission_response::failure);
    EXPECT_EQ(game.Stored().Owned(Player::Coins), coins + claimed.prizes.front().delta_amount);
}

TEST_F(Missions, TheNextOneTakesItsTime) {
    Complete("slot_1");
    EXPECT_EQ(Claim("slot_1").secs_to_next_timestamp, 10 * 60) << "the first time";
    server.Advance(9 * 60);
    EXPECT_EQ(InSlot("slot_1").id, "");
    server.Advance(61);
    EXPECT_NE(InSlot("slot_1").id, "");

    for (const char* slot : {"slot_2", "slot_3"}) {
        Complete(slot);
        EXPECT_EQ(Claim(slot).secs_to_next_timestamp, 4 * hour) << "one wait for both";
    }
    server.Advance(4 * hour + 1);
    EXPECT_EQ(Slots().size(), 3u);
    server.Advance(4 * hour);
    EXPECT_EQ(Slots().size(), 4u);
    std::set<std::string> ids;
    for (const mission& one : Held()) ids.insert(one.id);
    EXPECT_EQ(ids.size(), 4u) << "no two alike";
}

TEST_F(Missions, AreReplacedOnceADayForNothing) {
    const std::string first = InSlot("slot_2").id;
    EXPECT_TRUE(Status()->can_replace);
    const replace_mission_response replaced = Replace("slot_2", replace_mission_request::replace);
    EXPECT_NE(replaced.mission->id, first);
    EXPECT_EQ(replaced.mission->id, InSlot("slot_2").id);
    EXPECT_FALSE(Status()->can_replace);
    EXPECT_EQ(Replace("slot_2", replace_mission_request::replace).status, replace_mission_response::not_allowed);
    EXPECT_EQ(Replace("slot_2", replace_mission_request::replace, replaceProduct).status, replace_mission_response::not_allowed)
        << "not owned";

    Change([](Player& player) {
        player.Give(replaceProduct, 1);
        player.Give(newProduct, 1);
    });
    EXPECT_EQ(Replace("slot_2", replace_mission_request::replace, replaceProduct).status, replace_mission_response::success);
    EXPECT_EQ(game.Stored().Owned(replaceProduct), 0);
    EXPECT_EQ(Replace("slot_2", replace_mission_request::new_, newProduct).status, replace_mission_response::failure) << "no free slot";
    Complete("slot_3");
    Claim("slot_3");
    EXPECT_EQ(Replace("slot_3", replace_mission_request::new_, newProduct).status, replace_mission_response::success);
    EXPECT_EQ(game.Stored().Owned(newProduct), 0);
    server.Advance(24 * hour);
    EXPECT_TRUE(Status()->can_replace);
}

TEST_F(Missions, MakeRoomTheNextDayUntilTheyAreBegun) {
    const auto idsInSlots = [&] { return std::vector{InSlot("slot_1").id, InSlot("slot_2").id, InSlot("slot_3").id}; };
    for (const char* slot : {"slot_1", "slot_2", "slot_3"}) Complete(slot), Claim(slot);
    server.Advance(24 * hour);
    Score("slot_1", 0);
    for (int day = 0; day < 12; day++) {
        const std::vector<std::string> before = idsInSlots();
        const auto isInEveryMatch = [](const std::string& id) { return id == "play_matches" || id == "spend_coins"; };
        EXPECT_TRUE(std::ranges::any_of(before, isInEveryMatch)) << "one that playing brings on";
        Change([](Player& player) {
            auto held = player.Recall<golf::get_missions_response>("missions");
            for (mission& one : held.missions)
                if (one.slot_id == "slot_2") one.current_progression = 1, one.goal = 5;
            player.Remember("missions", held);
        });
        server.Advance(24 * hour);
        const std::vector<std::string> after = idsInSlots();
        EXPECT_NE(after[0], before[0]);
        EXPECT_EQ(after[1], before[1]) << "begun";
        EXPECT_NE(after[2], before[2]);
    }
}

TEST_F(Missions, FillTheBigChest) {
    EXPECT_EQ(Claim("big_chest").status, claim_mission_response::failure);
    std::uint32_t points = 0;
    for (int claims = 0; points < InSlot("big_chest").goal; claims++) {
        ASSERT_LT(claims, 20);
        for (const mission& one : Held()) {
            if (one.slot_id == "big_chest") continue;
            Complete(one.slot_id);
            points += one.big_chest_points;
            ASSERT_EQ(Claim(one.slot_id).status, claim_mission_response::success);
        }
        server.Advance(12 * hour + 1);
    }
    const std::uint32_t goal = InSlot("big_chest").goal;
    const claim_mission_response box = Claim("big_chest");
    EXPECT_EQ(box.timed_bag_id, 3102u);
    EXPECT_FALSE(box.items_won.empty());
    EXPECT_EQ(InSlot("big_chest").current_progression, points - goal) << "what was too much is for the next one";
}

TEST_F(Missions, AchievementsCountOnce) {
    const auto ask = [&](req::type_enum type, int level) {
        req request = PlayedMatch::Message(type);
        request.achievement_id = level;
        return Ask(request, type == req::new_achievements ? req::new_achievement_response : req::achievement_reward_response);
    };
    const auto reach = [&](int level) { return ask(req::new_achievements, level).new_achievement_response_data->status; };
    const auto collect = [&](int level) { return ask(req::achievement_reward_request, level).achievement_reward_response_data->status; };
    using Reached = golf::new_achievement_response;
    using Collected = golf::achievement_reward_response;
    const int coins = game.Stored().Owned(Player::Coins);
    EXPECT_EQ(reach(99999), Reached::invalid_id);
    EXPECT_EQ(collect(10), Collected::invalid_id);
    EXPECT_EQ(reach(10), Reached::success);
    EXPECT_EQ(reach(10), Reached::already_awarded);
    EXPECT_EQ(collect(10), Collected::success);
    EXPECT_EQ(collect(10), Collected::already_consumed);
    EXPECT_EQ(game.Stored().Owned(Player::Coins), coins + 100);
    EXPECT_THAT(game.Stored().state.achievements, testing::ElementsAre(10));

    // The profile shows the last ones, but none that is hidden.
    const auto latest = [&] { return Profile::Of(game.Stored(), server.sheets).latest_achievements; };
    EXPECT_EQ(latest(), "1");
    for (int level : {20, 30, 40, 50, 110, 31}) EXPECT_EQ(reach(level), Reached::success);
    EXPECT_EQ(latest(), "2,4,5,3");
}

}  // namespace
