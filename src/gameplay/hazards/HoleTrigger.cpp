#include "gameplay/hazards/HoleTrigger.h"

#include "engine/physics/Collider.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/Hole.h"
#include "net/GameStatus.h"

namespace {

constexpr float downwards = 2;        // keeps the ball on the ground while it is drawn
constexpr float nearestReach = 0.3f;  // nearer than this the pull grows no more: it would make the ball hop

}  // namespace

REGISTER(HoleTrigger) {}

REGISTER(Magnet) {
    FIELDS(MagnetForce, ForcePoint);
}

/// The ball of somebody else is in when the server says so as well: whichever comes second ends its hole.
void HoleTrigger::OnTriggerEnter(Collider& ball) {
    GolfPlayer* player = GolfPlayer::Of(ball);
    Hole* hole = GetInParents<Hole>(true);
    if (!player || !hole) return;
    if (player->IsPlayerOrBot()) {
        if (!player->IsInHole) player->OnReachHole(hole);  // it may bounce in the cup
        return;
    }
    if (!player->hasReachHoleDelayed) {
        player->hasReachHoleDelayed = true;
    } else if (GameStatus* game = GameStatus::Instance(); game && game->SelectedGameplayType == GameplayTypes::rush) {
        player->OnReachHole(hole);
        player->MoveToSpawnPoint();
    }
}

void Magnet::OnTriggerStay(Collider& ball) {
    GolfPlayer* player = GolfPlayer::Of(ball);
    if (!player || !ForcePoint || MagnetForce <= 0) return;
    const Vector3 way = ForcePoint->Position() - player->BallRigidbody().Position();
    const float distance = std::max(way.Length(), nearestReach);
    player->BallRigidbody().AddForce(-Vector3::up * downwards + way * (MagnetForce / distance / distance));
}
