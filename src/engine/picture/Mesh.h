#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Matrix4.h"
#include "engine/objects/FieldValue.h"
#include "engine/storage/MeshFile.h"

/// A shape that renderers show, shared by all of them. It doesn't change once it is shown.
class Mesh : public MeshFile {
public:
    /// Another pose of the same triangles, as the way from the plain one to there.
    struct Morph {
        std::string name;
        std::vector<Vector3> positions, normals;
    };
    /// What an object outside of the mesh moves.
    struct Joint {
        std::string name;
        Matrix4 fromMesh;  // from places in the mesh to places at the joint, in the plain pose
    };
    /// The joints that hold a vertex, and how firmly; the shares add up to 1.
    struct Grip {
        std::array<uint8_t, 4> joint{};
        std::array<float, 4> share{1, 0, 0, 0};
    };

    std::vector<Morph> morphs;
    std::vector<Joint> joints;
    std::vector<Grip> grips;  // one for each vertex when there are joints

    explicit Mesh(MeshFile file);
    ~Mesh();

    /// A .mesh file of the game by its path in there, or a shape of size 1: "cube", "sphere", "cylinder", "cone", "quad" (upright, facing
    /// back) and "disc" (lying, facing up); "ring" has the joints "in" and "out", whose scales are its two radii. Null (and a log line)
    /// when there is none.
    static std::shared_ptr<const Mesh> Load(const std::string& name);
    /// Adds a pose from a mesh with the same vertices in another place; false when they don't match.
    bool AddMorph(std::string name, const MeshFile& pose);

    /// For finding triangles by their place; made when first asked for.
    const class TriangleGrid& Triangles() const;

private:
    friend class Gpu;
    struct OnGpu;
    std::unique_ptr<OnGpu> gpu;
    mutable std::unique_ptr<TriangleGrid> grid;
};

template <>
struct FieldValue<std::shared_ptr<const Mesh>> {
    static constexpr const char* expected = "the name of a mesh";
    static bool Read(const FieldSource& source, std::shared_ptr<const Mesh>& value);
};
