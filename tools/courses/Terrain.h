#pragma once

#include <vector>

#include "Course.h"

/// The lie of the land as functions of the place: where one may play, how high the ground is, where the stripes run.
/// Distances are negative inside and nearly true near the edge.
class Terrain {
public:
    explicit Terrain(const Course& course);

    float ToPlay(Vector2 place) const;
    float ToBrook(Vector2 place) const;
    /// How far the bed of a brook lies below its banks; 0 beside it.
    float BrookDepth(Vector2 place) const;
    float ToPatch(const Course::Patch& patch, Vector2 place) const;
    float ToGreen(Vector2 place) const;
    float ToWater(Vector2 place) const;

    float Height(Vector2 place) const;
    Vector3 Normal(Vector2 place) const;
    Vector3 On(Vector2 place) const { return {place.x, Height(place), place.y}; }
    /// Where a thing stands: on the ground, or over a pond as high as the way.
    Vector3 Deck(Vector2 place) const;
    /// How far along the way from the tee, in units.
    float Along(Vector2 place) const;
    /// Level of the water in a patch.
    float WaterLevel(const Course::Patch& patch) const;
    float SeaLevel() const { return lowest - 1.1f; }

    /// A place in the middle of a way.
    struct Sample {
        Vector2 place;
        float height, along, halfWidth;
    };
    /// From the tee towards the cup: the first way and all that go on where it ends.
    const std::vector<Sample>& Route() const { return route; }
    Vector2 LowCorner() const { return low; }
    Vector2 HighCorner() const { return high; }

private:
    float ToNearest(const char* kind, Vector2 place) const;
    struct Lie {
        float height, along;
    };
    void Join(std::vector<Sample>& way);
    Lie LieOfWays(Vector2 place) const;
    float Rolling(Vector2 place) const;

    const Course& course;
    std::vector<std::vector<Sample>> ways;
    std::vector<Sample> route;
    float cupHeight = 0, lowest = 0;
    Vector2 low, high;
};
