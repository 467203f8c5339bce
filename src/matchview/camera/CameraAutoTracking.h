#pragma once

#include "core/scene/FSM.h"
#include "engine/math/Vector.h"

class CameraPath;
class GolfPlayer;
class Hole;

/// Looks down the hole while the ball travels, until the player takes the camera or aims again.
class CameraAutoTracking final : public FSM {
public:
    float lerpSpeed = 2;
    float fastestTurn = 100, gathering = 300;  // degrees a second, and how much faster it gets in one
    float disableDistance = 0.5f;              // so near to the cup it stands still, until the ball is in
    float calmDistance = 4;                    // the same while the ball rolls: it may pass the cup, hit the kerb and come back

    /// The camera's manager calls it.
    void DoUpdate(float seconds);
    /// By more than one would overlook.
    bool IsTurning() const;

    void OnStart() override;
    void OnFrame() override {}

private:
    struct StateAutoTracking final : FSMState<CameraAutoTracking> {
        using FSMState::FSMState;
        void OnStateUpdate() override { owner->Track(); }
    };
    struct StateWait final : FSMState<CameraAutoTracking> {
        using FSMState::FSMState;
        void OnStateUpdate() override { owner->KeepHeading(); }
    };

    void OnShot(float power, const Vector3& direction);
    void OnSpawned(const Vector3& direction);
    void OnHolesLoaded(bool success);
    void Track();
    float Drift();
    void TurnTowards(SceneObject& rig, const Vector3& forward);
    void KeepHeading();
    static bool IsPlayerTurning();

    StateAutoTracking stateAutoTracking{this};
    StateWait stateWait{this};
    Ref<Hole> currentHole;
    Ref<CameraPath> cameraPath;
    Vector3 newForward;
    float seconds = 0;
    float waited = 0;   // seconds since the ball went in
    float turning = 0;  // degrees a second, now
    float left = 0;     // degrees to where it turns
};
