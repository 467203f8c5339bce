#include "engine/picture/Shapes.h"

#include <cmath>

#include "engine/picture/Mesh.h"

namespace {

constexpr int segments = 32;

struct Turn {
    float sine, cosine;
    explicit Turn(int step, int steps = segments) : Turn(2 * Scalar::pi * static_cast<float>(step) / static_cast<float>(steps)) {}
    explicit Turn(float angle) : sine(std::sin(angle)), cosine(std::cos(angle)) {}
};

/// Builds up a shape face by face.
class Builder {
public:
    uint32_t Add(const Vector3& position, const Vector3& normal, Vector2 uv) {
        file.vertices.push_back({position, normal, uv, {}});
        return static_cast<uint32_t>(file.vertices.size()) - 1;
    }
    void Triangle(uint32_t a, uint32_t b, uint32_t c) { file.indices.insert(file.indices.end(), {a, b, c}); }
    /// Corners in turn around the face.
    void Quad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) { Triangle(a, b, c), Triangle(a, c, d); }

    /// A flat face of size 1 by 1; right x up points away from the side it is seen from.
    void Square(const Vector3& center, const Vector3& right, const Vector3& up) {
        Vector3 normal = Vector3::Cross(up, right);
        auto corner = [&](float x, float y) { return Add(center + right * x + up * y, normal, {x + 0.5f, 0.5f - y}); };
        uint32_t a = corner(-0.5f, -0.5f), b = corner(-0.5f, 0.5f), c = corner(0.5f, 0.5f), d = corner(0.5f, -0.5f);
        Quad(a, b, c, d);
    }

    /// A round plate that faces up or down.
    void Disc(float height, float facing) {
        uint32_t middle = Add({0, height, 0}, {0, facing, 0}, {0.5f, 0.5f});
        for (int i = 0; i <= segments; i++) {
            Turn turn(i);
            uint32_t rim =
                Add({turn.sine * 0.5f, height, turn.cosine * 0.5f}, {0, facing, 0}, {0.5f + turn.sine * 0.5f, 0.5f - turn.cosine * 0.5f});
            if (i == 0) continue;
            if (facing > 0)
                Triangle(middle, rim - 1, rim);
            else
                Triangle(middle, rim, rim - 1);
        }
    }

    /// The side of a body that is round about the y axis.
    void Mantle(float lowRadius, float highRadius) {
        float slope = lowRadius - highRadius;
        for (int i = 0; i <= segments; i++) {
            Turn turn(i);
            float u = static_cast<float>(i) / segments;
            Vector3 normal = Vector3(turn.sine, slope, turn.cosine).Normalized();
            uint32_t low = Add({turn.sine * lowRadius, -0.5f, turn.cosine * lowRadius}, normal, {u, 1});
            Add({turn.sine * highRadius, 0.5f, turn.cosine * highRadius}, normal, {u, 0});
            if (i > 0) Quad(low, low + 1, low - 1, low - 2);
        }
    }

    void Sphere() {
        constexpr int rows = segments / 2;
        for (int row = 0; row <= rows; row++)
            for (int i = 0; i <= segments; i++) {
                Turn turn(i), tilt(Scalar::pi * static_cast<float>(row) / rows);
                Vector3 normal{tilt.sine * turn.sine, tilt.cosine, tilt.sine * turn.cosine};
                uint32_t at = Add(normal * 0.5f, normal, {static_cast<float>(i) / segments, static_cast<float>(row) / rows});
                if (row > 0 && i > 0) Quad(at, at - segments - 1, at - segments - 2, at - 1);
            }
    }

    std::unique_ptr<Mesh> Finish() {
        file.parts.push_back({"", "", 0, static_cast<uint32_t>(file.indices.size())});
        file.Measure();
        return std::make_unique<Mesh>(std::move(file));
    }

private:
    MeshFile file;
};

/// Both edges lie on the circle of radius 1: what pulls them apart are the joints.
std::unique_ptr<Mesh> MakeRing() {
    Builder builder;
    constexpr int steps = segments * 2;
    for (int i = 0; i <= steps; i++) {
        Turn turn(i, steps);
        Vector3 at{turn.sine, 0, turn.cosine};
        uint32_t inner = builder.Add(at, Vector3::up, {static_cast<float>(i) / steps, 1});
        builder.Add(at, Vector3::up, {static_cast<float>(i) / steps, 0});
        if (i > 0) builder.Quad(inner - 2, inner - 1, inner + 1, inner);
    }
    std::unique_ptr<Mesh> ring = builder.Finish();
    ring->joints = {{"in", {}}, {"out", {}}};
    for (size_t i = 0; i < ring->vertices.size(); i++) ring->grips.push_back({{static_cast<uint8_t>(i % 2)}, {1, 0, 0, 0}});
    return ring;
}

}  // namespace

std::unique_ptr<Mesh> MakeShape(std::string_view name) {
    Builder builder;
    if (name == "ring") return MakeRing();
    if (name == "sphere") {
        builder.Sphere();
    } else if (name == "quad") {
        builder.Square({}, Vector3::right, Vector3::up);
    } else if (name == "disc") {
        builder.Disc(0, 1);
    } else if (name == "cylinder") {
        builder.Mantle(0.5f, 0.5f);
        builder.Disc(0.5f, 1);
        builder.Disc(-0.5f, -1);
    } else if (name == "cone") {
        builder.Mantle(0.5f, 0);
        builder.Disc(-0.5f, -1);
    } else if (name == "cube") {
        const Vector3 x = Vector3::right, y = Vector3::up, z = Vector3::forward;
        builder.Square(z * -0.5f, x, y);
        builder.Square(z * 0.5f, -x, y);
        builder.Square(x * 0.5f, z, y);
        builder.Square(x * -0.5f, -z, y);
        builder.Square(y * 0.5f, x, z);
        builder.Square(y * -0.5f, x, -z);
    } else {
        return nullptr;
    }
    return builder.Finish();
}
