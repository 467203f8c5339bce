#pragma once

#include <map>
#include <string>

#include "engine/math/Quaternion.h"
#include "engine/storage/MeshFile.h"

/// Puts a mesh together, part by part, from triangles and simple solids.
class MeshBuilder {
public:
    /// What is seen has rounder solids than what is hit.
    enum class For { Hit, Seen };
    MeshBuilder() = default;
    explicit MeshBuilder(For use) : use(use) {}

    /// What follows belongs to this part; one that was begun before goes on. What sways in the wind does so the more the
    /// higher it is above the place where it stands.
    void Part(const std::string& name, const std::string& material);

    static bool Sways(const std::string& material) { return material == "plant" || material == "pennant" || material == "afloat"; }

    uint32_t Vertex(const Vector3& position, const Vector3& normal, const Color& color);
    void Triangle(uint32_t a, uint32_t b, uint32_t c);
    /// Flat, facing along cross(b - a, c - a).
    void Triangle(const Vector3& a, const Vector3& b, const Vector3& c, const Color& color);
    void Quad(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d, const Color& color);

    // Solids stand where Place() says; their colours run from the bottom to the top.
    void Place(const Vector3& position, float turnDegrees = 0, float scale = 1, bool isFar = false);
    /// A point of a solid, for those that are made of single triangles.
    Vector3 Placed(const Vector3& local) const { return Out(local); }
    void Ball(const Vector3& centre, const Vector3& radii, const Color& bottom, const Color& top);
    /// A ball of leaves in bunches, dark between them.
    void Leaves(const Vector3& centre, const Vector3& radii, const Color& bottom, const Color& top);
    /// A boulder with worn edges.
    void Stone(const Vector3& centre, const Vector3& radii, const Color& bottom, const Color& top);
    /// A cone, a tube or a cylinder, `sides` round, with a lid when the top is open.
    void Cone(const Vector3& foot, float bottomRadius, float topRadius, float height, int sides, const Color& bottom, const Color& top);
    void Box(const Vector3& centre, const Vector3& size, const Color& side, const Color& top, float tilt = 0);

    MeshFile Finish() const;

private:
    struct PartData {
        std::string name, material;
        std::vector<uint32_t> indices;
    };
    /// How far the surface is out in a direction (1 for a ball), and how much light reaches it there.
    struct Surface {
        float out = 1, light = 1;
    };
    template <typename Shape>
    void Round(const Vector3& centre, const Vector3& radii, int sides, const Color& bottom, const Color& top, Shape shape);
    /// So many sides that corners don't show on its outline.
    int SidesOf(const Vector3& radii) const;
    Vector3 Out(const Vector3& local) const;
    Vector3 TurnedOut(const Vector3& direction) const;

    For use = For::Hit;
    std::vector<MeshFile::Vertex> vertices;
    std::vector<PartData> parts;
    size_t current = 0;
    Vector3 origin;
    float sine = 0, cosine = 1, scale = 1;
    bool isFar = false;  // few triangles will do
};
