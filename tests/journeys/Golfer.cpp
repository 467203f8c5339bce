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

constexpr float leastPower = 0.08f;

/// The farthest point up to which the way runs nearly straight: it leads around ponds and walls.
Vector3 Target(const GolfPlayer& player, const Hole& hole) {
    constexpr float halfWay = 1.2f;  // units beside the line that are still grass
    constexpr float reached = 3;
    const Vector3 ball = player.BallRigidbody().Position();
    const AIGraph* graph = hole.graph.Get();
    if (!graph || !graph->IsInitialized() || !graph->Goal()) return hole.GetHolePos();
    std::vector<Vector3> way;
    for (const POI* corner : graph->Dijkstra(*graph->GetNearestNode(ball), *graph->Goal()))
        way.push_back({corner->Position.x, ball.y, corner->Position.z});
    while (way.size() > 1 &&
           (Vector3::Distance(ball, way[0]) < reached || Vector3::Distance(ball, way[1]) < Vector3::Distance(way[0], way[1])))
        way.erase(way.begin());  // it lies behind, or right here

    const auto isBeside = [&](const Vector3& corner, const Vector3& end) {
        const Vector3 line = (end - ball).Normalized(), aside = corner - ball;
        return (aside - line * Vector3::Dot(aside, line)).Length() > halfWay;
    };
    size_t target = 0;
    for (size_t end = 1; end < way.size(); end++) {
        if (std::any_of(way.begin(), way.begin() + static_cast<long>(end),
                        [&](const Vector3& corner) { return isBeside(corner, way[end]); }))
            break;
        target = end;
    }
    return way.empty() || target + 1 == way.size() ? hole.GetHolePos() : way[target];
}

}  // namespace

/// The ball lies where it lay. Sand and slopes hold soft shots; hard ones have left the course.
static float EffortOf(size_t tries, float wanted) {
    constexpr float hard = 0.45f;
    constexpr float ofSoft[] = {1, 1.5f, 2.25f, 0.6f}, ofHard[] = {1, 0.6f, 1.4f, 0.4f};
    return (wanted > hard ? ofHard : ofSoft)[tries % std::size(ofSoft)];
}

bool Golfer::MayShoot() {
    const Match* match = Match::Instance();
    if (!match || !match->ThePlayer || !match->ThePlayer->Object().IsActive() || !InputsManager::Instance()->IsInputEnable()) return false;
    return match->ThePlayer->CurrentHole() && match->ThePlayer->CanShoot() && !match->ThePlayer->IsMoving() &&
           !match->IsStartCameraAnimationActive;
}

void Golfer::Shoot() {
    const GolfPlayer& player = *Match::Instance()->ThePlayer;
    const Vector3 from = player.BallRigidbody().Position();
    constexpr float stayed = 0.3f;
    tries = Vector3::Distance(from, std::exchange(shotFrom, from)) < stayed ? tries + 1 : 0;
    Vector3 way = (Target(player, *player.CurrentHole()) - from).Flat();
    const float wanted = player.Constants().EvaluatePowerByDistance(player.PlayerClubStatHandler().CurrentClubStatsPower, way.Length());
    const float effort = EffortOf(tries, wanted);
    std::normal_distribution<float> usual;
    const float power = std::clamp(wanted * effort * (1 + mistakes.power * usual(chance)), leastPower, 1.0f);
    way = Quaternion::AngleAxis(mistakes.aside * usual(chance), Vector3::up) * way;

    const Vector2 ball = AimedBall::OnScreen(player);
    const Vector3 behind = AimedBall::Place(player) - way.Normalized();
    const Camera& camera = *CameraManager::Instance()->MainCamera;
    const Vector3 seen = camera.WorldToScreen(behind);
    const Vector2 finger = ball + (Vector2(seen.x, seen.y) - ball).Normalized() *
                                      (std::sqrt(power) * InputsManager::Instance()->InputBall->FullPowerDistance());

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
        if (MayShoot())
            Shoot();
        else
            journey.Play([&] { return condition() || MayShoot(); }, 1);
    }
    return true;
}
