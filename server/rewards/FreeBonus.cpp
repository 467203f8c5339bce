#include "server/rewards/FreeBonus.h"

#include <algorithm>
#include <limits>

#include "server/SessionPart.h"
#include "server/rewards/Drops.h"
#include "server/rewards/Moments.h"

namespace {
constexpr int Interval = 4 * 60 * 60;
constexpr int FreeBox = 3004;

std::string RecordOf(FreeBonus::Type type) {
    return type == golf::free_bonus::chest ? "free_chest" : "free_coins";
}
}  // namespace

golf::free_bonus FreeBonus::State(Type type) const {
    const std::int64_t passed = server.WallClock() - Moments::Of(player, RecordOf(type));
    golf::free_bonus state{.type = type};
    state.secs_since_last = static_cast<std::int32_t>(std::clamp<std::int64_t>(passed, 0, std::numeric_limits<std::int32_t>::max()));
    state.interval_in_secs = Interval;
    if (type == golf::free_bonus::coins) state.delta_amount = server.sheets.First("generalList").Number("freeCoinsBonus", 500);
    return state;
}

golf::collect_free_bonus_result FreeBonus::Collect(Type type) {
    golf::collect_free_bonus_result answer;
    golf::free_bonus state = State(type);
    if (state.secs_since_last < Interval) {
        answer.next_bonus = state;
        return answer;
    }
    Moments::Set(player, RecordOf(type), server.WallClock());
    state.secs_since_last = 0;
    if (type == golf::free_bonus::chest) {
        state.items_won = Drops::OfBox(server.sheets, FreeBox, player, server.random);
        Drops::Give(player, state.items_won, server.sheets);
    } else {
        player.Give(Player::Coins, state.delta_amount);
        answer.result = player.News(Player::Coins, state.delta_amount);
    }
    answer.next_bonus = state;
    return answer;
}

bool FreeBonus::GiveOfDay() {
    constexpr std::int64_t day = 24 * 60 * 60;
    constexpr const char* record = "daily bonus day";
    const std::int64_t today = server.WallClock() / day;
    const golf::session_state& state = player.state;
    // Who is still shown how boxes open isn't disturbed.
    const bool isNew = (state.user_level < 2 && state.user_xp < 1) || std::ranges::any_of(state.user_timed_bags, [](const auto& box) {
                           return box.status != golf::user_timed_bag::empty && box.category == "tutorial";
                       });
    if (!server.givesDailyBonus || isNew || Moments::Of(player, record) == today) return false;
    Moments::Set(player, record, today);
    player.Give(state.daily_bonus_type == golf::session_state::cash ? Player::Cash : Player::Coins, state.daily_bonus_quantity);
    return true;
}

IN_SESSION_STATE(free_bonus) {
    const FreeBonus bonus(server, player);
    state.free_bonus_status = {bonus.State(golf::free_bonus::coins), bonus.State(golf::free_bonus::chest)};
}
