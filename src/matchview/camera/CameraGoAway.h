#pragma once

#include "engine/math/Vector.h"
#include "engine/objects/Component.h"

/// Moves the camera out while the ball flies high, and a little while the player draws back for a strong shot.
class CameraGoAway final : public Component {
public:
    Vector3 OriginalMainCameraLocalPosition;
    float maxAdditiveDistanceFromBall = 1;
    float minRaycastDistanceThreshold = 1, maxRaycastDistanceThreshold = 5;  // heights of the ball
    float lerpSpeed = 7;

    void DoUpdate(float seconds);

private:
    Vector3 Goal(const Vector3& now) const;
};
