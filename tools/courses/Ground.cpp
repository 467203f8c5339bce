#include "Ground.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_map>

#include "Land.h"

namespace {

constexpr float cell = 0.5f;
constexpr float lip = 0.22f;                           // the darker rim of turf round a bunker
constexpr float wallFrom = 0.6f, wallTo = 2.5f;        // the rock beside a way between walls: outside of it
constexpr float cliffFrom = 0.95f;                     // the same over the sea, where it falls only slowly at first
constexpr float wallLayer = 0.62f, cliffLayer = 0.8f;  // how thick the layers of that rock are
constexpr float kerbHeight = 0.3f, kerbWidth = 0.24f, bevel = 0.05f;
constexpr float deepSea = 4.5f;  // so far outside nobody sees its bed
constexpr int aroundPatch = 20;  // corners of what follows the edge of a patch

/// Lines of the grid: close together where the ball rolls, wider and wider outside. One of them runs through the cup.
std::vector<float> GridLines(float cup, float low, float high) {
    std::vector<float> lines;
    for (float at = cup; at > low; at -= cell) lines.push_back(at);
    for (float at = cup + cell; at < high; at += cell) lines.push_back(at);
    std::ranges::sort(lines);
    std::vector<float> before;
    for (float step = cell * 1.5f, at = lines.front() - step; at > low - 85; step *= 1.35f, at -= step) before.insert(before.begin(), at);
    for (float step = cell * 1.5f, at = lines.back() + step; at < high + 85; step *= 1.35f, at += step) lines.push_back(at);
    lines.insert(lines.begin(), before.begin(), before.end());
    return lines;
}

}  // namespace

Ground::Ground(const Course& course, const Terrain& terrain) : course(course), terrain(terrain) {
    MakeGrid();
    CutRegions();
}

void Ground::MakeGrid() {
    const Vector2 low = terrain.LowCorner(), high = terrain.HighCorner();
    columns = GridLines(course.cup.x, low.x - 2.5f, high.x + 2.5f);
    rows = GridLines(course.cup.y, low.y - 2.5f, high.y + 2.5f);
    for (float z : rows)
        for (float x : columns) points.push_back({{x, z}, terrain.Height({x, z}), false});
    const auto width = uint32_t(columns.size());
    for (uint32_t row = 0; row + 1 < rows.size(); ++row) {
        for (uint32_t column = 0; column + 1 < width; ++column) {
            const uint32_t a = row * width + column, b = a + width, c = b + 1, d = a + 1;
            const Vector2 middle = (points[a].place + points[c].place) * 0.5f;
            if (std::abs(middle.x - course.cup.x) < cell && std::abs(middle.y - course.cup.y) < cell) continue;  // BuildCup fills this
            if ((row + column) % 2)
                triangles.insert(triangles.end(), {{{a, b, c}}, {{a, c, d}}});
            else
                triangles.insert(triangles.end(), {{{a, b, d}}, {{b, c, d}}});
        }
    }
}

/// Halves the cells at the edge of a patch: bunkers and ponds are small and round.
void Ground::RefineGrid(const Course::Patch& patch) {
    const float reach = std::max(patch.radii.x, patch.radii.y) + cell;
    const auto halve = [&](const std::vector<float>& lines, float Vector2::*axis) {
        for (size_t i = 0; i + 1 < lines.size(); ++i) {
            const float middle = (lines[i] + lines[i + 1]) / 2;
            if (lines[i + 1] - lines[i] > cell * 1.1f || std::abs(middle - patch.place.*axis) > reach) continue;
            std::vector<float> values;
            for (const Point& point : points) {
                const float off = point.place.*axis - middle;
                const bool near = std::abs(off) < cell && std::abs(terrain.ToPatch(patch, point.place)) < cell * 1.3f;
                values.push_back(near ? off : 0);
            }
            Split(values, true);
        }
    };
    halve(columns, &Vector2::x);
    halve(rows, &Vector2::y);
    for (Point& point : points) point.onEdge = false;
}

/// A new corner on an edge: on the ground, or on the straight edge where only the colour changes.
uint32_t Ground::Between(uint32_t a, uint32_t b, float t, bool onGround) {
    const Vector2 place = points[a].place + (points[b].place - points[a].place) * t;
    const float height = onGround ? terrain.Height(place) : points[a].height + (points[b].height - points[a].height) * t;
    points.push_back({place, height, true});
    return uint32_t(points.size() - 1);
}

/// Splits triangles so that none reaches over the zero line of a function that gives about the distance to it.
/// Corners close to the line move onto it instead of leaving a splinter.
void Ground::Cut(const Line& line) {
    std::vector<float> values;
    for (Point& point : points) {
        float& value = values.emplace_back(line(point.place));
        if (std::abs(value) > cell * 0.22f) continue;
        if (point.onEdge) {
            if (std::abs(value) < cell * 0.04f) value = 0;
            continue;
        }
        constexpr float step = 0.02f;
        const Vector2 slope{(line(point.place + Vector2{step, 0}) - value) / step, (line(point.place + Vector2{0, step}) - value) / step};
        if (slope.SquaredLength() > 0.1f) point.place -= slope * (value / slope.SquaredLength());
        point.height = terrain.Height(point.place);
        point.onEdge = true;
        value = 0;
    }
    Split(values, true);
}

/// The same on the playing field and at its ponds alone, and only for the eye: the ground keeps its shape.
void Ground::CutPaint(const Line& line, float exactness) {
    std::vector<float> values;
    for (const Point& point : points) {
        const bool near = terrain.ToPlay(point.place) < lip * 3 || terrain.ToWater(point.place) < 3;
        const float value = near ? line(point.place) : 0;
        values.push_back(std::abs(value) < exactness ? 0 : value);
    }
    Split(values, false);
}

void Ground::Split(const std::vector<float>& values, bool onGround) {
    std::unordered_map<uint64_t, uint32_t> cuts;
    const auto crossing = [&](uint32_t a, uint32_t b) {
        if (a > b) std::swap(a, b);
        const auto [found, isNew] = cuts.try_emplace(uint64_t(a) << 32 | b);
        if (isNew) found->second = Between(a, b, values[a] / (values[a] - values[b]), onGround);
        return found->second;
    };
    std::vector<Triangle> result;
    result.reserve(triangles.size());
    for (const Triangle& triangle : triangles) {
        const auto [low, high] = std::minmax({values[triangle.corners[0]], values[triangle.corners[1]], values[triangle.corners[2]]});
        if (low >= 0 || high <= 0) {
            result.push_back(triangle);
            continue;
        }
        std::vector<uint32_t> sides[2];
        for (int i = 0; i < 3; ++i) {
            const uint32_t a = triangle.corners[i], b = triangle.corners[(i + 1) % 3];
            if (values[a] <= 0) sides[0].push_back(a);
            if (values[a] >= 0) sides[1].push_back(a);
            if (values[a] * values[b] < 0) {
                const uint32_t middle = crossing(a, b);
                sides[0].push_back(middle);
                sides[1].push_back(middle);
            }
        }
        for (const auto& side : sides)
            for (size_t i = 2; i < side.size(); ++i) result.push_back({{side[0], side[i - 1], side[i]}});
    }
    triangles = std::move(result);
}

void Ground::CutRegions() {
    for (const Course::Patch& patch : course.patches)
        if (patch.kind != "slope") RefineGrid(patch);
    Cut([this](Vector2 place) { return terrain.ToPlay(place); });
    for (const Course::Patch& patch : course.patches)
        if (patch.kind != "slope") Cut([&](Vector2 place) { return terrain.ToPatch(patch, place); });
}

Vector2 Ground::Middle(const Triangle& triangle) const {
    return (points[triangle.corners[0]].place + points[triangle.corners[1]].place + points[triangle.corners[2]].place) / 3;
}

Ground::Kind Ground::KindAt(Vector2 place) const {
    if (terrain.ToWater(place) < 0) return Kind::Water;
    if (terrain.ToPlay(place) >= 0) return Kind::Around;
    if (const Course::Patch* patch = PaintedAt(place)) return patch->kind == "ice" ? Kind::Ice : Kind::Painted;
    return terrain.ToGreen(place) < 0 ? Kind::Green : Kind::Fairway;
}

const Course::Patch* Ground::PaintedAt(Vector2 place) const {
    const auto found = std::ranges::find_if(
        course.patches, [&](const Course::Patch& patch) { return patch.IsPainted() && terrain.ToPatch(patch, place) < 0; });
    return found == course.patches.end() ? nullptr : &*found;
}

Color Ground::ColorAt(Vector2 middle, Vector2 place, const Palette& colors) const {
    const Kind kind = KindAt(middle);
    if (kind == Kind::Painted) {
        const Course::Patch& patch = *PaintedAt(middle);
        return patch.color ? colors.Or(patch.kind, *patch.color) : colors[patch.kind];
    }
    // Beach outside, turf where balls roll: sand would mean something there.
    const Color rim = Color::Lerp(colors["fairway"], colors["lip"], 0.6f);
    const Color shore = Color::Lerp(rim, colors["shore"], 0.5f + terrain.ToPlay(place) * 2);
    if (kind == Kind::Water) return Color::Lerp(shore, colors["bed"], (PondLevel(place) - terrain.Height(place)) / 0.4f);
    if (kind == Kind::Ice) return colors["ice"];
    if (terrain.ToWater(middle) < lip) return shore;
    for (const Course::Patch& patch : course.patches)
        if (patch.IsPainted() && patch.kind != "ice" && kind != Kind::Around && terrain.ToPatch(patch, middle) < lip) return rim;
    if (terrain.BrookDepth(middle) > 0) return Color::Lerp(shore, colors["bed"], terrain.BrookDepth(place) * 4);
    if (kind != Kind::Around) return TurfAt(kind, middle, colors);
    const float patches =
        0.5f + 0.25f * std::sin(place.x * 0.9f) * std::sin(place.y * 0.7f + place.x * 0.3f) + 0.25f * std::sin(place.y * 0.23f);
    const Color near = Color::Lerp(colors["rough"], colors["rough-stripe"], patches);
    const Vector3 normal = terrain.Normal(place);
    const Color steep = Color::Lerp(near, colors["rock"], (0.86f - normal.y) * 5);
    return Color::Lerp(steep, colors["far"], (terrain.ToPlay(place) - 12) / 60);
}

Color Ground::TurfAt(Kind kind, Vector2 place, const Palette& colors) const {
    return TargetAt(place, colors[kind == Kind::Green ? "green" : "fairway"], colors);
}

/// The edge of a target's ring: first across it, so that it gets corners enough to look round.
void Ground::CutRing(float radius) {
    const auto beyond = [&](Vector2 place) { return Vector2::Distance(place, course.cup) - radius; };
    constexpr int across = 24;
    for (int i = 0; i < across; ++i) {
        const float round = Scalar::pi * (float(i) + 0.5f) / across;
        const Vector2 side{-std::sin(round), std::cos(round)};
        CutPaint([&](Vector2 place) { return std::abs(beyond(place)) < cell ? Vector2::Dot(place - course.cup, side) : 0; });
    }
    CutPaint(beyond, 0.003f);
}

/// The rings of a target shine through the turf.
Color Ground::TargetAt(Vector2 place, const Color& turf, const Palette& colors) const {
    const char* const paints[] = {"yellow", "red", "blue"};
    for (size_t ring = 0; ring < course.rings.size(); ++ring)
        if (Vector2::Distance(place, course.cup) < course.rings[ring])
            return Color::Lerp(turf, colors[paints[std::min(ring, std::size(paints) - 1)]], 0.75f);
    return turf;
}

void Ground::BuildLook(MeshBuilder& mesh, const Palette& colors) {
    for (const Course::Patch& patch : course.patches)
        if (patch.kind != "slope") CutPaint([&](Vector2 place) { return terrain.ToPatch(patch, place) - lip; });
    CutPaint([this](Vector2 place) { return terrain.ToGreen(place); });
    for (float inside : {0.15f, 0.35f})  // a brook's foam follows its bank
        if (HasBrook()) CutPaint([&](Vector2 place) { return terrain.ToBrook(place) + inside; });
    for (float radius : course.rings) CutRing(radius);
    if (course.round == "walls" || IsCliff()) CutLayers();

    std::map<std::tuple<uint32_t, uint8_t, uint8_t, uint8_t>, uint32_t> made;
    for (const Triangle& triangle : triangles) {
        const Vector2 middle = Middle(triangle);
        if (course.round == "sea" && terrain.ToPlay(middle) > deepSea) continue;
        const Kind kind = KindAt(middle);
        const bool ice = kind == Kind::Ice;
        const bool turf = kind == Kind::Green || kind == Kind::Fairway || (kind == Kind::Around && TheLand().isGrassy);
        mesh.Part(ice ? "ice" : "ground", ice ? "ice" : "course");
        uint32_t corners[3];
        for (int i = 0; i < 3; ++i) {
            const uint32_t point = triangle.corners[i];
            const Color plain = IsWall(middle) ? colors[LayerOf(triangle)] : ColorAt(middle, points[point].place, colors);
            const Color color = plain.WithAlpha(turf ? 1 : 0);
            const auto key = std::tuple{point, uint8_t(color.r * 255), uint8_t(color.g * 255), uint8_t(color.b * 255)};
            const auto [found, isNew] = made.try_emplace(key);
            if (isNew) found->second = mesh.Vertex(At(point), terrain.Normal(points[point].place), color);
            corners[i] = found->second;
        }
        mesh.Triangle(corners[0], corners[1], corners[2]);
    }
    mesh.Part("ground", "course");
    BuildCupTurf(mesh, TurfAt(Kind::Green, course.cup, colors));
    mesh.Part("border", "prop");
    if (course.kerb) BuildKerb(mesh, colors["kerb"], colors["kerb-top"]);
    BuildCup(mesh, colors["hole"], colors["white"]);
    BuildLip(mesh, colors["white"]);
    BuildWater(mesh, colors["water"]);
}

bool Ground::HasBrook() const {
    return std::ranges::any_of(course.patches, [](const Course::Patch& patch) { return patch.kind == "brook"; });
}

bool Ground::IsCliff() const {
    return TheLand().hasCliffs && course.round == "sea";
}

float Ground::WallFrom() const {
    return IsCliff() ? cliffFrom : wallFrom;
}

bool Ground::IsWall(Vector2 place) const {
    const float outside = terrain.ToPlay(place);
    return (course.round == "walls" || IsCliff()) && outside > WallFrom() && outside < wallTo;
}

/// Layers of rock lie nearly level.
float Ground::LayerHeight(const Point& point) const {
    return point.height / (IsCliff() ? cliffLayer : wallLayer) + 0.3f * std::sin(point.place.x * 0.31f + point.place.y * 0.17f) + 100;
}

void Ground::CutLayers() {
    for (float edge : {WallFrom(), wallTo}) {
        std::vector<float> values;
        for (const Point& point : points) values.push_back(terrain.ToPlay(point.place) - edge);
        Split(values, false);
    }
    const auto [lowest, highest] = std::ranges::minmax(points, {}, &Point::height);
    for (float level = std::floor(LayerHeight(lowest)); level <= LayerHeight(highest) + 1; ++level) {
        std::vector<float> values;
        for (const Point& point : points) {
            const float outside = terrain.ToPlay(point.place);
            values.push_back(outside > WallFrom() - 0.01f && outside < wallTo + 0.01f ? LayerHeight(point) - level : 0);
        }
        Split(values, false);
    }
}

const char* Ground::LayerOf(const Triangle& triangle) const {
    float height = 0;
    for (uint32_t corner : triangle.corners) height += LayerHeight(points[corner]) / 3;
    constexpr const char* layers[] = {"rock", "rock-light", "rock", "rock-dark", "rock", "rock-light", "rock-dark"};
    return layers[size_t(height) % std::size(layers)];
}

void Ground::BuildCollider(MeshBuilder& mesh) {
    for (const Triangle& triangle : triangles) {
        const Kind kind = KindAt(Middle(triangle));
        if (kind == Kind::Around)
            mesh.Part("around", "Untagged");
        else if (kind == Kind::Ice)
            mesh.Part("ice", "Ice");
        else
            mesh.Part("ground", "Grass");
        mesh.Triangle(At(triangle.corners[0]), At(triangle.corners[1]), At(triangle.corners[2]), Color::white);
    }
    mesh.Part("ground", "Grass");
    BuildCupTurf(mesh, Color::white);
    BuildCup(mesh, Color::white, Color::white);
    mesh.Part("kerb", "Wood");
    if (course.kerb) BuildKerb(mesh, Color::white, Color::white);
    BuildZones(mesh);
}

namespace {

/// Planks of one length and many woods: how much lighter or darker the one at this place is.
float PlankTone(float along) {
    constexpr float length = 1.15f;
    const float number = std::floor(along / length);
    const float chance = std::abs(std::sin(number * 12.9898f) * 43758.5453f);
    return (chance - std::floor(chance) - 0.5f) * 0.24f;
}

}  // namespace

/// A low border along the edge of the playing field: every edge that has play on one side only gets a piece of it.
void Ground::BuildKerb(MeshBuilder& mesh, const Color& side, const Color& top) const {
    const auto isOpen = [this](Vector2 place) {
        for (const Course::Disc& gap : course.openings)
            if (Vector2::Distance(place, gap.place) < gap.radius) return true;
        for (const Course::Patch& patch : course.patches)
            if (patch.kind == "water" && terrain.ToPatch(patch, place) < 0.4f) return true;
        return false;
    };
    const auto outwards = [this](Vector2 place) {
        constexpr float step = 0.05f;
        return Vector2{terrain.ToPlay(place + Vector2{step, 0}) - terrain.ToPlay(place - Vector2{step, 0}),
                       terrain.ToPlay(place + Vector2{0, step}) - terrain.ToPlay(place - Vector2{0, step})}
            .Normalized();
    };
    const auto piece = [&](uint32_t a, uint32_t b) {
        const Vector3 normals[] = {outwards(points[a].place), outwards(points[b].place)};
        const Vector3 out[] = {{normals[0].x, 0, normals[0].y}, {normals[1].x, 0, normals[1].y}};
        const Vector3 feet[] = {At(a), At(b)};
        const float tone = PlankTone(terrain.Along((points[a].place + points[b].place) * 0.5f));
        const auto strip = [&](float in1, float up1, float in2, float up2, float outness, float upness, const Color& plain) {
            const Color color = Color::Lerp(plain, tone > 0 ? Color::white : Color::black, std::abs(tone));
            uint32_t corners[4];
            for (int i = 0; i < 2; ++i) {
                const Vector3 normal = (out[i] * outness + Vector3{0, upness, 0}).Normalized();
                corners[i * 2] = mesh.Vertex(feet[i] + out[i] * in1 + Vector3{0, up1, 0}, normal, color);
                corners[i * 2 + 1] = mesh.Vertex(feet[i] + out[i] * in2 + Vector3{0, up2, 0}, normal, color);
            }
            mesh.Triangle(corners[0], corners[1], corners[3]);
            mesh.Triangle(corners[0], corners[3], corners[2]);
        };
        strip(0, -0.1f, 0, kerbHeight - bevel, -1, 0, side);
        strip(0, kerbHeight - bevel, bevel, kerbHeight, -1, 1, top);
        strip(bevel, kerbHeight, kerbWidth - bevel, kerbHeight, 0, 1, top);
        strip(kerbWidth - bevel, kerbHeight, kerbWidth, kerbHeight - bevel, 1, 1, top);
        strip(kerbWidth, kerbHeight - bevel, kerbWidth, -0.9f, 1, 0, side);
    };
    /// Closes the end of a border, which goes on from there to `other`.
    const auto close = [&](uint32_t end, uint32_t other) {
        const Vector2 normal = outwards(points[end].place), ahead = points[end].place - points[other].place;
        const Vector3 out{normal.x, 0, normal.y}, foot = At(end);
        const bool isRight = ahead.x * normal.y - ahead.y * normal.x > 0;
        const std::vector<Vector2> shape = {{0, -0.1f},
                                            {0, kerbHeight - bevel},
                                            {bevel, kerbHeight},
                                            {kerbWidth - bevel, kerbHeight},
                                            {kerbWidth, kerbHeight - bevel},
                                            {kerbWidth, -0.9f}};
        const auto at = [&](size_t i) { return foot + out * shape[i].x + Vector3{0, shape[i].y, 0}; };
        for (size_t i = 2; i < shape.size(); ++i) mesh.Triangle(at(0), at(isRight ? i - 1 : i), at(isRight ? i : i - 1), side);
    };
    std::map<uint32_t, std::vector<uint32_t>> neighbours;
    for (const Triangle& triangle : triangles) {
        if (terrain.ToPlay(Middle(triangle)) >= 0) continue;
        for (int i = 0; i < 3; ++i) {
            const uint32_t a = triangle.corners[i], b = triangle.corners[(i + 1) % 3];
            constexpr float onLine = 0.03f;
            if (std::abs(terrain.ToPlay(points[a].place)) > onLine || std::abs(terrain.ToPlay(points[b].place)) > onLine) continue;
            const Vector2 middle = (points[a].place + points[b].place) * 0.5f;
            if (std::abs(terrain.ToPlay(middle)) > 2 * onLine || isOpen(middle)) continue;
            const Vector2 step = points[b].place - points[a].place;
            if (std::abs(Vector2::Dot(step, outwards(middle))) > step.Length() * 0.7f) continue;  // only leads up to the edge
            piece(a, b);
            neighbours[a].push_back(b);
            neighbours[b].push_back(a);
        }
    }
    std::erase_if(neighbours, [](const auto& point) { return point.second.size() > 1; });
    const auto ahead = [this](const auto& end) { return points[end.first].place - points[end.second[0]].place; };
    for (const auto& end : neighbours) {
        const auto goesOn = [&](const auto& other) {
            const bool isNear = Vector2::Distance(points[other.first].place, points[end.first].place) < cell / 4;
            return isNear && Vector2::Dot(ahead(end), ahead(other)) < 0;
        };
        if (std::ranges::none_of(neighbours, goesOn)) close(end.first, end.second[0]);
    }
}

namespace {
constexpr int aroundCup = 24;
}

Vector3 Ground::CupCircle(int side, float radius, float depth) const {
    const float round = 2 * Scalar::pi * float(side) / aroundCup;
    return terrain.On(course.cup) + Vector3{std::cos(round) * radius, -depth, std::sin(round) * radius};
}

/// The square that the grid leaves out, with a round hole.
void Ground::BuildCupTurf(MeshBuilder& mesh, const Color& ground) const {
    const auto square = [this](int side) {  // eight corners, as the grid has them
        const int eighth = (side + 1) / 3 % 8;
        constexpr float xs[] = {1, 1, 0, -1, -1, -1, 0, 1}, zs[] = {0, 1, 1, 1, 0, -1, -1, -1};
        return terrain.On(course.cup) + Vector3{xs[eighth] * cell, 0, zs[eighth] * cell};
    };
    for (int side = 0; side < aroundCup; ++side) {
        const Vector3 a = CupCircle(side, cupRadius, 0), b = CupCircle(side + 1, cupRadius, 0);
        const Vector3 c = square(side), d = square(side + 1);
        mesh.Triangle(a, b, c, ground);
        if (!(c == d)) mesh.Triangle(b, d, c, ground);
    }
}

/// Its wall and its floor.
void Ground::BuildCup(MeshBuilder& mesh, const Color& wall, const Color& rim) const {
    constexpr float band = 0.07f;
    const Vector3 middle = CupCircle(0, 0, 0);
    const auto corner = [&](int side, float depth, const Color& color) {
        const Vector3 place = CupCircle(side, cupRadius, depth), inwards{middle.x - place.x, 0, middle.z - place.z};
        return mesh.Vertex(place, inwards.Normalized(), color);
    };
    const auto ring = [&](int side, float low, const Color& dark, float high, const Color& light) {
        const uint32_t a = corner(side, low, dark), c = corner(side + 1, high, light);
        mesh.Triangle(a, corner(side + 1, low, dark), c);
        mesh.Triangle(a, c, corner(side, high, light));
    };
    const Color shaded = Color::Lerp(rim, wall, 0.35f);
    for (int side = 0; side < aroundCup; ++side) {
        ring(side, band, shaded, 0, rim);
        ring(side, cupDepth, wall, band, Color::Lerp(rim, wall, 0.75f));
        mesh.Triangle(CupCircle(0, 0, cupDepth), CupCircle(side + 1, cupRadius, cupDepth), CupCircle(side, cupRadius, cupDepth), wall);
    }
}

/// A white ring on the turf: from afar the cup is a slit that the pole covers.
void Ground::BuildLip(MeshBuilder& mesh, const Color& paint) const {
    constexpr float width = 0.035f, lifted = 0.004f;
    for (int side = 0; side < aroundCup; ++side) {
        const Vector3 a = CupCircle(side, cupRadius, -lifted), b = CupCircle(side + 1, cupRadius, -lifted);
        const Vector3 c = CupCircle(side, cupRadius + width, -lifted), d = CupCircle(side + 1, cupRadius + width, -lifted);
        mesh.Triangle(a, b, c, paint);
        mesh.Triangle(b, d, c, paint);
    }
}

/// A place on the edge of a patch, or a little beyond it.
Vector2 Ground::Rim(const Course::Patch& patch, float round, float beyond) const {
    const Vector2 direction{std::cos(round), std::sin(round)};
    float near = 0, far = patch.radii.x + patch.radii.y + beyond;
    for (int i = 0; i < 18; ++i) {
        const float middle = (near + far) / 2;
        (terrain.ToPatch(patch, patch.place + direction * middle) < beyond ? near : far) = middle;
    }
    return patch.place + direction * near;
}

/// Of the water at a place near it. Ponds that touch flow into each other.
float Ground::PondLevel(Vector2 place) const {
    float level = 0, weights = 0;
    for (const Course::Patch& patch : course.patches) {
        if (patch.kind != "water") continue;
        const float weight = std::exp(-4 * terrain.ToPatch(patch, place)) + 1e-9f;
        level += weight * terrain.WaterLevel(patch);
        weights += weight;
    }
    return level / weights;
}

/// The surface of the ponds follows the ground's triangles, so that it knows everywhere how deep it is.
void Ground::BuildWater(MeshBuilder& mesh, const Color& color) const {
    mesh.Part("water", TheLand().water);
    std::map<uint32_t, uint32_t> made;
    for (const Triangle& triangle : triangles) {
        const bool isBrook = terrain.BrookDepth(Middle(triangle)) > 0;
        if (terrain.ToWater(Middle(triangle)) > lip && !isBrook) continue;
        uint32_t corners[3];
        for (int i = 0; i < 3; ++i) {
            const auto [found, isNew] = made.try_emplace(triangle.corners[i]);
            const Point& ground = points[triangle.corners[i]];
            // A pond lies level, a brook follows the ground. It is shallow, and still to be seen.
            constexpr float belowBank = 0.03f;
            const float level = isBrook ? ground.height + terrain.BrookDepth(ground.place) - belowBank : PondLevel(ground.place);
            const float depth = std::max(0.0f, level - ground.height) * (isBrook ? 5 : 1);
            if (isNew)
                found->second =
                    mesh.Vertex({ground.place.x, level, ground.place.y}, Vector3::up, color.WithAlpha(1 - std::exp(-2.5f * depth)));
            corners[i] = found->second;
        }
        mesh.Triangle(corners[0], corners[1], corners[2]);
    }
    if (course.round != "sea") return;
    for (size_t row = 0; row + 1 < rows.size(); row += 2) {
        for (size_t column = 0; column + 1 < columns.size(); column += 2) {
            const float x1 = columns[column], x2 = columns[std::min(column + 2, columns.size() - 1)];
            const float z1 = rows[row], z2 = rows[std::min(row + 2, rows.size() - 1)];
            if (terrain.ToPlay({(x1 + x2) / 2, (z1 + z2) / 2}) < -1.5f) continue;
            const auto at = [&](float x, float z) {
                const float deep = Scalar::Clamp01((terrain.ToPlay({x, z}) - 1) / 4);
                return mesh.Vertex({x, terrain.SeaLevel(), z}, Vector3::up, color.WithAlpha(deep));
            };
            const uint32_t a = at(x1, z1), b = at(x1, z2), c = at(x2, z2), d = at(x2, z1);
            mesh.Triangle(a, b, c);
            mesh.Triangle(a, c, d);
        }
    }
}

/// Solid shapes over the patches, numbered as they stand in the text: what a ball enters when it gets there.
void Ground::BuildZones(MeshBuilder& mesh) const {
    for (size_t number = 0; number < course.patches.size(); ++number) {
        const Course::Patch& patch = course.patches[number];
        mesh.Part("zone" + std::to_string(number), patch.tag);
        float low = 1e3f, high = -1e3f;
        for (int side = 0; side < aroundPatch; ++side) {
            const float height = terrain.Height(Rim(patch, 2 * Scalar::pi * float(side) / aroundPatch, -0.05f));
            low = std::min(low, height);
            high = std::max(high, height);
        }
        low -= 1.4f;
        high = patch.kind == "water" ? terrain.WaterLevel(patch) : high + (patch.kind == "sand" ? 0.02f : 0.25f);
        const auto at = [&](int side, float height) {
            const Vector2 place = Rim(patch, 2 * Scalar::pi * float(side) / aroundPatch, -0.05f);
            return Vector3{place.x, height, place.y};
        };
        const Vector3 top{patch.place.x, high, patch.place.y}, bottom{patch.place.x, low, patch.place.y};
        for (int side = 0; side < aroundPatch; ++side) {
            mesh.Triangle(top, at(side + 1, high), at(side, high), Color::white);
            mesh.Triangle(bottom, at(side, low), at(side + 1, low), Color::white);
            mesh.Quad(at(side, low), at(side, high), at(side + 1, high), at(side + 1, low), Color::white);
        }
    }
}
