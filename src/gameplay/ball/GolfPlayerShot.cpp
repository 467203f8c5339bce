// From the finger's power and direction to a ball in flight.

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/TerrainType.h"
#include "config/handlers/GameplayFeaturesHandlers.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "core/gameevents/GolfGameEvents.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/BallMessages.h"
#include "gameplay/ball/BallPhysics.h"
#include "gameplay/ball/BallSounds.h"
#include "gameplay/ball/ClubStatHandler.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/course/Hole.h"
#include "gameplay/state/GameConstants.h"
#include "gameplay/state/MatchState.h"
#include "gameplay/state/RoomsAbove.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/session/ServerProperties.h"
#include "ui/states/AppStateManager.h"

namespace {

bool IsLinkDownForGood() {
    const GolfNetworkManager* connection = GolfNetworkManager::Instance();
    return connection && !connection->IsReconnectEnabled() && connection->ConnectionState() != ConnectionEvaluatorState::Connected;
}

const TierConfig* CurrentTier() {
    const MatchState* match = MatchState::Instance();
    return match ? ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(match->CurrentSelectedTierId) : nullptr;
}

}  // namespace

void GolfPlayer::OnShoot(float power, Vector3 direction) {
    ShotForEditor.Raise(power, direction);
    if (IsLinkDownForGood()) return;

    BankShot = false;
    Ground().ShowShot(power);
    Shot.Raise();
    playShotSound(power);
    if (const IMatchCamera* camera = RoomAbove<IMatchCamera>(); camera && IsPlayer()) lastLookDirection = camera->LookDirection();
    secondsSinceShot = 0;
    if (Ground().IsOn(TerrainType::Grass)) {
        direction = CalculateShotSlope(direction);
    } else if (IsPlayer()) {
        constexpr float spin = 10;
        Spin().AngularVelocity = Vector3::Cross((direction + Looks().ballContainer->Forward()).Normalized() * spin, Vector3::up) * power;
    }
    shotsCount++;
    totalShotsCount++;
    isMagnetized = isInMovingArea = false;

    Vector3 velocity;
    if (IsBot() || !MatchState::Instance()) {
        velocity = GetInitialVelocity(power, direction);
    } else if (IsPlayer()) {
        const Aim aim = AdjustPower(power);
        velocity = GetInitialVelocity(aim.power, ComputeDirectionBasedOnAccuracy(direction, aim.strays));
    }  // the balls of others fly as their own client says
    lastSavedPos = ballRigidbody->Position();
    WakeBall();
    ballRigidbody->SetVelocity(velocity);
    Looks().ResetTrails();
    shotFromTerrainType = Ground().Kind().terrain;
    TellShot(velocity);
}

void GolfPlayer::TellShot(const Vector3& velocity) {
    if (IsPlayer()) {
        ZOGameEvents::GameEventTriggerData data;
        data.AddData("terrain", shotFromTerrainType);
        ZOGameEvents::GameEventsSystem::TriggerGameEvent<shot_evt>(data);
    }
    BallMessages::ShotTaken(id, HoleCounter, lastSavedPos, velocity);
    if (IsInShootoutHole()) {
        if (IsPlayerOrBot()) BallMessages::ShootoutTaken(id, lastSavedPos, velocity);
        OnShootoutShotEvent.Raise(id);
    }
    hasBeenPositioned = false;
    if (const Hole* hole = CurrentHole()) lastShootTakenHoleId = hole->Id();
    if (IsPlayer()) AppStateManager::ChangeMinor("BallShot");
}

Vector3 GolfPlayer::GetInitialVelocity(float power, const Vector3& direction) const {
    const ClubStatHandler& club = PlayerClubStatHandler();
    const Vector3 velocity = direction * (PowMultiplier * (power + club.PowerConfig.Amplitude * club.PowerConfig.AnimationCurve.At(power)));
    if (!Ground().Kind().IsDeep()) return velocity;
    const Vector3 along = velocity.Flat();
    const Vector3 risen =
        Vector3::RotateTowards(along, Vector3::up * along.Length(), Constants().ShootAngleOnSand * Scalar::degreesToRadians, 0);
    return risen * club.ParabolicPowerConfig.AnimationCurve.At(power);
}

/// Along the line from the ground under the ball to the ground right before it.
Vector3 GolfPlayer::CalculateShotSlope(const Vector3& direction) const {
    constexpr float shotAngleCalcDistance = 0.1f;
    const Vector3 ball = ballRigidbody->Position();
    const RayHit below = Physics::Raycast({ball, -Vector3::up}, 0.5f, CourseLayers::Ground(), Triggers::Ignore);
    if (!below || Vector3::Angle(Vector3::up, below.normal) <= 0.01f) return direction;
    const Vector3 ahead = ball + direction * shotAngleCalcDistance;
    RayHit next = Physics::Raycast({ahead, -Vector3::up}, 1, CourseLayers::Ground(), Triggers::Ignore);
    if (!next) next = Physics::Raycast({ahead, Vector3::up}, 1, CourseLayers::Ground(), Triggers::Ignore);
    return next ? (next.point - below.point).Normalized() : direction;
}

GolfPlayer::Aim GolfPlayer::AdjustPower(float power) const {
    constexpr int firstHardTierType = 3;
    const GameStatus* game = GameStatus::Instance();
    const TierConfig* tier = CurrentTier();
    if (!game || game->CurrentGameState() == GameStateTypes::PlayingLuckyShot || !tier || tier->TierType < firstHardTierType)
        return {power, false};

    Random& random = Random::Shared();
    Aim aim{power, !IsPayingUser};
    if (aim.strays) aim.power = Scalar::Clamp01(power * random.Fraction(0.97f, 1.035f));
    // What the server tries out on some of the shots.
    if (!ServerProperties::CUSTOM_LOGIC.empty() && random.Whole(0, 100) < ServerProperties::CUSTOM_LOGIC_VALUE) {
        float factor = 0.95f;
        if (aim.power < 0.35f)
            factor = 1.21f;
        else if (aim.power < 0.85f)
            factor = random.Whole(0, 100) < 50 ? 0.85f : 1.15f;
        aim.power = Scalar::Clamp01(aim.power * factor);
    }
    return aim;
}

Vector3 GolfPlayer::ComputeDirectionBasedOnAccuracy(const Vector3& direction, bool straysFarther) const {
    return HelpTowardsCup(Stray(direction, straysFarther));
}

Vector3 GolfPlayer::Stray(const Vector3& direction, bool farther) const {
    constexpr float fartherDegrees = 0.26f;
    const bool isInMatch = GameStatus::Is(GameStateTypes::PlayingStandard) || GameStatus::Is(GameStateTypes::PlayingRush);
    const AccuracyFeaturesConfigurationHandler& features = *ConfigurationHandlers::Current().AccuracyConfigurationHandler;
    const PlayerData* player = PlayerData::Instance();
    const TierConfig* tier = CurrentTier();
    if (!isInMatch || !tier || !player || player->ActivityDetails->Level() < features.MinPlayerLevel || !CupToReach()) return direction;
    const auto* range = features.GetAccuracyFeatureByTier(tier->ScrollIdx + 1);
    if (!range) return direction;
    Random& random = Random::Shared();
    const float most = random.Fraction(range->RandomMin, range->RandomMax) * PlayerClubStatHandler().AccuracyConfig.Malus;
    const float angle = most + (farther ? fartherDegrees : 0);
    return Quaternion::AngleAxis(random.Chance(0.5f) ? angle : -angle, Vector3::up) * direction;
}

/// A ball that would only touch the cup's rim is turned a little towards it, the more the better the club.
Vector3 GolfPlayer::HelpTowardsCup(const Vector3& direction) const {
    constexpr float reach = 40, halfCup = 0.12f, mostLengthChange = 2;
    const Hole* hole = CupToReach();
    if (!hole) return direction;
    const Vector3 ball = ballRigidbody->Position();
    Vector3 cup = hole->GetHolePos();
    cup.y = ball.y;
    const Vector3 way = cup - ball;
    const GameConstantsSO& constants = Constants();
    if (way.Length() <= constants.TooCloseToHelpDistance) return direction;
    const RayHit seen = Physics::Raycast({ball, direction}, reach, CourseLayers::AimHelp());
    if (!seen || seen.collider->Object().tag != "HoleMagnet") return direction;

    const Vector3 aside = Vector3::Cross(Vector3::up, way.Normalized());
    const Vector3 leftEdge = (cup - aside * halfCup - ball).Normalized(), rightEdge = (cup + aside * halfCup - ball).Normalized();
    const float off = Vector3::Angle(direction, way);
    const bool isNearerToLeft = Vector3::Angle(leftEdge, direction) < off, isNearerToRight = Vector3::Angle(rightEdge, direction) < off;
    if (isNearerToLeft == isNearerToRight) return direction;  // it goes in by itself
    const Vector3 edge = isNearerToLeft ? leftEdge : rightEdge;
    const float halfWidth = Vector3::Angle(edge, way), limit = constants.DegreePerLevel * PlayerClubStatHandler().AccuracyConfig.Value;
    if (halfWidth >= limit && halfWidth > constants.MinimumHelpingAngleTrigger) return direction;
    const float help = Random::Shared().Fraction(halfWidth, limit) * Scalar::degreesToRadians;
    return Vector3::RotateTowards(direction, edge, help, mostLengthChange).Normalized();
}

void GolfPlayer::playShotSound(float power) const {
    std::string_view sound = "hit_green";
    if (const std::string& own = Ground().Kind().shotSound; !own.empty())
        sound = own;
    else if (power >= 0.8f && power <= 1)
        sound = "hit_red";
    else if (power >= 0.4f && power < 0.8f)
        sound = "hit_yellow";
    BallSound(*this, sound, 0, 1, 0.6f);
}
