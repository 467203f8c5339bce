#pragma once

#include "core/scene/MonoEventsEngine.h"
#include "engine/math/Vector.h"
#include "engine/physics/RigidBody.h"

class GolfPlayer;

/// Frees the local player's ball when it lies nearly still for a while and no rule has stopped it: gives the shot back, or pushes it
/// downhill.
class CheckBallStuck final : public Component, public IMonoFixedUpdate {
public:
    float timeToUnlockThePlayer = 1;  // seconds
    float unlockVelocityThreshold = 0.025f;
    float forceValue = 1.44f;
    ::ForceMode forceMode = ::ForceMode::Impulse;

    void ResetTimer() { time = timeToUnlockThePlayer; }

    bool Enabled() const override { return IsActiveAndEnabled(); }
    void MonoFixedUpdate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void OnInPlay(bool plays) { SetEnabled(plays); }
    bool IsStuck(const GolfPlayer& player) const;
    void Free(GolfPlayer& player);
    void Push(GolfPlayer& player) const;

    float time = 0;
    Vector3 lastPositiveVelocity;
};
