#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "core/gameevents/AchievementEvent.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/match/Match.h"
#include "net/GameStatus.h"
#include "net/link/BaseCallbackHandler.h"
#include "protocol/Match.h"
#include "protocol/Message.h"

// Holes that somebody has finished, and the next ones.
//
// In a classic match all move on together, when the server says so about the local player. In a rush everybody does at once, on the answer
// to the finished hole.

namespace {

bool IsRush() {
    return GameStatus::Instance()->SelectedGameplayType == GameplayTypes::rush;
}
bool IsStandard() {
    return GameStatus::Instance()->SelectedGameplayType == GameplayTypes::standard;
}
bool IsPlayingStandard() {
    return GameStatus::Is(GameStateTypes::PlayingStandard);
}

void StartSuddenDeath(Match& match) {
    if (!IsRush()) match.SuddenDeath.Start();
}

class OnHoleCompleted final : public BaseCallbackHandler {
public:
    OnHoleCompleted() { RegisterEvent<golf::req::hole_completed>(&OnHoleCompleted::Receive); }

private:
    void Receive(const golf::hole_completed& hole) {
        Match* match = Match::Instance();
        if (!match) return;
        GolfPlayer* player = match->GetPlayerById(hole.match_id);
        const bool isLocal = player && player == match->ThePlayer.Get();
        if (hole.start_sudden_death)
            StartSuddenDeath(*match);
        else if (isLocal && IsStandard())
            match->SuddenDeath.ShowWaitingOpponents();
        if (!player) return;

        TakeTime(*match, *player);
        if (isLocal) AchievementEvent.Raise("hole_complete", {{"shotsCount", player->ShotsCount()}});
        if (IsRush()) player->UpdateHoleCounter();
        if (player->IsOpponent() && !player->IsBot()) FinishReplayedHole(*match, *player);

        const auto row = std::ranges::find(hole.rank, hole.match_id, &golf::rank_data::match_id);
        player->SetTotalScore(row == hole.rank.end() ? 0 : row->points);
        if (!IsStandard()) return;
        player->SetRank(row == hole.rank.end() ? 0 : row->position);
        if (IsPlayingStandard()) match->RankManager.UpdateUsersRank();
        match->PlayerScored.Raise();
    }

    static void TakeTime(const Match& match, GolfPlayer& player) {
        const float now = match.Clock.MatchTimeMS();
        if (GameStatus::Is(GameStateTypes::PlayingRush))
            player.HoleInTime = now * 0.001f;
        else if (IsPlayingStandard())
            player.HoleInTime += (now - player.GetMatchTimeFromStartHole()) * 0.001f;
    }

    /// The message and the replayed ball come to the cup in either order; in a rush the later one sends the ball on.
    static void FinishReplayedHole(const Match& match, GolfPlayer& player) {
        if (IsStandard()) player.OnReachHole();
        if (!player.hasReachHoleDelayed && player.HoleCounter == match.ThePlayer->HoleCounter) {
            player.hasReachHoleDelayed = true;
        } else if (IsRush()) {
            player.OnReachHole();
            player.MoveToSpawnPoint();
        }
    }
};
CALLBACK_HANDLER(OnHoleCompleted)

class OnNextHole final : public BaseCallbackHandler {
public:
    OnNextHole() { RegisterEvent<golf::req::next_hole>(&OnNextHole::Receive); }

private:
    void Receive(const golf::next_hole& next) {
        Match* match = Match::Instance();
        GolfPlayer* player = match ? match->GetPlayerById(next.match_id) : nullptr;
        if (!player || IsRepeated(*player, next.hole_id)) return;
        const bool isLocal = player == match->ThePlayer.Get();
        if (isLocal && !GameStatus::Instance()->IsPlaying()) return;
        if (IsStandard()) TakeRanks(*match, next);
        if (IsPlayingStandard() && StageManager::Instance()->IsInLastHoleBeforeShootout(player->HoleCounter)) return;

        if (isLocal)
            MoveOn(*match);
        else if (player->IsBot())
            MoveBotOn(*player);
    }

    /// A hole that the participant has reached already: the server may repeat itself after a broken link.
    static bool IsRepeated(const GolfPlayer& player, int holeId) {
        if (!IsPlayingStandard()) return false;
        if (!ConfigurationHandlers::Current().GeneralConfigs->GetBoolValue("OnNextHoleTwicePatchEnabled", true)) return false;
        for (int place = 0; place <= player.HoleCounter; place++)
            if (const Hole* hole = StageManager::Instance()->CurrentHoleById(place); hole && hole->Id() == holeId) return true;
        return false;
    }

    static void TakeRanks(Match& match, const golf::next_hole& next) {
        for (const golf::rank_data& row : next.rank) {
            GolfPlayer* ranked = match.GetPlayerById(row.match_id);
            if (!ranked) continue;
            ranked->SetTotalScore(row.points);
            ranked->SetRank(row.position);
        }
        match.RankManager.UpdateUsersRank();
        match.PlayerScored.Raise();
    }

    static void MoveOn(Match& match) {
        match.SuddenDeath.Reset();
        if (IsPlayingStandard()) {
            match.ThePlayer->UpdateHoleCounter();
            for (const Ref<GolfPlayer>& other : std::vector(match.GetPlayers()))
                if (other) other->UpdateHoleCounter();
        }
        match.GoToNextHole();
    }

    static void MoveBotOn(GolfPlayer& bot) {
        if (IsPlayingStandard()) return bot.UpdateHoleCounter();
        if (!IsRush()) return;
        bot.Object().SetActive(true);
        bot.MoveToSpawnPoint();
    }
};
CALLBACK_HANDLER(OnNextHole)

class OnStartSuddenDeath final : public BaseCallbackHandler {
public:
    OnStartSuddenDeath() { RegisterEvent<golf::req::start_sudden_death>(&OnStartSuddenDeath::Receive); }

private:
    void Receive(const golf::req&) {
        if (Match* match = Match::Instance(); match && IsPlayingStandard()) StartSuddenDeath(*match);
    }
};
CALLBACK_HANDLER(OnStartSuddenDeath)

}  // namespace
