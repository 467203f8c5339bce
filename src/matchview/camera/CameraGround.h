#pragma once

#include "engine/objects/Component.h"

/// Lifts the camera over hills: it neither sinks into one nor loses the ball behind one. On the object between rotator and camera.
class CameraGround final : public Component {
public:
    float clearance = 0.7f;  // above what lies below the camera
    float highestLift = 5;
    float lowestBall = 18;                        // degrees below the middle of the picture
    float secondsUp = 0.15f, secondsDown = 0.6f;  // that it takes to rise and to sink again

    void DoUpdate(float seconds, bool atOnce);

private:
    /// By how much the camera must rise from its own place.
    float NeededLift() const;
    float Tilt() const;

    float lift = 0, speed = 0;
};
