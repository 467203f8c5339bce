#include "server/Profile.h"

#include <algorithm>

#include "engine/data/TextParts.h"
#include "server/Client.h"
#include "server/ServerCore.h"
#include "server/people/Cast.h"
#include "server/rewards/Collections.h"

std::optional<golf::user_data> Profile::Find(const ServerCore& server, const std::string& userId) {
    if (const std::optional<Cast::Person> person = Cast::Find(server.sheets, userId)) return Cast::ProfileOf(server.sheets, *person);
    if (const Client* here = server.Find(userId)) return Of(here->player, server.sheets);
    const std::optional<Player> away = server.players.FindById(userId);
    return away ? std::optional(Of(*away, server.sheets)) : std::nullopt;
}

golf::user_data Profile::Of(const Player& player, const Sheets& sheets) {
    const golf::session_state& state = player.state;
    golf::user_data profile = player.Recall<golf::user_data>(record);
    profile.user_id = state.user_id;
    profile.display_name = state.user_display_name;
    profile.level = state.user_level;
    profile.xp = state.user_xp;
    profile.country_code = state.country_code;
    profile.games_won = state.games_won;
    profile.win_streak = state.win_streak;
    profile.loss_streak = state.loss_streak;
    profile.best_win_streak = state.best_win_streak;
    profile.equipped_items = state.equipped_items;
    profile.league = static_cast<std::uint32_t>(Cast::LeagueOf(sheets, state.user_level));
    profile.badges.clear();
    for (const Sheets::Row& badge : sheets.Rows("badges"))
        if (player.Owned(badge.Number("id")) > 0) profile.badges.push_back(badge.Number("id"));
    if (profile.latest_achievements.empty()) profile.latest_achievements = "none";
    profile.collections_multiplier = Collections::MultiplierOf(player, sheets);
    profile.equipped_items_level.clear();
    for (int club : state.equipped_items.OrDefault().clubs) profile.equipped_items_level.push_back(player.Owned(club));
    return profile;
}

int Profile::MatchesPlayed(const Player& player) {
    return player.Recall<golf::user_data>(record).games_played;
}

void Profile::CountMatch(Player& player, const Outcome& outcome) {
    const bool isWon = outcome.IsWon();
    golf::session_state& state = player.state;
    state.games_won += isWon;
    state.win_streak = isWon ? state.win_streak + 1 : 0;
    state.loss_streak = isWon ? 0 : state.loss_streak + 1;
    state.best_win_streak = std::max(state.best_win_streak, state.win_streak);

    golf::user_data counted = player.Recall<golf::user_data>(record);
    counted.games_played++;
    counted.total_winnings += static_cast<std::uint64_t>(outcome.winnings);
    counted.holes_in_one += outcome.holesInOne;
    player.Remember(record, counted);
}

void Profile::KeepBestRanks(Player& player, std::uint32_t inWorld, std::uint32_t inCountry) {
    const auto keep = [](std::int32_t& best, std::uint32_t rank) {
        if (rank > 0 && (best == 0 || static_cast<std::int32_t>(rank) < best)) best = static_cast<std::int32_t>(rank);
    };
    golf::user_data counted = player.Recall<golf::user_data>(record);
    keep(counted.best_rank_global, inWorld);
    keep(counted.best_rank_country, inCountry);
    player.Remember(record, counted);
}

void Profile::KeepAchievement(Player& player, const std::string& achievement) {
    constexpr size_t mostKept = 4;
    golf::user_data counted = player.Recall<golf::user_data>(record);
    std::vector<std::string_view> latest;
    if (!counted.latest_achievements.empty()) latest = TextParts::All(counted.latest_achievements, ',');
    std::erase(latest, achievement);
    if (latest.size() >= mostKept) latest.erase(latest.begin());
    std::string ids;
    for (std::string_view id : latest) ids.append(id).append(",");
    counted.latest_achievements = ids + achievement;
    player.Remember(record, counted);
}
