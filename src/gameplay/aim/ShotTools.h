#pragma once

#include "engine/math/Vector.h"
#include "engine/objects/Component.h"

class GolfPlayer;

// For those who tune clubs and courses. They take part in no match; `golf --course` has them.

/// Adds balls that repeat every shot of this participant a little otherwise: where does a shot end that is nearly the same?
class CloneSelf final : public Component {
public:
    int NumberOfClones = 100;

    void CloneThis();
};

/// Shoots whenever somebody else does, from the same place.
class CopyImpulse final : public Component {
public:
    Ref<GolfPlayer> MainPlayer;
    float ForceUsed = 0;    // of the last copy: a power up to 1
    Vector3 DirectionUsed;  // flat

    void GoToMainPlayer();

    void OnStart() override;
    void OnFrame() override;

private:
    void OnShot(float power, const Vector3& direction);

    Ref<GolfPlayer> player;
};

/// Logs how far each shot of this participant went.
class DebugMeasureDistanceByShotPower final : public Component {
public:
    void OnStart() override;

private:
    void OnShot(float shotPower, const Vector3& direction);
    void OnStopped();

    Ref<GolfPlayer> player;
    Vector3 start;
    float power = 0;  // 0: no shot to measure
};
