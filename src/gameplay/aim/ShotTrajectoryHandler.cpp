#include "gameplay/aim/ShotTrajectoryHandler.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GameplayFeaturesHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "engine/objects/Layers.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Physics.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/FlatPen.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/ClubStatHandler.h"
#include "gameplay/course/Hole.h"
#include "gameplay/state/GameConstants.h"
#include "gameplay/state/MatchState.h"
#include "net/GameStatus.h"

REGISTER(ShotTrajectoryHandler) {
    FIELDS(line, arc, pole, baseLength, arcPoints, startOffset, rules);
}
REGISTER(GuidelinePole, FlatRenderer) {
    FIELDS(color, poleColorLerpSpeed);
}

void ShotTrajectoryHandler::OnStart() {
    rules.layers = Layers::Mask("Ground", "Default");  // obstacles that move stand on the latter
    if (GolfPlayer* player = AimedBall::Player()) player->TrajectoryChanged.Once(this, &ShotTrajectoryHandler::OnTrajectoryChanged);
    if (pole) pole->SetEnabled(ConfigurationHandlers::Current().GeneralConfigs->GetBoolValue("useGuidelinePole", false));
}

void ShotTrajectoryHandler::OnLateFrame() {
    InputsManager* inputs = InputsManager::Instance();
    const GolfPlayer* player = AimedBall::Player();
    if (!inputs || !inputs->InputBall || !player) return;
    InputBall& aim = *inputs->InputBall;
    line->points.clear();
    arc->points.clear();
    if (pole) pole->isWanted = false;
    if (!aim.IsDragging || !inputs->IsInputEnable()) {
        aim.CurrentDirection = {};
        return;
    }
    const Vector3 direction = Vector3(aim.CurrentDirection.x, 0, aim.CurrentDirection.z).Normalized();
    if (direction == Vector3::zero || aim.CurrentShootPower <= aim.ShotThreshold) return;  // letting go wouldn't shoot
    const Color color = swing.Advance(player->PlayerClubStatHandler().ControlConfig, aim.CurrentShootPower, FrameTime::Delta());
    if (trajectory == GolfPlayer::ShotTrajectoryType::Simple)
        ShowLine(*player, direction, aim.CurrentShootPower, color);
    else
        ShowArc(*player, direction, aim.CurrentShootPower, color);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Along the ground

float ShotTrajectoryHandler::TierFactor(const GolfPlayer& player) {
    const GameStatus* game = GameStatus::Instance();
    const MatchState* match = MatchState::Instance();
    if (!game || !match || !game->IsPlayingMatches()) return 1;
    const ConfigurationHandlers& sheets = ConfigurationHandlers::Current();
    const TierConfig* tier = sheets.TiersConfigs->GetTierConfig(match->CurrentSelectedTierId);
    if (!tier || player.Level < sheets.GuidelineConfigurationHandler->MinPlayerLevel) return 1;
    const auto* row = sheets.GuidelineConfigurationHandler->GetGuidelineFeatureByTier(tier->ScrollIdx + 1);
    if (!row) return 1;
    const int level = std::clamp(player.PlayerClubStatHandler().GuidelineIndex, 0, static_cast<int>(row->Factors.size()) - 1);
    return row->Factors[static_cast<size_t>(level)];
}

void ShotTrajectoryHandler::ShowLine(const GolfPlayer& player, const Vector3& direction, float power, const Color& color) {
    const ClubStatGuideLineConfig& club = player.PlayerClubStatHandler().GuideLineConfig;
    const float fullLength = baseLength * club.Curve.At(power), length = fullLength * TierFactor(player);
    if (length <= 0) return;
    const GuidelinePath path(player.BallRigidbody().Object().Position() + startOffset, direction, length, rules);
    line->points = path.points;
    const Vector3 below = LevelOffset(player);
    for (Vector3& point : line->points) point -= below;
    line->color = color;
    line->startAlpha = length / fullLength * club.AlphaColorMultiplier;
    line->endAlpha = 0;
    line->fadeLength = length;
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Out of deep ground

void ShotTrajectoryHandler::ShowArc(const GolfPlayer& player, const Vector3& direction, float power, const Color& color) {
    const ClubStatParabolicGuideLineConfig& club = player.PlayerClubStatHandler().ParabolicGuideLineConfig;
    const float angle = player.Constants().ShootAngleOnSand * Scalar::degreesToRadians;
    const float speed = player.GetInitialVelocity(power, direction).Length(), gravity = std::fabs(Physics::Gravity().y);
    if (speed <= 0 || gravity <= 0) return;
    const float range = speed * speed * std::sin(2 * angle) / gravity;
    const Vector3 ball = player.BallRigidbody().Object().Position(), below = LevelOffset(player);
    if (pole) {
        const Vector3 end = ball + direction * range;
        constexpr float highest = 3;  // above and below the ball
        const RayHit ground = Physics::Raycast({end + Vector3::up * highest, -Vector3::up}, 2 * highest, rules.layers, Triggers::Ignore);
        pole->place = (ground ? ground.point : end) - below;
        pole->isWanted = player.Ground().Kind().IsDeep() && power >= club.MinPowThresholdEndPoint && power <= club.MaxPowThresholdEndPoint;
    }

    std::vector<Vector3>& points = arc->points;
    for (int i = 0; i < arcPoints; ++i) {
        const float way = range * static_cast<float>(i) / static_cast<float>(arcPoints - 1) * club.ParabolicCurveMultiplier;
        const float height = way * std::tan(angle) - gravity * way * way / (2 * speed * speed * std::cos(angle) * std::cos(angle));
        points.push_back(ball + direction * way + Vector3::up * height);
        if (i == 0) continue;
        const Vector3 step = points[points.size() - 1] - points[points.size() - 2];
        constexpr float ballSize = 0.1f;
        if (Physics::Raycast({points.back(), step.Normalized()}, step.Length(), rules.layers, Triggers::Ignore) ||
            Physics::IsSphereTouching(points.back(), ballSize, rules.layers, Triggers::Ignore))
            break;
    }
    for (Vector3& point : points) point -= below;
    arc->color = color;
    arc->startAlpha = 1;
    arc->endAlpha = 0.1f;
    arc->fadeLength = std::max(0.1f, range * club.ParabolicCurveMultiplier * 1.2f);
}

Vector3 ShotTrajectoryHandler::LevelOffset(const GolfPlayer& player) {
    const Hole* hole = player.CurrentHole();
    return Vector3::up * (hole ? hole->CurrentLevelOffset() : 0);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// The mark where it comes down

void GuidelinePole::OnLateFrame() {
    alpha = Scalar::Lerp(alpha, isWanted ? 1.0f : 0.0f, poleColorLerpSpeed * FrameTime::Delta());
}

void GuidelinePole::Build(const Camera&) {
    if (alpha < 0.01f) return;
    constexpr float aboveGrass = 0.03f, softness = 0.02f;
    FlatPen flat(vertices, indices, {place + Vector3::up * aboveGrass, Vector3::right, Vector3::forward, softness});
    flat.Disc({}, 0.5f, color.WithAlpha(0.25f * alpha));
    flat.Arc({}, 0.5f, 0.04f, color.WithAlpha(alpha));
    flat.Disc({}, 0.08f, color.WithAlpha(alpha));
}
