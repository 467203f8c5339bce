#pragma once

#include "core/scene/MonoEventsEngine.h"
#include "engine/math/Vector.h"
#include "engine/physics/RigidBody.h"

class GolfPlayer;

/// The cup draws slow balls in, and throws up those that cross it too fast. On the ball's object.
class PlayerHoleMagnet final : public Component, public IMonoFixedUpdate {
public:
    /// It is in: the cup lets go.
    void ResetMagnet() { isCaught = false; }

    bool Enabled() const override { return IsActiveAndEnabled(); }
    void MonoFixedUpdate() override;
    void OnStart() override;
    void OnEnable() override { isAtRim = false; }
    void OnDestroy() override;

private:
    void CrossRim(float speed);
    /// Holds a ball that lies still at the cup, until it is in; false when there is none to hold.
    bool Catch(float distance, const Vector3& towardsCup);
    bool Pull(float distance, const Vector3& towardsCup);
    void Magnetize();
    void Release();

    Ref<GolfPlayer> player;
    Ref<RigidBody> body;
    bool isAtRim = false, isCaught = false;
};
