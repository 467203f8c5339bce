#include "gameplay/ball/BallCollision.h"

#include <algorithm>
#include <cmath>

#include "config/TerrainType.h"
#include "core/time/TimeManager.h"
#include "engine/objects/Layers.h"
#include "engine/objects/Layout.h"
#include "engine/objects/TypeInfo.h"
#include "engine/physics/Physics.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/sound/SoundSource.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/BallPhysics.h"
#include "gameplay/ball/BallRespawn.h"
#include "gameplay/ball/BallSounds.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/state/GameConstants.h"
#include "gameplay/state/RoomsAbove.h"
#include "net/GameStatus.h"
#include "presentation/audio/GameAudioManager.h"

REGISTER(BallCollision) {}

namespace {

constexpr float outOfBoundsDelay = 0.6f;  // seconds
constexpr float hardImpact = 1;           // an impulse: softer ones make no sound and leave the bounce to physics
constexpr float steepestFloor = 0.5f;     // height of its normal: what is steeper is a wall, also on a bridge

bool IsOnLayer(const SceneObject& object, std::string_view layer) {
    return Layers::Mask(layer) >> object.layer & 1u;
}

/// What flies from the place that a ball hits.
void ShowImpact(const GolfPlayer& player, const Contact& contact) {
    const std::string& ground = player.Ground().Kind().impact;
    if (ground.empty()) return;
    constexpr float hardest = 10;
    const std::string effect = contact.other.Object().tag == "Wood" ? "Fx_WoodImpact" : ground;
    const float strength = Scalar::InverseLerp(hardImpact, hardest, contact.impulse.Length());
    constexpr float before = 0.1f;  // the surface
    const Vector3 place = contact.point + contact.normal * before;
    BallEffect(player, effect, place - player.BallRigidbody().Position(), 0.6f + 0.6f * strength);
}

}  // namespace

void BallCollision::OnWake() {
    player = GetInParents<GolfPlayer>(true);
    body = Get<RigidBody>();
    spin = Get<BallPhysics>();
}

void BallCollision::OnStart() {
    MonoEventsEngine::Add(*this);
    if (StageManager* stage = StageManager::Instance()) stage->AllHolesLoaded.Once(this, &BallCollision::OnAllHolesLoaded);
    player->Shot.Once(this, &BallCollision::OnShot);
    player->Stopped.Once(this, &BallCollision::OnStopped);
    player->Spawned.Once(this, &BallCollision::OnSpawned);
    OnAllHolesLoaded(true);
}

void BallCollision::OnDestroy() {
    MonoEventsEngine::Remove(*this);
}

void BallCollision::OnAllHolesLoaded(bool success) {
    if (!success) return;
    ResetTerrainBehaviour();
    SetDrag(1);
    // A bot that only records shots waits for this.
    if (const IBotAgent* bot = player->Bot(); bot && bot->IsAuthoring()) player->Spawned.Raise(player->LastLookDirection());
}

const GameConstantsSO& BallCollision::Constants() const {
    return player->Constants();
}

void BallCollision::SetDrag(float coefficient) {
    body->drag = Constants().BallBaseDrag * coefficient;
}

// --- Each step ---

void BallCollision::MonoFixedUpdate() {
    LastVelocity = body->Velocity();
    if (body->IsKinematic()) spin->AngularVelocity = {};
    ProbeGround();
    player->StopWhenSlow();
}

/// What decides where a ball ends is asked after every step, not once a frame: it ends at the same place however fast frames come.
void BallCollision::ProbeGround() {
    constexpr float below = 0.12f, besides = 0.11f;
    const Vector3 ball = body->Position();
    if (const RayHit ground = Physics::Raycast({ball, -Vector3::up}, below, CourseLayers::GodRayMask(), Triggers::Ignore)) {
        SlopeAngle = Vector3::Angle(Vector3::up, ground.normal);
        IsOnGround = true;
    } else if (const Vector3 towards = (lastCollisionStayPoint - ball).Normalized();
               Physics::Raycast({ball, towards}, besides, CourseLayers::GodRayMask(), Triggers::Ignore)) {
        SlopeAngle = Vector3::Angle(Vector3::up, -towards);
        WasOnGround = std::exchange(IsOnGround, true);
    } else {
        WasOnGround = std::exchange(IsOnGround, false);
        const bool leavesRamp =
            WasOnGround && !Kind().IsDeep() && SlopeAngle != 0 && body->Velocity().y > Constants().BallRampSoundSqrMagnetudeThreshold;
        GameAudioManager* audio = GameAudioManager::Instance.Get();
        if (leavesRamp && audio && !audio->IsPlayingSound("ball_ramp")) BallSound(*player, "ball_ramp", 0, 0.3f, 0.3f);
    }
    IsOnGround |= spawned;
}

// --- Contacts ---

void BallCollision::OnContactBegin(const Contact& contact) {
    const SceneObject& surface = contact.other.Object();
    if (IsOnLayer(surface, "Environment")) {  // however it gets there: it may also roll off a level edge
        if (!GameStatus::Is(GameStateTypes::PlayingLuckyShot)) player->Respawn().RespawnToLastShootPointDelayed(outOfBoundsDelay);
    }
    if (Vector3::Angle(LastVelocity, contact.normal) <= 90) return;  // it doesn't move into the surface
    recentlyWaterBounced = false;
    Spin(contact.normal);
    const bool falls = -LastVelocity.y > Constants().BounceOnGroundRecognitionThreshold;
    if (contact.impulse.Length() > hardImpact) {
        Bounce(contact);
        PlayBounceSound(surface);
        ShowImpact(*player, contact);
        if (falls) {
            CameFromHeaven = true;
            if (IsOn(TerrainType::Grass) && LastKind().IsDeep() && std::exchange(isFirstBounceAfterArc, false))
                body->SetVelocity(body->Velocity() * 0.5f);
        }
    }
    if (contact.normal.y < steepestFloor && surface.tag != "Grass") player->BankShot = true;  // the cup's own wall is grass
    if (falls && contact.normal.y > std::cos(Constants().GroundRecognitionAngle * Scalar::degreesToRadians)) Land(contact);
}

void BallCollision::OnContactStay(const Contact& contact) {
    recentlyWaterBounced = false;
    Spin(contact.normal);
    if (!player->RecentlyShot()) lastCollisionStayPoint = contact.point;
}

void BallCollision::Spin(const Vector3& normal) {
    if (const std::optional<float> grip = Kind().Grip(Constants())) spin->ResolveCollision(LastVelocity, normal, *grip);
}

/// It keeps the speed that physics left it, but leaves at the mirrored angle.
void BallCollision::Bounce(const Contact& contact) {
    body->SetVelocity(Vector3::Reflect(LastVelocity.Normalized(), contact.normal) * body->Velocity().Length());
}

void BallCollision::Land(const Contact& contact) {
    if (Constants().EnableBounceOverride && IsOnLayer(contact.other.Object(), "Ground")) OverrideBounce(contact);
    const float strength = Scalar::InverseLerp(-5, 10, contact.impulse.Length());
    const GroundKind& kind = Kind();
    if (!kind.splash.empty() && !(kind.IsDeep() && IsOnPond)) {
        hasSplashed |= kind.IsDeep();
        BallEffect(*player, kind.splash, {}, strength);
    }
    if (!kind.IsDeep() || rollsThroughSand) return;
    player->SetIsInForceTrigger(false);
    player->StopMoving(true, false, false);
    if (Object().IsActive()) Start(SnapToGround());
}

void BallCollision::OverrideBounce(const Contact& contact) {
    const GameConstantsSO& constants = Constants();
    bounceCount++;
    if (firstImpactOnGround) {
        if (contact.impulse.y > constants.ImpulseOnBounceThreshold)
            body->drag = 0;
        else
            canOverride = false;
    } else if (canOverride) {
        const float kept =
            constants.VelocityMagnitudeOnFirstBounce - constants.VelocityMultiplierOnEachBounce * static_cast<float>(bounceCount);
        const Vector3 velocity = body->Velocity();
        body->SetVelocity({velocity.x * kept, velocity.y, velocity.z * kept});
    }
    firstImpactOnGround = false;
}

Routine BallCollision::SnapToGround() {
    co_await NextFixedStep();
    const RayHit ground = Physics::Raycast({body->Position(), -Vector3::up}, 0.5f, CourseLayers::GodRayMask(), Triggers::Ignore);
    if (ground) body->SetPosition(ground.point + ground.normal * player->BallRadius());
}

void BallCollision::PlayBounceSound(const SceneObject& surface) {
    if (surface.tag == "Grass" || surface.tag == "Untagged") {
        BallSound(*player, "bounce_green", 0, 1.5f, 1.5f);
    } else if (surface.tag == "Ice") {
        BallSound(*player, "bounce_ice", 0, 1.5f, 1.5f);
    } else if (surface.tag == "Wood") {
        const bool isOnWater = IsOn(TerrainType::Water), isOwn = player->IsPlayer();
        const double pause = isOnWater ? (isOwn ? 0.3 : 0.35) : (isOwn ? 0.14 : 0.3);
        const double now = TimeManager::time();
        if (lastBounceSoundTime >= 0 && now - lastBounceSoundTime <= pause) return;
        lastBounceSoundTime = now;
        if (isOnWater)
            BallSound(*player, "bounce_water", 0.1f, 0.5f, 0.15f);
        else
            BallSound(*player, "bounce_wood", 0, 1.5f, 0.75f);
    }
}

// --- Zones ---

void BallCollision::OnTriggerEnter(Collider& zone) {
    const SceneObject& object = zone.Object();
    if (IsOnLayer(object, "Ground")) {
        if (object.tag == Kind().name) {
            skipTrigger++;
            return;
        }
        EnterTerrain(object);
    }
    if (object.tag == "Wood") RollOnWood();
}

void BallCollision::OnTriggerStay(Collider& zone) {
    const SceneObject& object = zone.Object();
    const GroundKind* kind = GroundKind::Find(object.tag);
    if (kind && kind->IsDeep() && ground != kind) {
        OnTriggerEnter(zone);
    } else if (object.tag == "Wood") {
        constexpr float slowestSquared = 0.1f;
        if (body->Velocity().SquaredLength() > slowestSquared)
            RollOnWood();
        else
            StopWoodSound();
    }
}

void BallCollision::OnTriggerExit(Collider& zone) {
    const SceneObject& object = zone.Object();
    if (IsOnLayer(object, "Ground") && object.tag == Kind().name) {
        if (skipTrigger > 0)
            skipTrigger--;
        else
            ResetTerrainBehaviour();
    }
    if (object.tag == "Wood") StopWoodSound();
}

void BallCollision::EnterTerrain(const SceneObject& zone) {
    const GameConstantsSO& constants = Constants();
    const GroundKind* kind = GroundKind::Find(zone.tag);
    if (!kind || kind == &GroundKind::Grass()) return SetDrag(constants.GrassDragCoeff);

    ground = kind;
    const bool wasPlacedThere = std::exchange(spawned, false);
    if (wasPlacedThere) lastGround = ground;
    player->TrajectoryChanged.Raise(kind->IsDeep() ? GolfPlayer::ShotTrajectoryType::Parabolic : GolfPlayer::ShotTrajectoryType::Simple);
    SetDrag(kind->Drag(constants));
    if (IsOn(TerrainType::Water)) EnterWater();
    if (kind->IsDeep()) EnterDeep(zone, wasPlacedThere);
}

void BallCollision::EnterWater() {
    constexpr float slowest = 0.2f;  // up or down: a ball that only rolls in makes no splash
    player->Looks().DisableTrail();
    if (WasOn(TerrainType::Water) || player->Looks().Optimized || !areEffectsEnabled) return;
    if (body->Velocity().Length() >= Constants().WaterSplashSpeedThreshold) BallEffect(*player, "Fx_WaterTouch", {}, 0.4f);
    if (std::fabs(body->Velocity().y) > slowest) {
        BallSound(*player, "bounce_water", 0.1f, 1, 0.4f);
        lastSplashBounceTime = TimeManager::time();
    } else {
        BallSound(*player, "ball_water", 0.1f, 0.5f, 0.2f);
    }
}

void BallCollision::EnterDeep(const SceneObject& zone, bool wasPlacedThere) {
    constexpr double nearFlag = 0.25;
    const GroundKind& kind = Kind();
    const std::string& sound = CameFromHeaven ? kind.fallSound : kind.rollSound;
    if (!wasPlacedThere && !sound.empty()) BallSound(*player, sound);
    if (kind.splash.empty() || hasSplashed || IsOnPond || player->GetFlagDistance() <= nearFlag ||
        zone.name.find("SandBottom") != std::string::npos)
        return;
    BallEffect(*player, kind.splash, {}, 0.4f);
}

void BallCollision::RollOnWood() {
    constexpr float leastVolume = 0.2f;
    const float squared = body->Velocity().SquaredLength();
    if (woodRollAudioSource && woodRollAudioSource->IsPlaying()) {
        woodRollAudioSource->volume = squared / std::max(startSqrVelocity, 0.01f) + leastVolume;
        return;
    }
    woodRollAudioSource = BallSound(*player, "wood_ball_roll");
    startSqrVelocity = squared;
}

void BallCollision::StopWoodSound() {
    if (woodRollAudioSource && woodRollAudioSource->IsPlaying()) woodRollAudioSource->Stop();
}

void BallCollision::SetStartsFromSand() {
    ground = lastGround = GroundKind::Find("Sand");
    body->drag = 0;
}

void BallCollision::SetStartsFromIce() {
    ground = lastGround = GroundKind::Find("Ice");
    body->drag = Constants().IceDragCoeff;
}

void BallCollision::ResetTerrainBehaviour() {
    ground = nullptr;
    rollsThroughSand = false;
    skipTrigger = 0;
    player->TrajectoryChanged.Raise(GolfPlayer::ShotTrajectoryType::Simple);
    if (LastKind().IsDeep() && !spawned)
        body->drag = 0;
    else
        SetDrag(Constants().GrassDragCoeff);
}

void BallCollision::OverrideTerrainBehaviour() {
    rollsThroughSand = IsOn(TerrainType::Sand);
    SetDrag(IsOn(TerrainType::Ice) ? Constants().IceBrakerCoeff : Constants().GrassDragCoeff);
}

void BallCollision::SetPondWaterDrag() {
    SetDrag(Constants().WaterPondDragCoeff);
}

// --- What the player does ---

void BallCollision::OnShot() {
    firstImpactOnGround = true;
    lastSplashBounceTime = lastBounceSoundTime = -1;
    spawned = false;
    if (!Kind().IsDeep()) return;
    ShowTrail(Kind(), false);
    body->drag = 0;  // it flies freely until it comes down
    isFirstBounceAfterArc = true;
}

void BallCollision::OnStopped() {
    lastGround = ground;
    CameFromHeaven = rollsThroughSand = false;
    if (!ground && IsOnGround) SetDrag(Constants().GrassDragCoeff);
    StopWoodSound();
    bounceCount = 0;
    canOverride = true;
}

void BallCollision::OnSpawned(const Vector3&) {
    spawned = true;
    ResetTerrainBehaviour();
    isRespawning = true;
    if (Object().IsActive()) Start(EndRespawn());
}

Routine BallCollision::EndRespawn() {
    co_await Seconds(1);
    isRespawning = false;
}

// --- What is seen ---

void BallCollision::ShowShot(float power) {
    const float strength = std::clamp(power * 0.5f, 0.5f, 1.0f);
    constexpr Vector3 above{0, 0.15f, 0}, belowSurface{0, -0.3f, 0};
    const GroundKind& kind = Kind();
    if (kind.IsDeep() && IsOnPond)
        BallEffect(*player, "Fx_PondWave_low", belowSurface, strength);
    else if (kind.IsDeep() && !kind.splash.empty())
        BallEffect(*player, kind.splash, {}, strength);
    else if (player->IsPlayer() && power > 0.8f)
        BallEffect(*player, "Fx_ShotPower", above);
    else if (player->IsPlayer() && power > 0.6f)
        BallEffect(*player, "Fx_ShotNormal", above);
}

void BallCollision::SetEffectsEnabled(bool enabled) {
    areEffectsEnabled = enabled;
    if (!enabled) DisableAllVfxs();
}

void BallCollision::DisableAllVfxs() {
    for (const GroundKind* kind : GroundKind::All()) ShowTrail(*kind, false);
}

void BallCollision::OnFrame() {
    const double sinceSplash = TimeManager::time() - lastSplashBounceTime;
    if (IsOn(TerrainType::Water) && lastSplashBounceTime > 0 && sinceSplash > 0.15 && sinceSplash < 0.3) {
        lastSplashBounceTime = -1;
        BallSound(*player, "ball_water", 0.1f, 0.6f, 0.2f);
    }
    if (areEffectsEnabled && !player->Looks().Optimized) ShowTrails();
    if (player->RecentlyShot()) hasSplashed = false;
}

void BallCollision::ShowTrails() {
    const bool rolls = IsOnGround && !isRespawning && player->IsMoving() && !player->IsInHole;
    for (const GroundKind* kind : GroundKind::All()) ShowTrail(*kind, rolls && kind == &Kind() && !(kind->IsDeep() && IsOnPond));
}

void BallCollision::ShowTrail(const GroundKind& kind, bool on) {
    if (kind.trail.empty()) return;
    Ref<SceneObject>& object = trails[kind.name];
    if (!object) {
        if (!on) return;
        object = Layout::Create(kind.trail, player->Looks().BallGfxTransform.Get());
        if (!object) return;
        object->name = kind.trail;
    }
    for (ParticleSystem* particles : object->GetAllInChildren<ParticleSystem>(true)) particles->emitting = on;
}
