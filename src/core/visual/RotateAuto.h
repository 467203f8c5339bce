#pragma once

#include <vector>

#include "core/scene/MonoEventsEngine.h"
#include "engine/data/Enumeration.h"
#include "engine/math/Quaternion.h"

enum class RotationType { Loop = 0, ABClassic = 1 };
VALUE_NAMES(RotationType, Loop, ABClassic)

/// Turns an object about a point of its own, for ever or to and fro.
class RotateAuto final : public Component, public IMonoFixedUpdate {
public:
    RotationType type = RotationType::Loop;
    Vector3 Pivot;  // in the object's own frame
    bool RotateX = true, RotateY = false, RotateZ = false;
    float speed = 45;  // degrees a second
    /// For ABClassic: turns back above the first angle and, from the other side, below the second. 30 and 330 swing by 30 degrees.
    std::vector<float> ABAngles;

    bool Enabled() const override { return IsActiveAndEnabled(); }
    void MonoFixedUpdate() override;
    void OnStart() override { MonoEventsEngine::Add(*this); }
    void OnDestroy() override { MonoEventsEngine::Remove(*this); }

private:
    void Turn();
    void TurnBackAtTheEnds();

    float rotationDir = 1;
};

/// Turns an object by a step of Euler angles for a while, after a pause; once more when it is switched on, or for ever.
class RotateTo final : public Component {
public:
    Vector3 Delta;       // the direction of turn, in degrees
    float Delay = 0;     // seconds
    float Duration = 0;  // seconds
    float Speed = 6;     // degrees a second
    bool Loop = false;

    void OnEnable() override { firstLoop = true; }
    void OnStart() override;
    void OnFrame() override;

private:
    Quaternion currentRot;
    bool isTurning = false, firstLoop = false;
    float turned = 0;  // seconds of this turn
    float waitTime = 0;
};
