#pragma once

#include "engine/math/Vector.h"
#include "engine/objects/Component.h"

class GolfPlayer;

/// How the ball seems to turn. Nothing of it reaches its motion.
class BallPhysics final : public Component {
public:
    Vector3 AngularVelocity;  // axis times radians a second, in the world
    bool enableBallRotation = true;

    /// The surface takes hold of the ball; ice does so weakly.
    void ResolveCollision(const Vector3& velocity, const Vector3& normal, float dragCoeff);

    void OnStart() override;
    void OnFrame() override;

private:
    Ref<GolfPlayer> player;
};
