#pragma once

#include <vector>

#include "gameplay/match/MatchResults.h"
#include "net/GolfNetworkManager.h"
#include "protocol/MatchResults.h"

namespace golf {
struct item_won;
struct rank_data;
struct timed_bag_info;
struct user_info_update;
}  // namespace golf

/// Turns what the server says of a finished match into its results, and leads to the reward page. On the game manager's object.
class MatchEnd final : public Component {
public:
    void OnGameEnded(const golf::game_ended& ended);
    void OnUpdateUserStats(const golf::update_user_stats& stats);
    /// Others have finished later, or a shootout is decided.
    void UpdateRanks(const std::vector<golf::rank_data>& ranks);

    /// The player leaves: a match that has just ended doesn't open its results any more.
    void Forget();

    void OnStart() override;

private:
    struct Outcome {
        const std::vector<golf::rank_data>& ranks;
        const std::vector<golf::user_info_update>& progression;
        const std::vector<golf::item_won>& unlockPrizes;
        const std::vector<std::uint32_t>& unlockedIds;
        int box;
    };
    void UpdateLastMatchResults(const Outcome& outcome);
    static void TakeRanks(MatchResultsData& results, const std::vector<golf::rank_data>& ranks);
    static void TakeProgression(MatchResultsData& results, const golf::user_info_update& update);
    static int PutBoxIntoSlot(const golf::timed_bag_info& box);

    void EndGame();
    void OnConnectionStateChange(ConnectionEvaluatorState state);
    Routine GameEndDelayed(float seconds);
    Routine PlayJingle(float delay);
    Routine GoToReward(float delay);
    static void TriggerMatchEndEvent(const MatchResultsData& results);

    RoutineHandle ending;
    bool isEndPending = false;  // the link was broken when it ended
};
