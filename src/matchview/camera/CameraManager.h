#pragma once

#include <vector>

#include "core/scene/FSM.h"
#include "core/scene/Manager.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"
#include "gameplay/state/RoomsAbove.h"

class CameraAutoTracking;
class CameraGoAway;
class CameraGround;
class CameraShake;
class GolfPlayer;
class RigidBody;

/// Carries the camera behind the ball.
class CameraFollow final : public Component {
public:
    Ref<SceneObject> Target;
    Ref<RigidBody> rb;  // the ball's: below it is ground
    bool CanMove = false, SnapInstantly = false, camSnapped = false, staysBehind = false;

    // Units that it falls back for each unit a second, and how fast it does, while the ball gets faster and otherwise. With rates of
    // 1 / speedCoeff it neither starts, stops nor turns in a single frame, whatever the ball does.
    float speedCoeff = 0.07f, speedLerpAcc = 14, speedLerpDec = 14;
    Vector3 Offset;              // from the target
    bool UseSpeedOffset = true;  // false: eases towards the target instead
    float CamSpeed = 22;

    void DoUpdate(float seconds);
    /// Where the target is seen in this frame.
    Vector3 TargetPlace() const;

private:
    Vector3 AboveGround(Vector3 place);

    Vector3 speedOffset, lastDestination;
    Vector3 gliding;  // its own speed, with which it comes to rest when it stays behind
    float prevSpeed = 0, lowest = -1e6f;
};

/// How a finger turns the camera: one for each kind of gesture.
struct CameraRotationSettings {
    std::string Name;
    float FriciotnMult = 6, MaxSpeed = 20, SpeedMult = 498;
};

/// Turns it around the ball.
class CameraRotator final : public Component {
public:
    Ref<SceneObject> Target;
    bool followHole = true;        // turns to the middle of the world until the first touch
    bool IsInputInverted = false;  // the hole is mirrored
    float RotationSpeedWhileAiming = 80, rotationSpeedMult = 0.1f;
    // A spin's friction is chosen when it begins: slow ones end at once.
    bool SlowMovementCheched = true;
    float minAngleThreshold = 1, minPercentageThreshold = 0.3f;

    void SetDefaultParameter(const CameraRotationSettings& settings) { rotation = settings; }
    void SetRotationOnInputEnabled(bool enabled) { rotationOnInputEnabled = enabled; }
    bool IsRotationOnInputEnabled() const { return rotationOnInputEnabled; }
    void ResetValues() { rotationAngle = 0; }
    /// Starts to spin: 1 or -1, and hundredths of an inch a second.
    void UpdateCameraRotationAngle(float direction, float touchSpeed);
    void UpdateCameraRotationWhileAiming(float degrees);
    void LookAtPositionInstant(const Vector3& player, const Vector3& position);
    void DoUpdate(float seconds);

private:
    void Turn(float degrees);
    /// Towards the middle of the world, a part of the way.
    void RotateCameraToHole(const Vector3& player, float seconds);

    CameraRotationSettings rotation;
    bool rotationOnInputEnabled = true;
    float rotationAngle = 0, lastRotationAngle = 0;  // degrees in a 60th of a second
    float lerpCoeff = 0.1f;                          // the part of it that goes in a 60th of a second
};

/// The camera of the match. Its rig stands in matchCamera.xml: this object, below it the follower, the rotator, and the camera itself.
class CameraManager final : public Manager<CameraManager>, public IMatchCamera {
public:
    /// Moves with each frame; else with each fixed step, which some devices show more evenly.
    static inline bool UseLateUpdate = true;

    Ref<SceneObject> CameraContainer;
    Ref<CameraFollow> Follow;
    Ref<CameraRotator> Rotator;
    Ref<CameraAutoTracking> AutoTracking;
    Ref<CameraGoAway> GoAway;
    Ref<CameraGround> Ground;
    Ref<CameraShake> Shake;    // on the object that carries the camera in its hand
    float ShakeReach = 0.04f;  // units, at a strength of 1
    Ref<Camera> MainCamera;
    Ref<SceneObject> Ears;                                 // stand on their head on mirrored holes: what is seen on one side is heard there
    std::vector<CameraRotationSettings> RotationSettings;  // for slides, and for circles around the ball
    bool OverrideInLuckyShotMode = false;                  // the lucky shot turns the rig itself

    /// For the present hole.
    void Initialize();
    void SetGameplayCameraEnabled(bool enabled);
    /// Whether the player lets the camera turn by itself; kept in the settings.
    bool EnableCameraRotation() const;
    /// Looks at a place for a while, and then glides to the ball. The camera keeps its direction.
    Routine ShowAndReturn(Vector3 place, float wait, float seconds);
    /// Follows the ball again at once. Whoever stops ShowAndReturn on its way asks for it.
    void EndFlight();
    GameplaycameraState GetGameCameraState() const { return fsm.State(); }

    void SetGameCameraState(GameplaycameraState state) override;
    void SetGameCameraStateWithDelay(float seconds, GameplaycameraState state) override;
    void SnapInstantly() override { Follow->SnapInstantly = true; }
    void StayBehind() override { Follow->staysBehind = true; }
    Vector3 LookDirection() const override;
    bool IsTurning() const override;
    void UpdateCameraRotationWhileAiming(float degrees) override { Rotator->UpdateCameraRotationWhileAiming(degrees); }
    void UpdateCameraRotationAngle(float direction, float touchSpeed) override {
        Rotator->UpdateCameraRotationAngle(direction, touchSpeed);
    }
    void PreRenderScene(const Vector3& from) override;

    void OnWake() override;
    void OnStart() override;
    void OnFixedStep() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    void RegisterStates();
    void InternalUpdate();
    void OnHoleAssigned(bool success);
    void OnHoleOpened();
    void OnSpawned(const Vector3& direction);
    void OnShot(float power, const Vector3& direction);
    void Mirror(bool mirrored);
    void ApplyMirror();
    void RiseAfterHole();
    Routine SwitchDelayed(float seconds, GameplaycameraState state);
    Routine DrawOnceFrom(Vector3 place);
    /// From the cup to the player, when a hole opens.
    Routine FlyFromCupToPlayer();
    void TurnTowards(Vector3 goal, const Quaternion& heading, const Quaternion& turned, float share);
    void BeginFlight(const Vector3& from);

    KDT::Core::FSMObject<CameraManager, GameplaycameraState> fsm;
    Vector3 originalPosition;  // of the camera, as seen from the ball
    bool isMirrored = false, aerealInShootoutHole = false;
    float risenFor = 0;  // seconds since the ball went in
    RoutineHandle flight;
    Ref<SceneObject> flightHandle;  // followed in place of the ball
    Ref<SceneObject> flightTarget;
};
