#pragma once

#include <random>

#include "journeys/Journey.h"

class GolfPlayer;

/// Plays the local player's ball with a finger: always towards the cup, along the hole's ways.
class Golfer {
public:
    explicit Golfer(Journey& journey) : journey(journey) {}

    /// How far strokes go astray: two thirds of them are within this. Not at all, unless somebody says so.
    struct Mistakes {
        float aside = 0;  // degrees
        float power = 0;  // a share of it
    } mistakes;

    /// Shoots whenever the ball may be hit, until this holds; false when it doesn't in so many seconds of the game.
    bool PlayUntil(const std::function<bool()>& condition, double seconds = 400);

private:
    static bool MayShoot();
    void Shoot();

    Journey& journey;
    std::mt19937 chance;
    Vector3 shotFrom;
    size_t tries = 0;  // from the same place
};
