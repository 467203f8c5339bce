#pragma once

#include <vector>

#include "core/scene/Manager.h"
#include "core/scene/MonoEventsEngine.h"
#include "engine/math/Curve.h"
#include "engine/math/Vector.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"

class MatchTime;

struct MovingObjectData {
    Ref<SceneObject> Center;
    bool IsMoving = true;
    Vector3 Speed;
    float BounceForce = 2, TotalDistance = 1;
    Curve AnimationCurve;
};

/// Where an obstacle is in its round, as bots remember it.
struct MonkeyMovingObstacleData {
    int Id = -1;
    float AnimationCursor = 0;  // 0..1
    bool Direction = false;
};

/// An obstacle whose place follows from the match's clock alone, so that it stands alike for everybody. Balls that hit it are thrown back.
class MovingObject : public Component, public ContactReceiver {
public:
    Ref<SceneObject> Gfx;  // what is seen of it, at a height of its own
    MovingObjectData MovingData;
    MonkeyMovingObstacleData MonkeyData;

    virtual void Initialize() {}
    virtual void Move(float matchSeconds) = 0;
    void OnEnable() override;
    void OnDisable() override;
    /// Moves by itself where no match is played.
    void OnFixedStep() override;
    /// Shows it between two steps, as late as the balls are shown.
    void OnFrame() override;
    void OnContactBegin(const Contact& contact) override;

protected:
    /// After each step.
    void SyncGfx();

private:
    struct Pose {
        Vector3 position;
        Quaternion rotation;
    };
    Pose before, now;
    double steppedAt = -1;
};

/// A block that slides to and fro around its centre.
class MovingCube final : public MovingObject {
public:
    void Initialize() override;
    void Move(float matchSeconds) override;
};

/// A turnstile, or the sails of a mill.
class RotatingObject final : public MovingObject {
public:
    int doors = 1;  // after a turn of so many parts it looks the same

    void Move(float matchSeconds) override;
};

class PendulumObject final : public MovingObject {
public:
    float maxHalfAngle = 30;  // degrees

    void Initialize() override;
    void Move(float matchSeconds) override;

private:
    float prevCursor = 0;
};

class MovingOBJManager final : public Manager<MovingOBJManager>, public IMonoFixedUpdate {
public:
    void Subscribe(MovingObject& obstacle);
    void UnSubscribe(MovingObject& obstacle);
    void OnMatchStart(const MatchTime& clock);
    void OnMatchEnded();

    bool Enabled() const override { return IsActiveAndEnabled(); }
    void MonoFixedUpdate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    std::vector<Ref<MovingObject>> movingObjectList;
    NotCloned<const MatchTime*> matchTime;  // null while nothing moves
    long steps = 0;                         // of this match
    bool wasOff = false;                    // the clock, a frame ago
};

/// The place from where a shot has to wait for obstacles.
class MovingElementTrigger final : public Component {
public:
    int Id = 0;
    float ObstaclesThreshold = 0.01f;
    std::vector<Ref<MovingObject>> movingElements;
    std::vector<Ref<SceneObject>> focusWayPoints;

    /// Empty when an obstacle is missing.
    std::vector<MonkeyMovingObstacleData> GetMovingCubeDataArray() const;
};
