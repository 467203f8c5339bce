#include "journeys/Golfer.h"

#include "engine/device/Input.h"
#include "engine/picture/Camera.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/ClubStatHandler.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/AIGraph.h"
#include "gameplay/course/Hole.h"
#include "gameplay/match/Match.h"
#include "gameplay/state/GameConstants.h"
#include "matchview/camera/CameraManager.h"

namespace {

constexpr float nextCorner = 2;    // units: whoever is nearer plays for the one behind it
constexpr float leastPower = 0.12f;

/// Where the ball should go: the next corner of the way, and in the end the cup.
Vector3 Target(const GolfPlayer& player, const Hole& hole) {
    const Vector3 ball = player.BallRigidbody().Position();
    const AIGraph* graph = hole.graph.Get();
    if (graph && graph->IsInitialized() && graph->Goal() && graph->GetNearestNode(ball))
        for (const POI* node : graph->Dijkstra(*graph->GetNearestNode(ball), *graph->Goal()))
            if (node->DistanceFromGoal < graph->GetNearestNode(ball)->DistanceFromGoal && Vector3::Distance(node->Position, ball) > nextCorner)
                return node->Position;
    return hole.GetHolePos();
}

}  // namespace

bool Golfer::MayShoot() {
    const Match* match = Match::Instance();
    if (!match || !match->ThePlayer || !match->ThePlayer->Object().IsActive() || !InputsManager::Instance()->IsInputEnabled()) return false;
    return match->ThePlayer->CurrentHole() && match->ThePlayer->CanShoot() && !match->ThePlayer->IsMoving() && !match->IsStartCameraAnimationActive;
}

void Golfer::Shoot() {
    const GolfPlayer& player = *Match::Instance()->ThePlayer;
    Vector3 way = Target(player, *player.CurrentHole()) - player.BallRigidbody().Position();
    way.y = 0;
    const float wanted = player.Constants().EvaluatePowerByDistance(player.PlayerClubStatHandler().CurrentClubStatsPower, way.Length());
    const float power = std::clamp(wanted, leastPower, 1.0f);

    const Vector2 ball = AimedBall::OnScreen(player);
    const Vector3 behind = AimedBall::Place(player) - way.Normalized();
    const Camera& camera = *CameraManager::Instance()->MainCamera;
    const Vector3 seen = camera.WorldToScreen(behind);
    const Vector2 finger = ball + (Vector2(seen.x, seen.y) - ball).Normalized() * (power * InputsManager::Instance()->InputBall->FullPowerDistance());

    Input::FeedTouch(TouchPhase::Began, ball);
    journey.Pass(0.02);
    for (int step = 1; step <= 6; step++) {
        Input::FeedTouch(TouchPhase::Moved, Vector2::Lerp(ball, finger, static_cast<float>(step) / 6));
        journey.Pass(0.02);
    }
    Input::FeedTouch(TouchPhase::Ended, finger);
    journey.Pass(0.3);
}

bool Golfer::PlayUntil(const std::function<bool()>& condition, double seconds) {
    const double end = FrameTime::Now() + seconds;
    while (!condition()) {
        if (FrameTime::Now() > end) return false;
        if (MayShoot()) Shoot();
        else journey.Play([&] { return condition() || MayShoot(); }, 1);
    }
    return true;
}
