#include "Light.h"

#include <algorithm>
#include <cmath>

#include "Finish.h"
#include "MeshBuilder.h"
#include "Rays.h"
#include "engine/math/Scalar.h"

namespace {

constexpr float pointsPerUnit = 10, mostPointsPerCell = 14;
constexpr float lift = 0.04f;       // off the surface, so that it doesn't shade itself; kerbs have pieces that lie 0.02 apart
constexpr float skyReach = 5;       // what is farther away takes no light of the sky
constexpr float sunWidth = 0.035f;  // half of it, seen from one unit away: larger than the real one, for soft edges
constexpr float leastSun = 0.2f, leastSky = 0.4f;  // nothing is ever black
constexpr int sunRays = 16, skyRays = 32;
constexpr float goldenTurn = 2.39996323f;
const Vector3 upwards = Vector3{0.001f, 1, 0.001f}.Normalized();  // a little aslant: an edge is hard to hit

/// Directions spread evenly over a disc of this width.
Vector2 OnDisc(int i, int count, float turn) {
    const float away = std::sqrt((float(i) + 0.5f) / float(count)), round = goldenTurn * float(i) + turn;
    return {away * std::cos(round), away * std::sin(round)};
}

class Place {
public:
    Place(const Vector3& at, const Vector3& up) : at(at + up * lift), up(up) {
        side = Vector3::Cross(std::abs(up.y) < 0.9f ? Vector3::up : Vector3::right, up).Normalized();
        ahead = Vector3::Cross(up, side);
    }
    /// Of all of the sun, on all of a small patch: so edges come out soft.
    float Sun(const Rays& rays, const Vector3& toSun, float patch) const {
        const Vector3 across = Vector3::Cross(Vector3::up, toSun).Normalized(), over = Vector3::Cross(toSun, across);
        float free = 0;
        int count = 0;
        while (count < sunRays) {
            const Vector2 on = OnDisc(count * 7 % sunRays, sunRays, 1) * patch, off = OnDisc(count * 5 % sunRays, sunRays, 0) * sunWidth;
            free += !rays.Meets(at + side * on.x + ahead * on.y, (toSun + across * off.x + over * off.y).Normalized(), 100);
            if (++count == 8 && (free == 0 || free == 8)) break;  // the first ones agree
        }
        return leastSun + (1 - leastSun) * free / float(count);
    }
    /// Of the upper half alone: what lies below gives back light, and the ambient light knows of it.
    float Sky(const Rays& rays, float turn) const {
        float free = 1e-3f, all = 1e-3f;
        for (int i = 0; i < skyRays; ++i) {
            const Vector2 off = OnDisc(i, skyRays, turn);
            const Vector3 direction = side * off.x + ahead * off.y + up * std::sqrt(std::max(0.0f, 1 - off.SquaredLength()));
            const float weight = std::min(direction.y + 0.1f, 0.3f);
            if (weight <= 0) continue;
            all += weight;
            if (!rays.Meets(at, direction, skyReach)) free += weight;
        }
        return leastSky + (1 - leastSky) * free / all;
    }

private:
    Vector3 at, up, side, ahead;
};

uint8_t Byte(float share) {
    return uint8_t(std::lround(Scalar::Clamp01(share) * 255));
}

/// Every fourth point knows of the sky, each looked at other parts of it: together they saw all.
void SmoothSky(Image& picture) {
    for (const bool isAcross : {true, false}) {
        const Image before = picture;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) {
                int sum = 0, count = 0;
                for (int step = -1; step <= 2; ++step) {
                    const int column = x + (isAcross ? step : 0), row = y + (isAcross ? 0 : step);
                    if (column < 0 || row < 0 || column >= picture.width || row >= picture.height || !before.At(column, row).g) continue;
                    sum += before.At(column, row).g;
                    ++count;
                }
                picture.At(x, y).g = uint8_t(sum / std::max(count, 1));
            }
    }
}

/// Points that nothing told of (the cup, the feet of things) become like those beside them.
void Spread(Image& picture) {
    for (int left = 1; left > 0;) {
        left = 0;
        const Image before = picture;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) {
                if (before.At(x, y).a && before.At(x, y).g) continue;
                int sun = 0, sky = 0, finish = 0, count = 0;
                for (int row = std::max(0, y - 1); row <= std::min(y + 1, picture.height - 1); ++row)
                    for (int column = std::max(0, x - 1); column <= std::min(x + 1, picture.width - 1); ++column)
                        if (const Color32& near = before.At(column, row); near.a && near.g) {
                            sun += near.r;
                            sky += near.g;
                            finish += near.b;
                            ++count;
                        }
                if (count > 0) picture.At(x, y) = {uint8_t(sun / count), uint8_t(sky / count), uint8_t(finish / count), 255};
                ++left;
            }
        if (left == picture.width * picture.height) return;  // there is nothing to take from
    }
}

/// A kerb's shadow is hardly wider than a point: without this it would be a row of dashes.
void SoftenSun(Image& picture) {
    for (const bool isAcross : {true, false}) {
        const Image before = picture;
        for (int y = 1; y + 1 < picture.height; ++y)
            for (int x = 1; x + 1 < picture.width; ++x) {
                const Color32 &last = isAcross ? before.At(x - 1, y) : before.At(x, y - 1),
                              &next = isAcross ? before.At(x + 1, y) : before.At(x, y + 1);
                picture.At(x, y).r = uint8_t((last.r + 2 * before.At(x, y).r + next.r + 2) / 4);
            }
    }
}

bool IsGround(const MeshFile::Part& part) {
    return part.material == "course" || part.material == "ice";
}

}  // namespace

Light::Ruler::Ruler(const std::vector<float>& lines) : lines(lines), points{0} {
    for (size_t i = 0; i + 1 < lines.size(); ++i)
        points.push_back(points.back() + std::round(std::min((lines[i + 1] - lines[i]) * pointsPerUnit, mostPointsPerCell)));
}

float Light::Ruler::PointOf(float place) const {
    const size_t next =
        size_t(std::clamp<ptrdiff_t>(std::ranges::upper_bound(lines, place) - lines.begin(), 1, ptrdiff_t(lines.size()) - 1));
    const float share = (place - lines[next - 1]) / (lines[next] - lines[next - 1]);
    return points[next - 1] + (points[next] - points[next - 1]) * share;
}

Light::Light(const Vector3& toSun, const std::vector<float>& columns, const std::vector<float>& rows)
    : toSun(toSun), across(columns), along(rows) {}

Image Light::Shine(MeshFile& mesh, const Finish& finish) const {
    const Rays rays(mesh);
    Image picture(across.Length(), along.Length());
    std::vector<bool> isDone(mesh.vertices.size());
    for (const MeshFile::Part& part : mesh.parts) {
        if (part.material.starts_with("water")) continue;
        for (uint32_t i = part.firstIndex; i < part.firstIndex + part.indexCount; ++i) {
            MeshFile::Vertex& vertex = mesh.vertices[mesh.indices[i]];
            if (isDone[mesh.indices[i]]) continue;
            isDone[mesh.indices[i]] = true;
            if (IsGround(part))
                vertex.uv = {across.PointOf(vertex.position.x) / float(picture.width),
                             along.PointOf(vertex.position.z) / float(picture.height)};
            else
                ShineOn(vertex, rays);
            if (!IsGround(part) && !MeshBuilder::Sways(part.material)) vertex.uv = {};  // nobody reads it
        }
    }
    for (const MeshFile::Part& part : mesh.parts)
        for (uint32_t i = part.firstIndex; IsGround(part) && i < part.firstIndex + part.indexCount; i += 3)
            Paint(picture, rays, finish,
                  {&mesh.vertices[mesh.indices[i]], &mesh.vertices[mesh.indices[i + 1]], &mesh.vertices[mesh.indices[i + 2]]});
    SmoothSky(picture);
    Spread(picture);
    SoftenSun(picture);
    return picture;
}

void Light::ShineOn(MeshFile::Vertex& vertex, const Rays& rays) const {
    constexpr float buried = 0.4f;  // the foot of a kerb or a trunk: as light as the ground above it
    const float out = rays.WayOut(vertex.position + vertex.normal * lift, upwards, buried);
    const Place place(vertex.position + Vector3::up * (out > 0 ? out + lift : 0), vertex.normal);
    const float sky = Scalar::Lerp(place.Sky(rays, 0), 1, 0.45f);  // dims their sun as well
    for (uint8_t Color32::*color : {&Color32::r, &Color32::g, &Color32::b}) vertex.color.*color = uint8_t(float(vertex.color.*color) * sky);
    vertex.color.a = Byte(place.Sun(rays, toSun, 0));
}

/// The points of the picture whose middle lies in a triangle of the ground.
void Light::Paint(Image& picture, const Rays& rays, const Finish& finish, const std::array<const MeshFile::Vertex*, 3>& corners) const {
    const auto at = [&](size_t i) { return Vector2{corners[i]->uv.x * float(picture.width), corners[i]->uv.y * float(picture.height)}; };
    const Vector2 a = at(0), b = at(1) - a, c = at(2) - a;
    const float area = b.x * c.y - b.y * c.x;
    if (std::abs(area) < 1e-6f) return;
    const auto [left, right] = std::minmax({a.x, at(1).x, at(2).x});
    const auto [top, bottom] = std::minmax({a.y, at(1).y, at(2).y});
    for (int y = std::max(0, int(top)); y < std::min(picture.height, int(bottom) + 1); ++y)
        for (int x = std::max(0, int(left)); x < std::min(picture.width, int(right) + 1); ++x) {
            const Vector2 point = Vector2{float(x) + 0.5f, float(y) + 0.5f} - a;
            const float u = (point.x * c.y - point.y * c.x) / area, v = (b.x * point.y - b.y * point.x) / area;
            if (u < 0 || v < 0 || u + v > 1 || picture.At(x, y).a) continue;
            const auto mix = [&](Vector3 MeshFile::Vertex::*value) {
                return corners[0]->*value * (1 - u - v) + corners[1]->*value * u + corners[2]->*value * v;
            };
            const Vector3 spot = mix(&MeshFile::Vertex::position);
            if (rays.WayOut(spot + Vector3::up * lift, upwards, 1) > 0) continue;  // under a kerb or a rock
            const Place place(spot, mix(&MeshFile::Vertex::normal).Normalized());
            const bool seesSky = x % 2 == 0 && y % 2 == 0;
            picture.At(x, y) = {Byte(place.Sun(rays, toSun, 1 / pointsPerUnit)),
                                seesSky ? Byte(place.Sky(rays, float(x % 4 + y % 4 / 2) * 0.6f)) : uint8_t(0),
                                Byte(0.5f + 0.5f * finish.At({spot.x, spot.z})), 255};
        }
}
