/*
 * Opens the leaderboard page on a given tab, and the popups about rules, prizes and last week's
 * results. The two result popups need data first, so their entries pass the state built by
 * AfterTheWeek to LeaderboardsManager before opening. That manager is shared, which is why both
 * entries also reset its award flag.
 */
#include "config/player/PlayerData.h"
#include "journeys/screens/MenuScreens.h"
#include "protocol/Request.h"
#include "seasons/leaderboards/UILeaderboardInfoPopup.h"
#include "seasons/leaderboards/UILeaderboardLastWeekResultsPopup.h"
#include "seasons/leaderboards/UILeaderboardPage.h"
#include "ui/screens/UIManager.h"

namespace {

using golf::leaderboard_award;
using golf::leaderboard_result;

// Returns a function for the table rather than opening anything itself; the tab is captured by
// value because it is used long after this call has ended.
std::function<void()> OpenTab(int tab) {
    return [=] {
        UILeaderboardPage& page = *UIManager::Instance->Show<UILeaderboardPage>();
        // Drops the handler an earlier entry added under the same key. Otherwise opening tab 0 and
        // then tab 2 would run both handlers.
        page.ShowEnd.RemoveAll(&page);
        // The tab is switched once the page has finished showing, by sending the page the signal
        // of a tab release.
        page.ShowEnd.Do(&page, [&page, tab](UIObject*) { page.Signal_OnTabRelease(tab); });
    };
}

/// A week that went well.
golf::session_state AfterTheWeek() {
    golf::session_state state;
    state.competition_id = 12;
    state.seconds_to_competition_end = 100'000;
    state.current_league = 2;
    // A reference into state, so the boards pushed below end up in the returned value.
    auto& boards = state.leaderboard_result_data.Make().leaderboards;
    const std::vector<leaderboard_award> prizes = {{leaderboard_award::cash, 120},
                                                   {leaderboard_award::product, 1, 3001},
                                                   {leaderboard_award::coins, 8000},
                                                   {leaderboard_award::coins, 2000}};
    boards.push_back({.type = leaderboard_result::league_t, .rank = 1, .award = prizes, .league = 1});
    boards.push_back({.type = leaderboard_result::friends_t, .rank = 3, .award = prizes});
    boards.push_back({.type = leaderboard_result::country_t, .rank = 27, .award = prizes, .country = "GB"});
    // Here back() is the country board, pushed last, so it alone gets players. Rank 27 carries the
    // player's own id, matching that board's rank of 27. Winnings use whole division and fall with
    // rank: 1,234,567 for the first, 617,283 for the second, 45,724 for the player.
    for (unsigned rank = 1; rank <= 30; rank++)
        boards.back().top_players.push_back({.user_id = rank == 27 ? PlayerData::Instance()->Id() : "Guest_p" + std::to_string(rank),
                                             .display_name = "Somebody " + std::to_string(rank),
                                             .level = 12,
                                             .rank = rank,
                                             .winnings = 1'234'567 / rank,
                                             .country_code = "GB"});
    return state;
}

}  // namespace

static const MenuScreens leaderboards = {
    {"UILeaderboardPage_league", OpenTab(0)},
    {"UILeaderboardPage_country", OpenTab(2)},
    {"UILeaderboardPage_world", OpenTab(3)},
    {"UILeaderboardInfoLeaguePopup", [] { UIManager::Instance->Show<UILeaderboardInfoLeaguePopup>(); }},
    {"UILeaderboardInfoPopup", [] { UIManager::Instance->Show<UILeaderboardInfoPopup>()->Setup(LeaderboardCategories::Friends); }},
    {"UILeaderboardPrizePopup",
     [] {
         LeaderboardsManager::Instance()->SessionStateReceived(AfterTheWeek());
         UIManager::Instance->Show("UILeaderboardPrizePopup");
         // Reset after the popup is shown, so the flag does not stay set for later entries.
         LeaderboardsManager::Instance()->SomeAwardForMe = false;
     }},
    {"UILeaderboardLastWeekResultsPopup",
     [] {
         LeaderboardsManager::Instance()->SessionStateReceived(AfterTheWeek());
         // Reset before opening here, since this entry shows the results and not the prize.
         LeaderboardsManager::Instance()->SomeAwardForMe = false;
         UILeaderboardLastWeekResultsPopup::Open(LeaderboardCategories::Country);
     }},
};
