// Anybody may ask for anything at any moment, and lose the link in between. The server stays what it is for all.
#include <array>
#include <limits>
#include <random>

#include "protocol/Codec.h"
#include "protocol/Message.h"
#include "server/FriendInRoom.h"

using golf::req;

namespace {

struct Kind {
    req::type_enum type;
    std::uint32_t content = 0;  // number of the field that tells more
};
constexpr Kind Kinds[] = {
    {req::enter_game_queue_request, 4},
    {req::leave_game_queue},
    {req::field_ready},
    {req::ping, 8},
    {req::quit_game},
    {req::user_info_request, 11},
    {req::get_friend_request},
    {req::chat_message, 19},
    {req::collect_free_bonus_request, 110},
    {req::new_achievements, 25},
    {req::purchase_product_request, 26},
    {req::upgrade_guest_request, 28},
    {req::minigame_request},
    {req::gift_action_request, 44},
    {req::minimize_game, 49},
    {req::tutorial_shown, 50},
    {req::get_leaderboard_request, 11},
    {req::update_settings, 60},
    {req::achievement_reward_request, 25},
    {req::stop_moving, 72},
    {req::hole_completed, 73},
    {req::shot_taken, 75},
    {req::update_equipped_items, 80},
    {req::change_ownership, 111},
    {req::bag_request, 82},
    {req::open_timed_bag_for_product_request, 84},
    {req::start_timed_bag_for_slot_request, 86},
    {req::open_timed_bag_for_slot_request, 88},
    {req::consume_perk_request, 90},
    {req::upgrade_product, 92},
    {req::room_create, 94},
    {req::room_invite_request, 95},
    {req::room_invite_response, 96},
    {req::room_leave, 97},
    {req::room_start_match_request, 99},
    {req::room_start_match_response, 100},
    {req::room_status_changed, 101},
    {req::room_chat_message, 103},
    {req::video_ads_reset_progressive_request, 107},
    {req::lucky_shot_update_request},
    {req::minigame_result, 113},
    {req::bundles_status, 116},
    {req::pom_prize_request, 118},
    {req::video_ads_token_request, 119},
    {req::video_ads_end_request, 121},
    {req::get_season_pass_request},
    {req::claim_season_pass_prize_request, 130},
    {req::season_skip_rank},
    {req::shootout_taken, 138},
    {req::shootout_end, 139},
    {req::get_missions_request},
    {req::score_mission_request, 143},
    {req::replace_mission_request, 145},
    {req::claim_mission_request, 147},
    {req::get_piggy_status},
    {req::claim_piggy},
    {req::get_collections_request},
    {req::claim_collections_request, 156},
};

/// Requests whose fields hold anything, often something that means something elsewhere.
class OddRequests {
public:
    explicit OddRequests(unsigned seed) : random(seed) {}

    int Any(int count) { return std::uniform_int_distribution(0, count - 1)(random); }
    template <typename T, size_t N>
    const T& OneOf(const std::array<T, N>& choices) {
        return choices[static_cast<size_t>(Any(N))];
    }

    req Next() {
        const Kind& kind = Kinds[Any(std::size(Kinds))];
        for (int tries = 0; kind.content && tries < 100; tries++) {
            std::string bytes;
            Number(bytes, 1 << 3);
            Number(bytes, static_cast<std::uint64_t>(kind.type));
            AddField(bytes, kind.content, 0);
            if (std::optional<req> request = golf::Decode<req>(bytes)) return *request;
        }
        return PlayedMatch::Message(kind.type);
    }

    std::vector<std::string> texts = {
        "",        "slot_1", "big_chest",      "deal_common", "daily_deal", "deal_ball",     "bag_common", "coins_1",
        "gems_1",  "gems_5", "piggy_bank_1",   "p3",          "p10",        "p99999999",     "1",          "7",
        "nan_1_0", "1_2_3",  "1.0_2.0_-3.0_4", "camp_",       "\xff\xfe",   "daily_miss_new"};

private:
    static void Number(std::string& bytes, std::uint64_t value) {
        for (; value >= 0x80; value >>= 7) bytes += static_cast<char>(value | 0x80);
        bytes += static_cast<char>(value);
    }
    /// In each of the forms that the field may have: the reader keeps the one that fits.
    void AddField(std::string& bytes, std::uint32_t tag, int depth) {
        constexpr std::array<std::int64_t, 18> numbers = {-1,    500,  501,  3000,   3100,   8000,   8001, 9001,      99990,
                                                          60000, 1001, 5001, 100025, 100026, 100027, 60,   INT32_MAX, INT32_MIN};
        constexpr std::array fractions = {0.0, 1.0, -1.0, 1e300, std::numeric_limits<double>::quiet_NaN()};
        Number(bytes, tag << 3);
        Number(bytes, static_cast<std::uint64_t>(Any(3) ? Any(5) : OneOf(numbers)));
        Number(bytes, tag << 3 | 1);
        const double fraction = OneOf(fractions);
        bytes.append(reinterpret_cast<const char*>(&fraction), sizeof fraction);
        std::string inner = texts[static_cast<size_t>(Any(static_cast<int>(texts.size())))];
        if (depth < 3 && Any(2)) {
            inner.clear();
            for (std::uint32_t next = 1; next <= 10; next++)
                if (Any(4)) AddField(inner, next, depth + 1);
        }
        Number(bytes, tag << 3 | 2);
        Number(bytes, inner.size());
        bytes += inner;
    }

    std::mt19937 random;
};

class OddRequestsTest : public testing::TestWithParam<unsigned> {};

}  // namespace

TEST_P(OddRequestsTest, LeaveEverythingSound) {
    ServerTable table(GetParam());
    OddRequests odd(GetParam());
    FriendInRoom anna{table.server, "17", "Anna Berg"}, ben{table.server, "18", "Ben Lake"};
    PlayedMatch guest{table.server};
    const std::array<PlayedMatch*, 3> players = {&anna, &ben, &guest};
    for (PlayedMatch* one : players) {
        odd.texts.push_back(one->Stored().Id());
        table.server.Run([&] {
            ::Player& player = table.server.Find(one->Stored().Id())->player;
            player.state.user_level = 8;
            player.Give(Player::Coins, 5000);
            player.Give(Player::Cash, 500);
        });
    }
    for (int step = 0; step < 600; step++) {
        PlayedMatch& player = *odd.OneOf(players);
        const int what = odd.Any(100);
        if (player.IsCut())
            what < 50 ? player.Reconnect() : player.StartAnew();
        else if (what < 2)
            player.Cut();
        else if (what < 4)
            player.Queue(1 + odd.Any(5), odd.Any(2));
        else
            player.Send(odd.Next());
        if (const req* room = player.Last(req::room_response); room && odd.Any(20) == 0)
            odd.texts.push_back(room->room_response_data->room_pid);
        table.server.Advance(odd.Any(50) ? odd.Any(20) * 0.1 : odd.Any(10'000));
        for (PlayedMatch* one : players) one->Tick(table.server.Now());
    }
    for (PlayedMatch* one : players) {
        one->StartAnew();
        const std::optional<Player> kept = table.server.players.FindById(one->state.user_id);
        ASSERT_TRUE(kept);
        EXPECT_EQ(kept->state.user_coins, one->state.user_coins);
        EXPECT_LT(kept->state.user_coins, 1'000'000u);
        EXPECT_LT(kept->state.user_bucks, 10'000u);
        one->heard.clear();
        one->Queue(1);
        EXPECT_TRUE(PlayUntil(
            table, {one}, [&] { return one->Count(req::game_started) == 1; }, 60))
            << "there is a match for everybody";
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, OddRequestsTest, testing::Range(1u, 4u));
