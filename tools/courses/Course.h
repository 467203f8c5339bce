#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"

/// A hole as its text describes it. Its name begins with that of its land (see Land). Places are x and z in units (Vector2), y is the
/// height.
///
///     level 2                         the holes of one match lie above each other, each on a level of its own (0 if not said)
///     way 6  0 0 0  0 14 0  4 30 .5   a fairway 6 wide through points of x, z and height; several may join
///     green 4 32 4.5                  x, z, radius
///     cup 4 33
///     sand 2 20 2.5 1.8 30            x, z, two radii, turned by degrees; the same for all of assets/data/grounds/
///     brook 0 12 1 5 0                shallow water that balls roll through; it flows along its second radius
///     hill 3 12 4 .8                  x, z, radius, height (below 0: a hollow)
///     round sea                       what lies around: meadow (if not said), walls or sea
///     rings 1.5 3 6                   a target is painted round the cup, by its radii
///     kerb no                         no border, balls may run off
///     open 3 8 2                      x, z, radius: a gap in the border
///     through 3 8 2                   whoever has this on his line to the cup may play straight at it: the camera looks there
///     plants 60                       how many grow around; `rocks 10` likewise
///     thing sails 0 18 90 40          kind, x, z, turned by degrees, further numbers: see Things, Scenery, Obstacles
struct Course {
    struct Point {
        Vector2 place;
        float height;
    };
    struct Way {
        float width;
        std::vector<Point> points;
    };
    struct Disc {
        Vector2 place;
        float radius;
        float height = 0;
    };
    struct Patch {
        std::string kind;
        std::string tag;             // what the game knows its zone by
        std::optional<Color> color;  // where the land has none for this kind
        Vector2 place, radii;
        float turn = 0;  // degrees

        /// Sand and the like look like themselves; water covers the ground, and slopes are turf.
        bool IsPainted() const { return kind != "water" && kind != "brook" && kind != "slope"; }
    };
    struct Thing {
        std::string kind;
        Vector2 place;
        float turn = 0;
        std::vector<float> numbers;
    };

    std::string name, round = "meadow";
    std::vector<Way> ways;
    std::vector<Disc> greens, hills, openings, passages;
    std::vector<Patch> patches;
    std::vector<Thing> things;
    Vector2 cup;
    std::vector<float> rings;
    bool kerb = true;
    int plants = 60, rocks = 8, level = 0;

    std::set<std::string> grounds;  // the files of those that it has

    /// Throws with file and line when something can't be read. What kinds of ground there are stands in the assets folder.
    static Course Read(const std::string& path, const std::string& assets);
};
