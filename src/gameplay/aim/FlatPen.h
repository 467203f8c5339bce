#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/picture/FlatBatch.h"

class Camera;

/// Draws shapes with soft edges on a plane, as triangles of a FlatRenderer. Lengths are in the units of the plane: pixels in front of the
/// camera, or metres on the grass.
class FlatPen {
public:
    struct Paper {
        Vector3 origin, right, up;  // what one unit to the right and one upwards are in the world
        float softness = 1;         // how far an edge fades
    };
    /// As large as the screen, one unit before the camera: places are pixels.
    static Paper BeforeCamera(const Camera& eye, float softness);

    struct Point {
        Vector2 place;
        float halfWidth;
        Color color;
    };

    FlatPen(std::vector<FlatVertex>& vertices, std::vector<uint32_t>& indices, const Paper& paper)
        : vertices(vertices), indices(indices), paper(paper) {}

    /// A band along the points; corners are joined.
    void Stroke(std::span<const Point> path);
    void Disc(Vector2 center, float radius, const Color& color);
    /// From one angle to the other, in degrees, clockwise from the top.
    void Arc(Vector2 center, float radius, float halfWidth, const Color& color, float from = 0, float to = 360);

private:
    uint32_t Add(Vector2 place, const Color& color);
    void Join(uint32_t a, uint32_t b, uint32_t c, uint32_t d);

    std::vector<FlatVertex>& vertices;
    std::vector<uint32_t>& indices;
    Paper paper;
};
