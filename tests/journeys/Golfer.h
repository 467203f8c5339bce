#pragma once

#include "journeys/Journey.h"

class GolfPlayer;

/// Plays the local player's ball with a finger: always towards the cup, along the hole's ways.
class Golfer {
public:
    explicit Golfer(Journey& journey) : journey(journey) {}

    /// Shoots whenever the ball may be hit, until this holds; false when it doesn't in so many seconds of the game.
    bool PlayUntil(const std::function<bool()>& condition, double seconds = 400);

private:
    static bool MayShoot();
    void Shoot();

    Journey& journey;
    Vector3 shotFrom;
    float effort = 1;  // grows while the ball doesn't get away: sand and slopes hold soft shots
};
