#include "server/rewards/Achievements.h"

#include <algorithm>
#include <optional>

#include "server/Profile.h"

using golf::achievement_reward_response;
using golf::new_achievement_response;

namespace {

struct Level {
    const Sheets::Row* achievement = nullptr;
    int currency = 0, amount = 0;  // of its reward
};

/// Nothing for a level that no achievement has.
std::optional<Level> Find(std::int32_t level, const Sheets& sheets) {
    for (const Sheets::Row& row : sheets.Rows("achievementsList")) {
        const std::vector<int> levels = row.Numbers("levelIds"), amounts = row.Numbers("prizes");
        const auto found = std::ranges::find(levels, level);
        if (found == levels.end()) continue;
        const auto index = static_cast<size_t>(found - levels.begin());
        const bool isHard = row.Part("prizeCurrencies", static_cast<int>(index)) == "hard";
        return Level{&row, isHard ? Player::Cash : Player::Coins, index < amounts.size() ? amounts[index] : 0};
    }
    return std::nullopt;
}

}  // namespace

new_achievement_response Achievements::Reach(std::int32_t level) {
    const std::optional<Level> reached = Find(level, sheets);
    if (!reached) return {.id = level, .status = new_achievement_response::invalid_id};
    if (std::ranges::find(player.state.achievements, level) != player.state.achievements.end())
        return {.id = level, .status = new_achievement_response::already_awarded};
    player.state.achievements.push_back(level);
    player.state.achievements_to_collect.push_back(level);
    if (reached->achievement->Number("hidden") == 0) Profile::KeepAchievement(player, reached->achievement->Text("id"));
    return {.id = level, .status = new_achievement_response::success};
}

achievement_reward_response Achievements::Collect(std::int32_t level) {
    const std::optional<Level> reward = Find(level, sheets);
    if (!reward || std::ranges::find(player.state.achievements, level) == player.state.achievements.end())
        return {.id = level, .status = achievement_reward_response::invalid_id};
    if (std::erase(player.state.achievements_to_collect, level) == 0)
        return {.id = level, .status = achievement_reward_response::already_consumed};
    player.Give(reward->currency, reward->amount);
    return {.id = level, .status = achievement_reward_response::success, .reward = player.News(reward->currency, reward->amount)};
}
