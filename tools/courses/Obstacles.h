#pragma once

#include <string>
#include <vector>

#include "Terrain.h"

/// A kind of thing that moves or pushes balls.
struct Obstacle {
    float hub;              // the height of the point that it turns about
    const char* component;  // moves what a ball hits; null when nothing of it moves
    Vector3 sweep;          // the box in which no ball may come to rest; zero for none
    Vector3 sweepMiddle;
    bool hasEffects;          // there is a layout course_<kind>_look
    const char* shadow = "";  // fields of the ShadowMapCamera that throws its shadow
    bool isFelt = true;       // else no ball meets it, and it stands on the bed of the sea
};

/// Null for a thing that only stands there.
const Obstacle* FindObstacle(const Course::Thing& thing);

/// The lines of a scene that show the moving things of a course, on the ground of the land.
std::vector<std::string> ObstaclesSeen(const Course& course, const Terrain& terrain);
/// The lines that move them and push balls, on the level of the hole.
std::vector<std::string> ObstaclesFelt(const Course& course, const Terrain& terrain);
