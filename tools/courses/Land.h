#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Plants.h"

/// Something large that stands far away, all around: woods and mountains close the view.
struct Distant {
    Model model;
    int count;
    float nearest, farthest;  // from where one plays
    float smallest, largest;
    bool standsInSea = false;
};

/// Something that stands still: how it looks and, in simpler triangles, how it feels.
struct Standing {
    Model look;
    std::function<void(MeshBuilder&)> feel;
    const char* tag = "";  // of what a ball hits there; empty when it hits nothing
    bool hides = false;    // is high enough to stand between camera and ball
};

/// All that the holes of one land have in common, beside its colours (assets/courses/colors/) and its scene with sun and sounds.
struct Land {
    std::string name;
    std::vector<Growing> plants;  // one as often as it is named
    Growing low = bush;           // grows in their place where a camera may go, and behind the flag
    std::vector<Growing> smallThings;
    std::vector<Distant> backdrop;
    bool isGrassy = false;        // also where nobody plays
    const char* water = "water";  // its material; the name begins so everywhere
    bool hasCliffs = false;       // layers of rock fall down to the sea

    /// Things of its own to look at, by the names that its courses use. One with the name of a thing that all lands have (mill, bridge,
    /// pendulum's frame, bumper ...) is how that looks here; balls feel it as everywhere.
    std::map<std::string, Model> things;
    /// Things of its own that balls hit, or that reach over the way.
    std::map<std::string, Standing> buildings;
    /// How things that move look here: slider, rail, gate, pendulum, sails. Balls feel the common one, so keep to its size.
    std::map<std::string, Model> moving;
};

/// Each land has a file in lands/ and a program of its own, make_course_<name>: a change in one builds the holes of no other.
const Land& TheLand();
