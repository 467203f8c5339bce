#include "gameplay/aim/ShotTools.h"

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/objects/SceneObject.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "protocol/Match.h"

REGISTER(CloneSelf) {
    FIELDS(NumberOfClones);
    METHODS(CloneThis);
}
REGISTER(CopyImpulse) {
    FIELDS(MainPlayer);
    METHODS(GoToMainPlayer);
}
REGISTER(DebugMeasureDistanceByShotPower) {}

void CloneSelf::CloneThis() {
    constexpr std::uint32_t firstId = 1000;
    for (int i = 0; i < NumberOfClones; ++i) {
        golf::golf_player copy;
        copy.id = firstId + static_cast<std::uint32_t>(i);
        copy.start_position = 1;
        Match::Instance()->AddPlayer(copy).Object().Add<CopyImpulse>().MainPlayer = Get<GolfPlayer>();
    }
}

void CopyImpulse::OnStart() {
    player = Get<GolfPlayer>();
    MainPlayer->ShotForEditor.Once(this, &CopyImpulse::OnShot);
    GoToMainPlayer();
}

void CopyImpulse::GoToMainPlayer() {
    player->MoveInstantly(MainPlayer->BallRigidbody().Position(), true, true);
}

void CopyImpulse::OnShot(float power, const Vector3& direction) {
    Random& random = Random::Shared();
    ForceUsed = std::min(1.0f, power * random.Fraction(0.85f, 1.15f));
    const float x = random.Fraction(0.65f, 1.35f), z = random.Fraction(0.65f, 1.35f);
    DirectionUsed = Vector3(direction.x * x, 0, direction.z * z).Normalized();
    player->OnShootFromNetwork(player->GetInitialVelocity(ForceUsed, DirectionUsed), MainPlayer->BallRigidbody().Position());
}

/// Nobody else tells such a ball where it rests.
void CopyImpulse::OnFrame() {
    if (!player->BallRigidbody().IsKinematic() && player->Ground().IsOnGround && !player->RecentlyShot() && !player->IsMoving())
        player->StopMoving(false, false, true);
}

void DebugMeasureDistanceByShotPower::OnStart() {
    player = Get<GolfPlayer>();
    player->ShotForEditor.Once(this, &DebugMeasureDistanceByShotPower::OnShot);
    player->Stopped.Once(this, &DebugMeasureDistanceByShotPower::OnStopped);
}

void DebugMeasureDistanceByShotPower::OnShot(float shotPower, const Vector3&) {
    start = player->BallRigidbody().Position();
    power = shotPower;
}

void DebugMeasureDistanceByShotPower::OnStopped() {
    if (const float shot = std::exchange(power, 0.0f); shot > 0)
        Log::Info("A shot with a power of {:.2f} went {:.1f} units", shot, Vector3::Distance(start, player->BallRigidbody().Position()));
}
