#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "gameplay/match/IngameRankManager.h"
#include "gameplay/match/MatchResults.h"
#include "gameplay/state/MatchState.h"

namespace golf {
struct golf_player;
struct ownership_info;
}  // namespace golf

/// The match that is played, or was played last: who takes part, how far everybody is, what came out. Takes in what the server tells
/// of it. Everybody above may read it and listen to it; GameManager begins matches and ends them.
class Match final : public MatchState {
public:
    static Match* Instance() { return static_cast<Match*>(MatchState::Instance()); }

    // Set by the scene
    Ref<GolfPlayer> ThePlayer;       // the local one; there from the start
    std::string GolfPlayerTemplate;  // a layout

    bool IsEligibleForLeaderboardWinnings = false;
    std::string LastMatchRoomId;  // the room of friends that began it
    float COUNTDOWN_DURATION_MS = 0, COUNTDOWN_SHOOTOUT_DURATION_MS = 0;
    bool CAMERA_INTRO_MORE_DISTANT = false;

    // Participants
    /// All but the local player.
    const std::vector<Ref<GolfPlayer>>& GetPlayers() const { return otherPlayers; }
    /// Null for an id that nobody has.
    GolfPlayer* GetPlayerById(std::uint32_t id) const;
    GolfPlayer& AddPlayer(const golf::golf_player& player);
    void ClearPlayers();
    void ClearPlayersAndEffects();
    void DestroyPlayer(std::uint32_t id, bool hasLeft);
    void SetPlayerEnabled(bool enabled);
    bool AreAllBots() const;
    void DisableAllBotAi();

    // Holes
    bool IsInShootoutHole() const;
    void GoToNextHole();
    /// Puts the balls on their spawn points. Camera and match page open the hole when they hear of it.
    void MovePlayersToStartPositionInCurrentHole();
    IngameRankManager RankManager;
    /// A tie before a shootout: the local player stands behind.
    void ReorderRankForShootout(std::vector<Ref<GolfPlayer>>& players) const;
    float LastShotInHoleDist = 0;  // of the local player
    /// A ball of the shootout came to rest, or its time ran out.
    void OnShootoutRankUpdated(std::uint32_t id, double flagDistance);
    void PlayerQuitShootout(std::uint32_t id);

    // What came out
    std::optional<MatchResultsData> LastMatchResults;  // none before the first
    std::vector<PlayerLeftInfo> PlayerThatHaveLeft;
    bool ShootoutIsWithSameResult(const PlayerInRankData& row) const;
    bool IsPlayerInShootoutInProgressState(const GolfPlayer& player) const;

    Event<> HoleOpened;                           // all balls lie on their spawn points
    Event<> PlayerScored;                         // scores or ranks are new
    Event<> ShootoutChanged;                      // a distance, or somebody left
    Event<const PlayerLeftInfo&> PlayerLeft;      // after it was taken out of everything above
    Event<const golf::ownership_info&> BotTaken;  // this client plays for that participant now
    Event<> ResultsChanged;                       // of the last match

    void OnStart() override;
    void OnFrame() override;

private:
    void OnPlayerHoled();
    void OnHoleLeft();
    void OnShootoutCompleted(std::uint32_t id);

    std::vector<Ref<GolfPlayer>> otherPlayers;
    double nextRushRanking = 0;
};
