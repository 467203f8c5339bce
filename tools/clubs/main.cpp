// Makes the clubs that stand beside the balls: make_clubs <folder of heads> <output folder>
//
// A head wears its drawing (heads.py) in front and behind, and is puffed up in between: thickest far from its outline. Its shaft leans as
// in the drawings. The origin is where the head touches the ground; it strikes forward, along z.

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <exception>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>
#include <tuple>

#include "../courses/MeshBuilder.h"
#include "engine/picture/Image.h"
#include "engine/storage/Files.h"

namespace {

constexpr float headPixels = 192, headSize = 0.34f;  // the widest heads, in their drawings and on the course
// Units per pixel, about 0.00177, so 192 pixels become 0.34 units. Place multiplies by it and Uv
// divides by it.
constexpr float scale = headSize / headPixels;
// largestCell must be cell times a power of two: Divide halves 48 to 24, 12 and 6, and stops only
// when it meets cell exactly.
constexpr int cell = 6, largestCell = 48;            // pixels between two vertices, at the outline and where nothing happens
constexpr float sameDepth = 0.002f;                  // units that nobody sees
constexpr float solid = 0.75f;                       // opacity; what is fainter is only light
constexpr float thickness = 0.045f, roundedBy = 24;  // half of it, in units; how far from the outline it is reached, in pixels
const Vector2 joint{128, 184};                       // where shaft and head meet, in pixels
// About (0.48, 0.88, 0) once normalized. It has no z, which lets Tube take z as one of the two
// directions across it.
const Vector3 along = Vector3{44, 81, 0}.Normalized();
constexpr float shaftLength = 0.62f, gripLength = 0.26f, shaftRadius = 0.011f, gripRadius = 0.02f;

// Turns an empty result into an exception, so callers needn't test for it; main prints the message
// and returns 1.
std::string Read(const std::string& path) {
    std::optional<std::string> bytes = Files::Read(path);
    if (!bytes) throw std::runtime_error("can't read " + path);
    return *bytes;
}

// Measures one drawing when it is made, then turns it into a mesh. The points it remembers are
// indices into the mesh given to Build, so a Head belongs to a single mesh.
class Head {
public:
    explicit Head(Image drawing) : image(std::move(drawing)) {
        // MeasureDistances writes by index, so the full size must be there first.
        distance.assign(image.pixels.size(), 0);
        MeasureDistances();
        // y grows downwards in a picture, so the greatest y with a solid pixel is the bottom of
        // the head. Without such a pixel it stays 0.
        for (int y = 0; y < image.height; ++y)
            for (int x = 0; x < image.width; ++x)
                if (Cover(x, y) >= solid) lowest = std::max(lowest, y);
    }

    void Build(MeshBuilder& mesh) {
        std::vector<Cell> cells;
        for (int y = 0; y < image.height; y += largestCell)
            for (int x = 0; x < image.width; x += largestCell) Divide({x, y, largestCell}, cells);
        // The corners of all cells must be known before the first one is built, because BuildLarge
        // looks up those of its neighbours.
        for (const Cell& each : cells)
            for (const Corner& corner : CornersOf(each)) corners.insert({corner.x, corner.y});
        for (const float side : {-1.0f, 1.0f})
            for (const Cell& each : cells) each.size == cell ? BuildCell(mesh, each, side) : BuildLarge(mesh, each, side);
    }
    /// The ground is at 0.
    Vector3 Place(float x, float y, float depth = 0) const {
        // Mirrors y, as pictures count downwards and the course upwards. A pixel 46 rows above the
        // lowest one lands about 0.081 high, and the column of the joint is at x = 0.
        return {(x - joint.x) * scale, (static_cast<float>(lowest) - y) * scale, depth};
    }

    /// Of the drawing, for a vertex in its place.
    Vector2 Uv(const Vector3& place) const {
        // Undoes Place and adds half a pixel to hit the pixel's middle: x = 0 gives 128.5 / width.
        // Depth plays no part, so front and back wear the same pixels.
        return {(place.x / scale + joint.x + 0.5f) / static_cast<float>(image.width),
                (static_cast<float>(lowest) - place.y / scale + 0.5f) / static_cast<float>(image.height)};
    }
    /// The drawing on ink: nothing else shines through at its edges.
    Image OnInk() const {
        constexpr Color32 ink{23, 50, 77, 255};
        Image picture = image;
        for (Color32& pixel : picture.pixels) {
            // Reads the pixel's old opacity by reference. That works because the whole new colour
            // is mixed before it is assigned. At opacity 128, a channel of 255 over 23 becomes
            // (32640 + 2921) / 255 = 139.
            const auto mix = [&](int color, int below) { return static_cast<uint8_t>((color * pixel.a + below * (255 - pixel.a)) / 255); };
            pixel = {mix(pixel.r, ink.r), mix(pixel.g, ink.g), mix(pixel.b, ink.b), 255};
        }
        return picture;
    }

private:
    struct Corner {
        float x = 0, y = 0;
    };
    struct Cell {
        int x = 0, y = 0, size = 0;
    };
    // Goes round from the top left over the top right and bottom right to the bottom left. IsPlain
    // picks its ends by this order, and the winding of the triangles follows from it.
    static std::array<Corner, 4> CornersOf(const Cell& at) {
        const auto left = static_cast<float>(at.x), top = static_cast<float>(at.y), size = static_cast<float>(at.size);
        return {{{left, top}, {left + size, top}, {left + size, top + size}, {left, top + size}}};
    }

    // From 0 to 1. Callers keep x and y within the picture.
    float Cover(int x, int y) const { return static_cast<float>(image.At(x, y).a) / 255; }
    float Cover(const Corner& corner) const { return Cover(static_cast<int>(corner.x), static_cast<int>(corner.y)); }

    /// Of each pixel from the outline, good enough for a soft shape.
    void MeasureDistances() {
        // Two sweeps carry the distance from pixel to pixel: the first brings it from the left and
        // above, the second from the right and below. A long strip five pixels wide ends up as 1,
        // 2, 3, 2, 1 across.
        const int width = image.width, height = image.height;
        const auto at = [&](int x, int y) -> float& { return distance[static_cast<size_t>(y * width + x)]; };
        // Beyond the picture the distance counts as 0, so a head that touches the border is
        // rounded there too.
        const auto from = [&](int x, int y, int dx, int dy, float step) {
            const int nx = x + dx, ny = y + dy;
            return nx < 0 || ny < 0 || nx >= width || ny >= height ? step : at(nx, ny) + step;
        };
        constexpr float diagonal = 1.414f;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                at(x, y) =
                    Cover(x, y) < solid
                        ? 0
                        : std::min({from(x, y, -1, 0, 1), from(x, y, 0, -1, 1), from(x, y, -1, -1, diagonal), from(x, y, 1, -1, diagonal)});
        // Must run backwards, so that the neighbours it reads are finished. It keeps the smaller
        // value, and pixels outside the head stay 0.
        for (int y = height - 1; y >= 0; --y)
            for (int x = width - 1; x >= 0; --x)
                at(x, y) =
                    std::min({at(x, y), from(x, y, 1, 0, 1), from(x, y, 0, 1, 1), from(x, y, 1, 1, diagonal), from(x, y, -1, 1, diagonal)});
    }

    // Follows a quarter of a circle, steep at the outline and flat from 24 pixels inwards.
    // Halfway, at 12 pixels, it is already 0.045 * sqrt(0.75) = 0.039. Fractions of a pixel are
    // cut off.
    float Depth(const Corner& corner) const {
        const float inside = std::min(
            distance[static_cast<size_t>(static_cast<int>(corner.y) * image.width + static_cast<int>(corner.x))] / roundedBy, 1.0f);
        return thickness * std::sqrt(1 - (1 - inside) * (1 - inside));
    }

    /// Into cells as large as the drawing allows.
    void Divide(const Cell& whole, std::vector<Cell>& cells) const {
        const bool isInside = whole.x + whole.size < image.width && whole.y + whole.size < image.height;
        // The order of the tests matters: IsPlain reads the far corners, which are pixels only if
        // the cell is inside. Small cells are kept even when uncovered; BuildCell then makes
        // nothing of them.
        if (isInside && (whole.size == cell || IsPlain(whole))) return cells.push_back(whole);
        // A smallest cell that sticks out of the picture is dropped. In a width of 200, the cell
        // from 192 to 198 stays and the one from 198 to 204 goes.
        if (whole.size == cell) return;
        const int half = whole.size / 2;
        for (const int y : {whole.y, whole.y + half})
            for (const int x : {whole.x, whole.x + half})
                if (x < image.width && y < image.height) Divide({x, y, half}, cells);
    }

    /// Covered as a whole, and everything in it lies between its corners.
    bool IsPlain(const Cell& at) const {
        const std::array<Corner, 4> ends = CornersOf(at);
        // Samples every third pixel, both ends included, so a cell of 48 is tested at 17 * 17
        // points.
        for (int y = 0; y <= at.size; y += cell / 2)
            for (int x = 0; x <= at.size; x += cell / 2) {
                const Corner point{static_cast<float>(at.x + x), static_cast<float>(at.y + y)};
                const float across = static_cast<float>(x) / static_cast<float>(at.size);
                const float down = static_cast<float>(y) / static_cast<float>(at.size);
                // The depth that a flat patch between the four corners would have here; ends[3]
                // and ends[2] are the lower two.
                const float plain = Scalar::Lerp(Scalar::Lerp(Depth(ends[0]), Depth(ends[1]), across),
                                                 Scalar::Lerp(Depth(ends[3]), Depth(ends[2]), across), down);
                if (Cover(point) < solid || std::abs(Depth(point) - plain) > sameDepth) return false;
            }
        return true;
    }

    /// A fan around its middle, with the corners of all its neighbours, so that no gap opens beside smaller ones.
    void BuildLarge(MeshBuilder& mesh, const Cell& at, float side) {
        const std::array<Corner, 4> ends = CornersOf(at);
        std::vector<uint32_t> outline;
        for (size_t i = 0; i < ends.size(); i++) {
            const Corner &from = ends[i], &to = ends[(i + 1) % ends.size()];
            // Stops before the end of each side, which is where the next side begins, so that no
            // corner comes twice.
            for (int step = 0; step < at.size; step += cell) {
                const float way = static_cast<float>(step) / static_cast<float>(at.size);
                const Corner point{from.x + (to.x - from.x) * way, from.y + (to.y - from.y) * way};
                // Comparing floats exactly works here: step / size is an eighth, a quarter or a
                // half or a multiple of these, and the corners are whole pixels.
                if (corners.contains({point.x, point.y})) outline.push_back(Point(mesh, point, false, side));
            }
        }
        const float half = static_cast<float>(at.size) / 2;
        const uint32_t middle = Point(mesh, {ends[0].x + half, ends[0].y + half}, false, side);
        for (size_t i = 0; i < outline.size(); i++) Triangle(mesh, middle, outline[i], outline[(i + 1) % outline.size()], side);
    }

    /// The part of a small cell that is covered.
    void BuildCell(MeshBuilder& mesh, const Cell& at, float side) {
        // Walks round the cell, keeps covered corners and adds a point wherever cover changes. One
        // covered corner gives a triangle, three give five points and so three triangles, none
        // gives nothing. The outline is convex, so a fan from its first point fills it.
        const std::array<Corner, 4> ends = CornersOf(at);
        std::vector<uint32_t> outline;
        for (size_t i = 0; i < ends.size(); ++i) {
            const Corner &a = ends[i], &b = ends[(i + 1) % ends.size()];
            const float coverA = Cover(a), coverB = Cover(b);
            if (coverA >= solid) outline.push_back(Point(mesh, a, false, side));
            if ((coverA >= solid) == (coverB >= solid)) continue;
            // Goes from covered to uncovered whichever way the walk runs. The cell on the other
            // side walks this edge in reverse, and so gets exactly the same point and shares its
            // vertex.
            outline.push_back(Point(mesh, coverA >= solid ? Edge(a, b) : Edge(b, a), true, side));
        }
        for (size_t i = 2; i < outline.size(); ++i) Triangle(mesh, outline[0], outline[i - 1], outline[i], side);
    }

    /// Where the drawing ends on the way from its inside.
    Corner Edge(const Corner& inside, const Corner& outside) const {
        // One pixel along one axis, as the two corners are a small cell apart.
        const Corner step{(outside.x - inside.x) / cell, (outside.y - inside.y) / cell};
        Corner last = inside;
        for (int i = 0; i < cell; i++) {
            const Corner next{last.x + step.x, last.y + step.y};
            if (const float here = Cover(last), there = Cover(next); there < solid) {
                // Here is at least solid and there is below it, so the divisor is above 0. From 1
                // to 0.5 the limit of 0.75 is met at 0.25 / 0.5, half a pixel on.
                const float way = (here - solid) / (here - there);
                return {last.x + step.x * way, last.y + step.y * way};
            }
            last = next;
        }
        return last;
    }

    // Both sides use the same outlines, but from behind these run the other way round, so two
    // corners are swapped.
    static void Triangle(MeshBuilder& mesh, uint32_t a, uint32_t b, uint32_t c, float side) {
        side < 0 ? mesh.Triangle(a, b, c) : mesh.Triangle(a, c, b);
    }

    /// Cells share it. On the edge of the head both sides meet.
    uint32_t Point(MeshBuilder& mesh, const Corner& corner, bool isEdge, float side) {
        // The side is in the key, so front and back have vertices of their own with their own
        // normals, even where they touch.
        const auto [place, isNew] = points.try_emplace({corner.x, corner.y, side});
        if (isNew) place->second = MakePoint(mesh, corner, isEdge, side);
        return place->second;
    }

    // Takes the normal from how the depth changes over 8 pixels around the point, clamped to the
    // picture. The y difference is the other way round than that of x, because Place mirrors y.
    uint32_t MakePoint(MeshBuilder& mesh, const Corner& corner, bool isEdge, float side) const {
        constexpr float step = 4;
        const auto depth = [&](float dx, float dy) {
            return Depth({std::clamp(corner.x + dx, 0.0f, static_cast<float>(image.width - 1)),
                          std::clamp(corner.y + dy, 0.0f, static_cast<float>(image.height - 1))});
        };
        const Vector3 normal{(depth(-step, 0) - depth(step, 0)) / (2 * step * scale),
                             (depth(0, step) - depth(0, -step)) / (2 * step * scale), side};
        // An edge point is put at depth 0. Depth would give about 0.013 one pixel from the
        // outline, and the two halves would gape.
        return mesh.Vertex(Place(corner.x, corner.y, isEdge ? 0 : side * Depth(corner)), normal.Normalized(), Color::white);
    }

    Image image;
    std::set<std::pair<float, float>> corners;  // of all cells
    // From x, y and side to the index of the vertex in the mesh.
    std::map<std::tuple<float, float, float>, uint32_t> points;
    std::vector<float> distance;
    int lowest = 0;
};

/// A tube along the shaft.
void Tube(MeshBuilder& mesh, const Vector3& foot, float radius, float length, const Color& color) {
    constexpr int sides = 8;
    const Vector3 aside = Vector3::Cross(along, Vector3{0, 0, 1}).Normalized(), ahead{0, 0, 1};
    const Color dark = Color::Lerp(color, Color{0.05f, 0.12f, 0.2f, 1}, 0.35f);
    const auto point = [&](int side, bool high) {
        const float round = 2 * Scalar::pi * static_cast<float>(side) / sides;
        const Vector3 out = aside * std::cos(round) + ahead * std::sin(round);
        return mesh.Vertex(foot + out * radius + along * (high ? length : 0), out, high ? color : dark);
    };
    for (int side = 0; side < sides; ++side) {
        const uint32_t a = point(side, false), b = point(side, true), c = point(side + 1, true), d = point(side + 1, false);
        mesh.Triangle(a, c, b);
        mesh.Triangle(a, d, c);
    }
    // Raised by 0.6 of the radius, so the end is a low cone instead of a flat disc.
    const uint32_t middle = mesh.Vertex(foot + along * (length + radius * 0.6f), along, color);
    for (int side = 0; side < sides; ++side) mesh.Triangle(middle, point(side, true), point(side + 1, true));
}

void MakeClub(const std::string& picture, const Color& grip, const std::string& output) {
    std::optional<Image> drawing = Image::FromPng(Read(picture));
    if (!drawing) throw std::runtime_error(picture + " is no picture");
    Head head(std::move(*drawing));
    MeshBuilder builder(MeshBuilder::For::Seen);
    builder.Part("head", "clubHead");
    head.Build(builder);
    builder.Part("shaft", "prop");
    // At depth 0, in the middle of the head's thickness, so the shaft begins inside it.
    const Vector3 foot = head.Place(joint.x, joint.y);
    Tube(builder, foot, shaftRadius, shaftLength, Color{0.82f, 0.87f, 0.92f, 1});
    Tube(builder, foot + along * shaftLength, gripRadius, gripLength, grip);
    MeshFile mesh = builder.Finish();
    // Building gave the vertices no place in the drawing, so it is worked out from their positions
    // at the end, for the shaft as well as the head.
    for (MeshFile::Vertex& vertex : mesh.vertices) vertex.uv = head.Uv(vertex.position);
    if (!Files::Write(output + ".mesh", mesh.ToBytes()) || !Files::Write(output + ".png", head.OnInk().ToPng()))
        throw std::runtime_error("can't write " + output);
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fprintf(stderr, "usage: make_clubs <folder of heads> <output folder>\n");
        return 2;
    }
    try {
        const std::string heads = argv[1], output = argv[2];
        std::istringstream clubs(Read(heads + "/clubs.txt"));
        // Reads pairs of words: a name and the colour of its grip. A last name without a colour
        // ends the loop. A failure ends the whole run, but clubs written before it stay.
        for (std::string name, grip; clubs >> name >> grip;)
            MakeClub(heads + "/" + name + ".png", Color::Parse(grip).value(), output + "/" + name);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "make_clubs: %s\n", fault.what());
        return 1;
    }
}
