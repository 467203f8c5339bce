#include <cmath>

#include "engine/data/Log.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "net/GameStatus.h"
#include "net/link/BaseCallbackHandler.h"
#include "protocol/MatchValues.h"
#include "protocol/Message.h"
#include "ui/states/AppStateManager.h"

// The tie-break of a classic match: one shot each on a hole of its own, and the nearest ball wins.

namespace {

class OnShootoutStarting final : public BaseCallbackHandler {
public:
    OnShootoutStarting() { RegisterEvent<golf::req::shootout_starting>(&OnShootoutStarting::Receive); }

private:
    void Receive(const golf::shootout_starting& start) {
        Match* match = Match::Instance();
        if (!match || !GameStatus::Is(GameStateTypes::PlayingStandard)) return;
        match->COUNTDOWN_SHOOTOUT_DURATION_MS = static_cast<float>(start.countdown);
        GolfPlayer* player = match->GetPlayerById(start.player.OrDefault().id);
        if (!player) return;

        const bool isLocal = player == match->ThePlayer.Get();
        match->ShootoutData = RecordOf(*match, start, isLocal);
        if (isLocal)
            MoveToShootout(*match, start);
        else if (player->IsBot())
            player->UpdateHoleCounter();
    }

    static ShootoutInfo RecordOf(const Match& match, const golf::shootout_starting& start, bool isLocal) {
        ShootoutInfo record;
        record.stakes = start.stakes;
        for (const golf::golf_player& other : start.other_players)
            if (match.GetPlayerById(other.id)) record.rankInfo.push_back({.PlayerId = other.id});
        // Whoever this client plays must be in it, or its result would never be told.
        if (isLocal || match.GetPlayerById(start.player.OrDefault().id)->IsBot())
            record.rankInfo.push_back({.PlayerId = start.player.OrDefault().id});
        return record;
    }

    static void MoveToShootout(Match& match, const golf::shootout_starting& start) {
        match.SuddenDeath.Reset();
        match.ThePlayer->StartPositionID = start.spawn_point_id - 1;
        match.ThePlayer->UpdateHoleCounter();
        for (const golf::golf_player& other : start.other_players) {
            GolfPlayer* player = match.GetPlayerById(other.id);
            if (!player) {
                Log::Error("Nobody in the match has the id {} of the shootout", other.id);
                continue;
            }
            player->StartPositionID = other.start_position - 1;
            player->UpdateHoleCounter();
        }
        match.GoToNextHole();
        AppStateManager::Change(StateManager::State::In_Game_Shootout, "waitingCountdown");
    }
};
CALLBACK_HANDLER(OnShootoutStarting)

class OnShootoutEnd final : public BaseCallbackHandler {
public:
    OnShootoutEnd() { RegisterEvent<golf::req::shootout_end>(&OnShootoutEnd::Receive); }

private:
    void Receive(const golf::shootout_end& end) {
        Match* match = Match::Instance();
        GolfPlayer* player = match ? match->GetPlayerById(end.match_id) : nullptr;
        if (!player) return;
        const std::optional<Vector3> position = golf::ParsePositionText(end.position);
        if (!position || !std::isfinite(end.distance) || end.distance < 0)
            return Log::Warning("Participant {} ended its shootout at \"{}\", {} from the flag", end.match_id, end.position, end.distance);
        match->OnShootoutRankUpdated(end.match_id, end.distance);
        player->SyncPlayerShootoutEnd(*position, end.distance);
    }
};
CALLBACK_HANDLER(OnShootoutEnd)

}  // namespace
