#include "bots/StateActionLearning.h"

#include <algorithm>
#include <cmath>

#include "bots/ShotText.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/state/GameConstants.h"

namespace {

constexpr int MostBesidePar = 3;
constexpr float LowestSpeed = 0.05f, LongestRest = 5, FarthestUp = 200;

}  // namespace

StateActionLearning::StateActionLearning(MonkeyAgent* owner) : FSMState(owner), clumsiness(Random::Shared().Fraction()) {}

// --- Where to ---

StateActionLearning::Way StateActionLearning::FindWay() const {
    const Vector3 ball = Ball();
    const Vector3 toCup = owner->GetPlanarDistanceFromHoleVector();
    const Hole& hole = *owner->CurrentHole();
    const POI* from = hole.graph && hole.graph->IsInitialized() ? hole.graph->StartOf(ball) : nullptr;
    const AIGraph::Way way = from ? hole.graph->Dijkstra(*from, *hole.graph->Goal()) : AIGraph::Way();
    if (way.empty()) return {toCup, toCup.Length()};
    const Vector3 direction = way.size() > 1 ? way[1]->Position - way[0]->Position : way[0]->Position - ball.Flat();
    return {direction, AIGraph::DistanceAlong(way, ball)};
}

bool StateActionLearning::CanSeeHole() const {
    const Vector3 way = owner->GetPlanarDistanceFromHoleVector();
    const float distance = way.Length(), reach = owner->Brain->RaycastMaxDistance;
    if (distance >= reach) return false;
    const RayHit hit = Physics::Raycast({Ball(), way.Normalized()}, reach, CourseLayers::Ground(), Triggers::Ignore);
    return !hit || hit.distance > distance;
}

std::vector<Vector3> StateActionLearning::ComputeRays(const Vector3& forward) const {
    const MonkeyBrain& brain = *owner->Brain;
    std::vector<Vector3> rays;
    for (int i = 0; i < brain.RaysCount; i++) {
        const float step = brain.RaysCount > 1 ? 2 * brain.RaycastMaxHalfAngle / static_cast<float>(brain.RaysCount - 1) : 0;
        rays.push_back(Quaternion::AngleAxis(step * static_cast<float>(i) - brain.RaycastMaxHalfAngle, Vector3::up) * forward);
    }
    if (brain.AddForwardRay) rays.push_back(forward);
    return rays;
}

// --- A shot ---

void StateActionLearning::OnStateUpdate() {
    GolfPlayer& player = owner->GetGolfPlayer();
    if (isDiscarded || owner->IsInCup() || !player.BotCanShoot()) return;
    if (untilShot-- > 0) return;
    Aim();
    // Tried just as it will be written down, and from where a bot will be put.
    const MovingElementTriggerData obstacles = shot.MovingElementTriggerData;
    shot = ShotText::Rounded(shot);
    shot.MovingElementTriggerData = obstacles;
    shotsLeft--;
    owner->Wait();
    player.MoveInstantly(shot.Position, false, false);
    player.OnShoot(shot.Force, shot.Direction);
}

void StateActionLearning::Aim() {
    GolfPlayer& player = owner->GetGolfPlayer();
    if (!wasProductive) player.MoveInstantly(shot.Position, false, false);
    shot = {.Position = Ball()};
    wasOnSand = player.Ground().Kind().IsDeep();
    if (owner->CurrentHole()->IsShootout())
        AimInShootout();
    else if (CanSeeHole() && !wasOnSand)
        AimAtCup();
    else
        AimAlongWay();
    nearest = std::min(nearest, FindWay().left);
}

/// As people do: nobody taps the ball while the cup is far, and who plays well keeps closer to the way.
void StateActionLearning::AimAlongWay() {
    constexpr float softest = 0.35f, hardest = 1.3f;  // of what would reach the cup
    constexpr float surestAim = 0.3f, spread = 6;
    const MonkeyBrain& brain = *owner->Brain;
    const Way way = FindWay();
    const Vector3 forward = way.direction.Normalized();
    RememberObstacles(forward);
    const float enough = GameConstants::OfMonkeys().EvaluatePowerByDistance(brain.ClubPower - 1, way.left);
    shot.Force = std::clamp(enough * Random::Shared().Fraction(softest, hardest), brain.MinForce, brain.MaxForce);
    const std::vector<Vector3> rays = ComputeRays(forward);
    const Vector3 ray = rays[static_cast<size_t>(Random::Shared().Whole(0, static_cast<int>(rays.size())))];
    const Vector3 aimed = Vector3::Lerp(forward, ray, Scalar::Lerp(surestAim, 1, clumsiness)).Normalized();
    shot.Direction = FocusBeyondObstacle().value_or(aimed);
    shot.Direction = Quaternion::AngleAxis(Random::Shared().Fraction(-spread, spread), Vector3::up) * shot.Direction;
}

void StateActionLearning::AimAtCup() {
    const Vector3 way = owner->GetPlanarDistanceFromHoleVector();
    constexpr float widest = 12, weakest = 0.75f, strongest = 1.3f;
    const float error = clumsiness * clumsiness;
    const float aside = Random::Shared().Fraction(-widest, widest) * error;
    shot.Direction = Quaternion::AngleAxis(aside, Vector3::up) * way.Normalized();
    const float usual = GameConstants::OfMonkeys().EvaluatePowerByDistance(owner->Brain->ClubPower - 1, way.Length());
    shot.Force = Scalar::Clamp01(usual * Scalar::Lerp(1, Random::Shared().Fraction(weakest, strongest), error));
}

/// Near misses, and those that go wide: a shootout needs all of them.
void StateActionLearning::AimInShootout() {
    const Vector3 way = owner->GetPlanarDistanceFromHoleVector();
    constexpr float widest = 14, weakest = 0.6f, strongest = 1.35f;
    const float error = Random::Shared().Fraction();  // small ones more often
    shot.Direction = Quaternion::AngleAxis(Random::Shared().Fraction(-widest, widest) * error, Vector3::up) * way.Normalized();
    const float usual = GameConstants::OfMonkeys().EvaluatePowerByDistance(owner->RecordShootout.statsPower, way.Length());
    shot.Force = Scalar::Clamp01(usual * Random::Shared().Fraction(weakest, strongest));
}

/// An obstacle may name places that lie well behind it.
std::optional<Vector3> StateActionLearning::FocusBeyondObstacle() const {
    for (const Ref<MovingElementTrigger>& trigger : owner->movingElementTriggers) {
        if (trigger->Id != shot.MovingElementTriggerData.TriggerId || trigger->focusWayPoints.empty()) continue;
        const auto chosen = static_cast<size_t>(Random::Shared().Whole(0, static_cast<int>(trigger->focusWayPoints.size())));
        return (trigger->focusWayPoints[chosen]->Position() - shot.Position).Flat().Normalized();
    }
    return std::nullopt;
}

void StateActionLearning::RememberObstacles(const Vector3& direction) {
    if (owner->movingElementTriggers.empty()) return;
    // The place that watches the obstacle lies on the way, or the ball lies in it.
    const RayHit ahead = Physics::Raycast({Ball(), direction}, Physics::unlimited, CourseLayers::Ground(), Triggers::Include);
    for (const Ref<MovingElementTrigger>& trigger : owner->movingElementTriggers) {
        const Collider* area = trigger->Get<Collider>();
        const bool isAhead = ahead && ahead.collider->Get<MovingElementTrigger>() == trigger.Get();
        if (!isAhead && !(area && area->WorldBounds().Contains(Ball()))) continue;
        shot.MovingElementTriggerData = {.TriggerId = trigger->Id, .MovingObstacleDataArray = trigger->GetMovingCubeDataArray()};
        return;
    }
}

// --- What came of it ---

void StateActionLearning::OnStopped() {
    if (isDiscarded || owner->IsInCup() || shotsLeft == mostShots) return;
    if (owner->CurrentHole()->IsShootout()) {
        owner->RecordShootout.record.Path.shots = {shot};
        owner->RecordShootout.finalPos = Ball();
        owner->RecordShootout.flagDist = static_cast<float>(owner->GetGolfPlayer().GetFlagDistance());
        isDiscarded = true;
        return owner->ShootoutCompleted.Raise(owner.Get(), owner->RecordShootout);
    }
    const float travelled = Vector3::Distance(Ball(), shot.Position);
    const float enough = wasOnSand ? owner->Brain->shotDistanceThresholdOnSand : owner->Brain->shotDistanceThreshold;
    const bool hasHelped = travelled > enough && FindWay().left < nearest;
    const float keepsWrongOne = owner->Brain->SaveWrongShotRate + clumsiness * 0.5f;
    wasProductive = hasHelped || (travelled > owner->Brain->shotDistanceThresholdOnSand && Random::Shared().Chance(keepsWrongOne));
    if (wasProductive) path.AddShot(shot);
    owner->Act();
}

void StateActionLearning::OnHoledOut() {
    if (isDiscarded) return;
    path.AddShot(shot);
    const int besidePar = path.ShotsCount() - owner->HolePar();
    if (std::abs(besidePar) <= MostBesidePar)
        owner->Database->AddRecord({.HoleSceneName = owner->CurrentHole()->ObjectName(),
                                    .SpawnPointId = owner->GetGolfPlayer().StartPositionID + 1,
                                    .Path = path});
    Discard();
}

void StateActionLearning::CheckProgress() {
    if (isDiscarded) return;
    const RigidBody& ball = owner->GetGolfPlayer().BallRigidbody();
    secondsStuck = ball.Velocity().Length() < LowestSpeed ? secondsStuck + FrameTime::Delta() : 0;
    const float height = std::abs(ball.Position().y - owner->CurrentHole()->GetHolePos().y);
    if (secondsStuck > LongestRest || height > FarthestUp || shotsLeft <= 0 || path.ShotsCount() > owner->HolePar() + MostBesidePar)
        Discard();
}

void StateActionLearning::Discard() {
    isDiscarded = true;
    owner->DiscardedFromLearning.Raise(owner.Get());
}
