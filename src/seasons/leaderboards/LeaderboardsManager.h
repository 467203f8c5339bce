#pragma once

#include <optional>
#include <string>
#include <vector>

#include "config/player/Earning.h"
#include "core/scene/Manager.h"
#include "net/Question.h"
#include "seasons/leaderboards/Boards.h"

namespace golf {
struct leaderboard;
struct leaderboard_award;
struct leaderboard_result;
struct leaderboard_result_info_list;
struct leaderboard_score_configuration;
struct session_state;
}  // namespace golf

/// The weekly competition: how long it runs, who leads, and what the last one brought. The player has his prizes already, but the sums are
/// held back until he collects them.
class LeaderboardsManager final : public Manager<LeaderboardsManager> {
public:
    /// A place of last week that won something.
    struct Award {
        golf::leaderboard_result result;
        golf::leaderboard_award prize;
    };
    struct LastWeek {
        Board::Entries topPlayers;
        std::string place;  // the league's number, or the country's code
    };

    std::uint32_t competitionId = 0;
    bool SomeAwardForMe = false;  // still to be shown
    std::vector<Award> CompetitionAwardResultList;
    NotCloned<Earning> awardedCoins, awardedGems;
    int LeaguePromoIdx = -1;  // the league that the player has risen to; -1 once he has seen it

    void SessionStateReceived(const golf::session_state& state);
    /// Seconds; -1 when it is over.
    float TimeToNextCompetition() const;
    /// It ended during this session. Only the next one brings the results.
    bool HasEndedMeanwhile() const { return secondsAtStart > 0 && TimeToNextCompetition() < 0; }

    /// Whoever wants the present standings listens, and asks. Null while none of this week are known.
    Event<const golf::leaderboard&> OnLeaderboardDataReceived;
    Question RequestStandings();
    const golf::leaderboard* GetSavedLeaderboardData() const;

    /// What is counted there: coins, or trophies.
    golf::leaderboard_score_configuration::score_type GetScoreTypeByLeaderboardCategory(LeaderboardCategories category) const;

    /// Nothing for a board that this player had no results on.
    std::optional<LastWeek> GetCompetitionResult(const Board& board) const;

    void OnWake() override;

private:
    void TakeAwards(const golf::leaderboard_result_info_list& results);
    void SaveCompetitionResult(const golf::leaderboard_result_info_list& results) const;
    void NoticeLeague(int league);
    void ShowPrizes();

    golf::Optional<golf::leaderboard_score_configuration> scores;
    double secondsAtStart = -1, startedAt = 0;  // of the competition, when the session began
    struct Saved {
        std::string userId;
        std::uint32_t competitionId = 0;
        golf::leaderboard standings;
    };
    std::optional<Saved> saved;
};
