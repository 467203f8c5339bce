#pragma once

#include "Course.h"
#include "Terrain.h"

/// How the ground was mown, raked and worn: by how much each place is lighter (up to 1) or darker (down to -1) than its colour.
class Finish {
public:
    Finish(const Course& course, const Terrain& terrain) : course(course), terrain(terrain) {}
    float At(Vector2 place) const;

private:
    float Around(Vector2 place, float outside) const;
    float Turf(Vector2 place, float outside) const;

    const Course& course;
    const Terrain& terrain;
};
