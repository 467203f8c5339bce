#include "engine/data/Log.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "net/GolfNetworkManager.h"
#include "net/link/BaseCallbackHandler.h"
#include "protocol/MatchValues.h"
#include "protocol/Message.h"

// The others' balls: shots are replayed from where they were taken, and a ball that came to rest is put where its player saw it.

namespace {

/// Null for the local player, whose own messages come back, and for an id that nobody has.
GolfPlayer* FindOther(std::uint32_t id) {
    const Match* match = Match::Instance();
    return match && id != GolfNetworkManager::Instance()->ClientID ? match->GetPlayerById(id) : nullptr;
}

template <typename T>
void ReplayShot(GolfPlayer& player, const T& shot) {
    const std::optional<Vector3> velocity = golf::FromWire(shot.velocity.OrDefault()), position = golf::FromWire(shot.position.OrDefault());
    if (!velocity || !position) return Log::Warning("A shot of participant {} has no finite numbers", player.ID());
    if (player.IsBot()) player.OnShootFromNetworkForBot();
    player.OnShootFromNetwork(*velocity, *position);
}

class OnShotTaken final : public BaseCallbackHandler {
public:
    OnShotTaken() { RegisterEvent<golf::req::shot_taken>(&OnShotTaken::Receive); }

private:
    void Receive(const golf::shot_taken& shot) {
        if (GolfPlayer* player = FindOther(shot.match_id)) ReplayShot(*player, shot);
    }
};
CALLBACK_HANDLER(OnShotTaken)

class OnShootoutTaken final : public BaseCallbackHandler {
public:
    OnShootoutTaken() { RegisterEvent<golf::req::shootout_taken>(&OnShootoutTaken::Receive); }

private:
    void Receive(const golf::shootout_taken& shot) {
        if (GolfPlayer* player = FindOther(shot.match_id); player && !player->IsBot()) ReplayShot(*player, shot);
    }
};
CALLBACK_HANDLER(OnShootoutTaken)

class OnStopMoving final : public BaseCallbackHandler {
public:
    OnStopMoving() { RegisterEvent<golf::req::stop_moving>(&OnStopMoving::Receive); }

private:
    void Receive(const golf::stop_moving& rest) {
        GolfPlayer* player = FindOther(rest.match_id);
        if (!player || player->IsBot()) return;
        if (const std::optional<Vector3> position = golf::ParsePositionText(rest.position))
            player->MoveInstantly(*position, false, true);
        else
            Log::Warning("Participant {} rests at \"{}\"", player->ID(), rest.position);
    }
};
CALLBACK_HANDLER(OnStopMoving)

}  // namespace
