#pragma once

#include <map>
#include <string>

#include "engine/math/Quaternion.h"
#include "engine/storage/MeshFile.h"

/// Puts a mesh together, part by part, from triangles and simple solids.
class MeshBuilder {
public:
    /// What follows belongs to this part; one that was begun before goes on.
    void Part(const std::string& name, const std::string& material);

    uint32_t Vertex(const Vector3& position, const Vector3& normal, const Color& color);
    void Triangle(uint32_t a, uint32_t b, uint32_t c);
    /// Flat, facing along cross(b - a, c - a).
    void Triangle(const Vector3& a, const Vector3& b, const Vector3& c, const Color& color);
    void Quad(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d, const Color& color);

    // Solids stand where Place() says; their colours run from the bottom to the top.
    void Place(const Vector3& position, float turnDegrees = 0, float scale = 1);
    /// A point of a solid, for those that are made of single triangles.
    Vector3 Placed(const Vector3& local) const { return Out(local); }
    void Ball(const Vector3& centre, const Vector3& radii, const Color& bottom, const Color& top, float rough = 0);
    /// A cone, a tube or a cylinder, `sides` round, with a lid when the top is open.
    void Cone(const Vector3& foot, float bottomRadius, float topRadius, float height, int sides, const Color& bottom, const Color& top);
    void Box(const Vector3& centre, const Vector3& size, const Color& side, const Color& top, float tilt = 0);

    MeshFile Finish() const;

private:
    struct PartData {
        std::string name, material;
        std::vector<uint32_t> indices;
    };
    Vector3 Out(const Vector3& local) const;
    Vector3 TurnedOut(const Vector3& direction) const;

    std::vector<MeshFile::Vertex> vertices;
    std::vector<PartData> parts;
    size_t current = 0;
    Vector3 origin;
    float sine = 0, cosine = 1, scale = 1;
};
