#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "bots/MonkeyAgent.h"

/// Looks for ways to the cup: aims along the hole's ways or straight at the cup, and keeps the shots that brought the ball nearer. A way
/// that ends in the cup becomes a record.
class StateActionLearning final : public FSMState<MonkeyAgent> {
public:
    explicit StateActionLearning(MonkeyAgent* owner);

    void OnStateEnter() override { untilShot = 1; }
    void OnStateUpdate() override;

    void OnStopped();
    void OnHoledOut();
    /// Ends a bot that gets nowhere.
    void CheckProgress();

private:
    struct Way {
        Vector3 direction;  // from here to the next corner, not normalised
        float left = 0;     // to the cup, along the corners
    };
    Way FindWay() const;
    bool CanSeeHole() const;
    void Aim();
    void AimAlongWay();
    void AimAtCup();
    void AimInShootout();
    /// The directions around the way that a bot tries, its obstacles in the middle.
    std::vector<Vector3> ComputeRays(const Vector3& forward) const;
    std::optional<Vector3> FocusBeyondObstacle() const;
    void RememberObstacles(const Vector3& direction);
    void Discard();

    Vector3 Ball() const { return owner->GetGolfPlayer().BallRigidbody().Position(); }

    /// 0 for one who always aims well, 1 for one who needs many strokes: every result has to be learned.
    float clumsiness = 0;
    MonkeyPath path;
    MonkeyShot shot;  // that is tried
    float nearest = std::numeric_limits<float>::infinity();
    bool wasProductive = true, wasOnSand = false, isDiscarded = false;
    int untilShot = 1;  // frames
    static constexpr int mostShots = 30;
    int shotsLeft = mostShots;
    float secondsStuck = 0;
};
