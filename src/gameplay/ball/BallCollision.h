#pragma once

#include <map>

#include "core/scene/MonoEventsEngine.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"
#include "gameplay/ball/GroundKind.h"

class BallPhysics;
class GameConstantsSO;
class GolfPlayer;
class SoundSource;

/// What the ground does to a ball: slows it, lets it bounce, marks what it rolls on, and tells when it is out.
/// On the ball's object, beside its body.
class BallCollision final : public Component, public ContactReceiver, public TriggerReceiver, public IMonoFixedUpdate {
public:
    float SlopeAngle = 0;  // of the ground below, in degrees
    bool IsOnGround = false, WasOnGround = false;
    bool IsOnPond = false;
    bool CameFromHeaven = false;  // it fell onto something since the last shot
    bool recentlyWaterBounced = false;
    Vector3 LastVelocity;  // before the present step

    const GroundKind& Kind() const { return ground ? *ground : GroundKind::Grass(); }
    /// That on which it last came to rest.
    const GroundKind& LastKind() const { return lastGround ? *lastGround : GroundKind::Grass(); }
    bool IsOn(TerrainType terrain) const { return Kind().terrain == terrain; }
    bool WasOn(TerrainType terrain) const { return LastKind().terrain == terrain; }

    void SetStartsFromSand();
    void SetStartsFromIce();
    void ResetTerrainBehaviour();
    void OverrideTerrainBehaviour();
    void SetPondWaterDrag();
    void UpdateTriggerDetectionCycle() { lastGround = ground; }
    void SetEffectsEnabled(bool enabled);
    void DisableAllVfxs();
    void ShowShot(float power);

    bool Enabled() const override { return IsActiveAndEnabled(); }
    void MonoFixedUpdate() override;
    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;
    void OnContactBegin(const Contact& contact) override;
    void OnContactStay(const Contact& contact) override;
    void OnTriggerEnter(Collider& zone) override;
    void OnTriggerStay(Collider& zone) override;
    void OnTriggerExit(Collider& zone) override;

private:
    const GameConstantsSO& Constants() const;
    void SetDrag(float coefficient);
    void ProbeGround();

    // Contacts
    void Spin(const Vector3& normal);
    void Bounce(const Contact& contact);
    void Land(const Contact& contact);
    void OverrideBounce(const Contact& contact);
    void PlayBounceSound(const SceneObject& surface);
    Routine SnapToGround();

    // Zones
    void EnterTerrain(const SceneObject& zone);
    void EnterWater();
    void EnterDeep(const SceneObject& zone, bool wasPlacedThere);
    void RollOnWood();
    void StopWoodSound();

    // What the player does
    void OnShot();
    void OnStopped();
    void OnSpawned(const Vector3& direction);
    void OnAllHolesLoaded(bool success);
    Routine EndRespawn();

    void ShowTrail(const GroundKind& kind, bool on);
    void ShowTrails();

    Ref<GolfPlayer> player;
    Ref<RigidBody> body;
    Ref<BallPhysics> spin;
    Ref<const GroundKind> ground, lastGround;  // empty: grass
    int skipTrigger = 0;                       // zones of the present kind that it is in besides the first one
    Vector3 lastCollisionStayPoint;
    bool spawned = false, isRespawning = false;
    bool hasSplashed = false;       // when it fell into deep ground
    bool rollsThroughSand = false;  // a ball power carries it
    bool isFirstBounceAfterArc = false;
    bool firstImpactOnGround = false, canOverride = false;
    int bounceCount = 0;
    bool areEffectsEnabled = true;
    double lastSplashBounceTime = -1, lastBounceSoundTime = -1;  // game seconds
    std::map<std::string, Ref<SceneObject>> trails;              // by the kind of ground
    Ref<SoundSource> woodRollAudioSource;
    float startSqrVelocity = 0;
};
