#pragma once

#include <array>

#include "engine/picture/Image.h"
#include "engine/storage/MeshFile.h"

/// How much of the sun and of the sky reaches each place of a course. Nothing of it moves, so this is found out once, when it is built.
///
/// The ground gets a picture: sun in red, sky in green, its finish in blue; its vertices' uv become places on it. All else has it in its
/// vertices: the sun as their opacity, the sky in their colour.
class Light {
public:
    /// The lines are those of the ground's grid: every cell gets its share of the picture.
    Light(const Vector3& toSun, const std::vector<float>& columns, const std::vector<float>& rows);

    Image Shine(MeshFile& mesh, const class Finish& finish) const;

private:
    void ShineOn(MeshFile::Vertex& vertex, const class Rays& rays) const;
    void Paint(Image& picture, const Rays& rays, const Finish& finish, const std::array<const MeshFile::Vertex*, 3>& corners) const;

    /// Places on one side of the picture, by the lines of the grid.
    struct Ruler {
        std::vector<float> lines, points;

        explicit Ruler(const std::vector<float>& lines);
        int Length() const { return int(points.back()); }
        float PointOf(float place) const;
    };
    Vector3 toSun;
    Ruler across, along;
};
