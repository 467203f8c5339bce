#pragma once

#include "engine/math/Vector.h"
#include "engine/objects/Component.h"

class GolfPlayer;

/// Brings a ball that left the course back to where it was last hit.
class BallRespawn final : public Component {
public:
    void RespawnToLastShootPointDelayed(float seconds);
    void RespawnToPosition(const Vector3& position);
    void Cancel();
    bool IsRespawning() const { return isRespawning; }

    void OnWake() override;

private:
    Routine Respawn(float delay);
    void ShowLoss();
    void Flash();

    Ref<GolfPlayer> player;
    bool isRespawning = false, waitingToRespawn = false, fadingForRespawn = false;
    RoutineHandle respawnRoutine;
};
