#include "MeshBuilder.h"

#include <algorithm>
#include <cmath>

namespace {

/// Directions spread evenly all around.
Vector3 Spread(int i, int count, float turn) {
    constexpr float goldenTurn = 2.39996323f;
    const float y = 1 - 2 * (float(i) + 0.5f) / float(count), around = std::sqrt(1 - y * y), round = goldenTurn * float(i) + turn;
    return {around * std::cos(round), y, around * std::sin(round)};
}

}  // namespace

void MeshBuilder::Part(const std::string& name, const std::string& material) {
    const auto found = std::ranges::find_if(parts, [&](const PartData& part) { return part.name == name && part.material == material; });
    current = size_t(found - parts.begin());
    if (found == parts.end()) parts.push_back({name, material, {}});
}

uint32_t MeshBuilder::Vertex(const Vector3& position, const Vector3& normal, const Color& color) {
    const bool sways = !parts.empty() && Sways(parts[current].material);
    const Vector2 uv = sways ? Vector2{std::round((position.y - origin.y) * 16) / 16, 0} : Vector2{position.x, position.z};
    vertices.push_back({position, normal, uv, ToColor32(color)});
    return uint32_t(vertices.size() - 1);
}

void MeshBuilder::Triangle(uint32_t a, uint32_t b, uint32_t c) {
    parts[current].indices.insert(parts[current].indices.end(), {a, b, c});
}

void MeshBuilder::Triangle(const Vector3& a, const Vector3& b, const Vector3& c, const Color& color) {
    const Vector3 normal = Vector3::Cross(b - a, c - a).Normalized();
    Triangle(Vertex(a, normal, color), Vertex(b, normal, color), Vertex(c, normal, color));
}

void MeshBuilder::Quad(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d, const Color& color) {
    Triangle(a, b, c, color);
    Triangle(a, c, d, color);
}

void MeshBuilder::Place(const Vector3& position, float turnDegrees, float newScale, bool far) {
    origin = position;
    sine = std::sin(turnDegrees * Scalar::degreesToRadians);
    cosine = std::cos(turnDegrees * Scalar::degreesToRadians);
    scale = newScale;
    isFar = far;
}

Vector3 MeshBuilder::TurnedOut(const Vector3& v) const {
    return {v.x * cosine + v.z * sine, v.y, v.z * cosine - v.x * sine};
}
Vector3 MeshBuilder::Out(const Vector3& local) const {
    return origin + TurnedOut(local) * scale;
}

int MeshBuilder::SidesOf(const Vector3& radii) const {
    if (use == For::Hit || isFar) return 8;
    const float largest = std::max({radii.x, radii.y, radii.z}) * scale;
    return largest < 0.12f ? 8 : largest < 0.4f ? 12 : 16;
}

template <typename Shape>
void MeshBuilder::Round(const Vector3& centre, const Vector3& radii, int sides, const Color& bottom, const Color& top, Shape shape) {
    const int rings = sides * 5 / 8;
    const auto place = [&](const Vector3& direction) { return Vector3::Scale(direction, radii) * shape(direction).out; };
    uint32_t first = 0;
    for (int ring = 0; ring <= rings; ++ring) {
        const float up = Scalar::pi * (float(ring) / float(rings) - 0.5f);
        for (int side = 0; side < sides; ++side) {
            const float round = 2 * Scalar::pi * (float(side) + (ring % 2 ? 0.5f : 0)) / float(sides);
            const Vector3 direction{std::cos(up) * std::cos(round), std::sin(up), std::cos(up) * std::sin(round)};
            const Vector3 east{-std::sin(round), 0, std::cos(round)}, north = Vector3::Cross(direction, east);
            constexpr float near = 0.12f;  // by which the surface is felt for its slope
            const Vector3 normal =
                Vector3::Cross(place((direction + east * near).Normalized()) - place((direction - east * near).Normalized()),
                               place((direction + north * near).Normalized()) - place((direction - north * near).Normalized()));
            const Color color = Color::Lerp(bottom, top, 0.5f + 0.5f * direction.y);
            const float light = shape(direction).light;
            const uint32_t vertex = Vertex(Out(centre + place(direction)), TurnedOut(normal.Normalized()),
                                           {color.r * light, color.g * light, color.b * light, color.a});
            if (ring == 0 && side == 0) first = vertex;
        }
    }
    for (int ring = 0; ring < rings; ++ring) {
        for (int side = 0; side < sides; ++side) {
            const uint32_t next = uint32_t((side + 1) % sides);
            const uint32_t low = first + uint32_t(ring * sides), high = low + uint32_t(sides);
            const uint32_t a = low + uint32_t(side), b = low + next, c = high + uint32_t(side), d = high + next;
            if (ring % 2) {  // odd rings stand half a side further
                Triangle(a, c, d);
                Triangle(a, d, b);
            } else {
                Triangle(a, c, b);
                Triangle(b, c, d);
            }
        }
    }
}

void MeshBuilder::Ball(const Vector3& centre, const Vector3& radii, const Color& bottom, const Color& top) {
    Round(centre, radii, SidesOf(radii), bottom, top, [](const Vector3&) { return Surface{}; });
}

void MeshBuilder::Leaves(const Vector3& centre, const Vector3& radii, const Color& bottom, const Color& top) {
    const auto surface = [&](const Vector3& direction) {
        constexpr int bunches = 12;
        float nearest = -1;
        for (int bunch = 0; bunch < bunches; ++bunch)
            nearest = std::max(nearest, Vector3::Dot(direction, Spread(bunch, bunches, centre.x * 7 + centre.z * 3)));
        const float middle = Scalar::Clamp01((nearest - 0.84f) / 0.16f);  // 0 between the bunches
        return Surface{0.91f + 0.15f * middle, 0.8f + 0.25f * middle};
    };
    Round(centre, radii, SidesOf(radii), bottom, top, surface);
}

void MeshBuilder::Stone(const Vector3& centre, const Vector3& radii, const Color& bottom, const Color& top) {
    const auto surface = [&](const Vector3& direction) {
        constexpr int cuts = 11;
        float out = 1.12f;
        for (int cut = 0; cut < cuts; ++cut) {
            const float towards = Vector3::Dot(direction, Spread(cut, cuts, centre.x * 5 + centre.z * 9));
            if (towards > 0.3f) out = std::min(out, (0.82f + 0.05f * float(cut * 3 % 4)) / towards);
        }
        return Surface{out, 1};
    };
    Round(centre, radii, SidesOf(radii), bottom, top, surface);
}

void MeshBuilder::Cone(const Vector3& foot, float bottomRadius, float topRadius, float height, int sides, const Color& bottom,
                       const Color& top) {
    const float slope = (bottomRadius - topRadius) / height;
    const auto corner = [&](int side, bool high) {
        const float round = 2 * Scalar::pi * float(side) / float(sides);
        const Vector3 out{std::cos(round), 0, std::sin(round)};
        const Vector3 place = foot + out * (high ? topRadius : bottomRadius) + Vector3{0, high ? height : 0, 0};
        return Vertex(Out(place), TurnedOut((out + Vector3{0, slope, 0}).Normalized()), high ? top : bottom);
    };
    for (int side = 0; side < sides; ++side) {
        const uint32_t a = corner(side, false), b = corner(side, true), c = corner(side + 1, true), d = corner(side + 1, false);
        Triangle(a, b, c);
        Triangle(a, c, d);
    }
    if (topRadius <= 0) return;
    const uint32_t middle = Vertex(Out(foot + Vector3{0, height, 0}), Vector3::up, top);
    for (int side = 0; side < sides; ++side) {
        const uint32_t a = corner(side, true), b = corner(side + 1, true);
        vertices[a].normal = vertices[b].normal = Vector3::up;
        Triangle(middle, b, a);
    }
}

void MeshBuilder::Box(const Vector3& centre, const Vector3& size, const Color& side, const Color& top, float tilt) {
    const float s = std::sin(tilt * Scalar::degreesToRadians), c = std::cos(tilt * Scalar::degreesToRadians);
    const auto corner = [&](int x, int y, int z) {
        const Vector3 half{size.x / 2 * float(x), size.y / 2 * float(y), size.z / 2 * float(z)};
        return Out(centre + Vector3{half.x * c - half.y * s, half.x * s + half.y * c, half.z});
    };
    Quad(corner(-1, 1, -1), corner(-1, 1, 1), corner(1, 1, 1), corner(1, 1, -1), top);
    Quad(corner(-1, -1, -1), corner(1, -1, -1), corner(1, -1, 1), corner(-1, -1, 1), side);
    Quad(corner(-1, -1, -1), corner(-1, 1, -1), corner(1, 1, -1), corner(1, -1, -1), side);
    Quad(corner(1, -1, 1), corner(1, 1, 1), corner(-1, 1, 1), corner(-1, -1, 1), side);
    Quad(corner(-1, -1, 1), corner(-1, 1, 1), corner(-1, 1, -1), corner(-1, -1, -1), side);
    Quad(corner(1, -1, -1), corner(1, 1, -1), corner(1, 1, 1), corner(1, -1, 1), side);
}

MeshFile MeshBuilder::Finish() const {
    MeshFile mesh;
    mesh.vertices = vertices;
    mesh.Measure();
    for (const PartData& part : parts) {
        if (part.indices.empty()) continue;
        mesh.parts.push_back({part.name, part.material, uint32_t(mesh.indices.size()), uint32_t(part.indices.size())});
        mesh.indices.insert(mesh.indices.end(), part.indices.begin(), part.indices.end());
    }
    return mesh;
}
