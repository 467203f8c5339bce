#pragma once

#include "engine/math/Vector.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"

class GolfPlayer;

/// Keeps a ball rolling as long as it lies where an obstacle sweeps: those places are triggers tagged "MovingElementArea".
/// On the ball's object.
class MovingElementBallCheck final : public Component, public TriggerReceiver, public ContactReceiver {
public:
    void OnStart() override;
    void OnEnable() override { inTrigger = false; }
    void OnTriggerEnter(Collider& area) override;
    void OnTriggerStay(Collider& area) override;
    void OnTriggerExit(Collider& area) override;
    void OnContactBegin(const Contact& contact) override;
    void OnContactStay(const Contact& contact) override;

private:
    Ref<RigidBody> playerRigidBody;
    Ref<GolfPlayer> player;
    Vector3 lastSpeed;
    bool inTrigger = false;
    float secondsInside = 0, secondsInAll = 0;  // of this stay, and of all since the shot
    int shot = 0;                               // that one
};
