// Makes the clubs that stand beside the balls: make_clubs <folder of heads> <output folder>
//
// A head is as its drawing (heads.py) seen from the front and from behind, and puffed up in between: thickest far from its outline. Its
// shaft leans as in the drawings. The origin is where the head touches the ground; it strikes forward, along z.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <exception>
#include <map>
#include <sstream>
#include <stdexcept>

#include "../courses/MeshBuilder.h"
#include "engine/picture/Image.h"
#include "engine/storage/Files.h"

namespace {

constexpr float headPixels = 96, headSize = 0.34f;  // the widest heads, in their drawings and on the course
constexpr float scale = headSize / headPixels;
constexpr int cell = 2;                             // pixels between two vertices
constexpr float solid = 0.75f;                      // opacity; what is fainter is only light
constexpr float thickness = 0.05f, roundedBy = 14;  // half of it, in units; how far from the outline it is reached, in pixels
const Vector2 joint{64, 92};                        // where shaft and head meet, in pixels
const Vector3 along = Vector3{44, 81, 0}.Normalized();
constexpr float shaftLength = 0.62f, gripLength = 0.26f, shaftRadius = 0.011f, gripRadius = 0.02f;

std::string Read(const std::string& path) {
    std::optional<std::string> bytes = Files::Read(path);
    if (!bytes) throw std::runtime_error("can't read " + path);
    return *bytes;
}

class Head {
public:
    explicit Head(Image drawing) : image(std::move(drawing)) {
        distance.assign(image.pixels.size(), 0);
        MeasureDistances();
        for (int y = 0; y < image.height; ++y)
            for (int x = 0; x < image.width; ++x)
                if (Cover(x, y) >= solid) lowest = std::max(lowest, y);
    }

    void Build(MeshBuilder& mesh) const {
        for (int y = 0; y + cell < image.height; y += cell)
            for (int x = 0; x + cell < image.width; x += cell) BuildCell(mesh, x, y);
    }
    /// The ground is at 0.
    Vector3 Place(float x, float y, float depth = 0) const {
        return {(x - joint.x) * scale, (static_cast<float>(lowest) - y) * scale, depth};
    }

private:
    struct Corner {
        float x = 0, y = 0;
    };

    float Cover(int x, int y) const { return static_cast<float>(image.At(x, y).a) / 255; }
    float Cover(const Corner& corner) const { return Cover(static_cast<int>(corner.x), static_cast<int>(corner.y)); }

    /// Of each pixel from the outline, good enough for a soft shape.
    void MeasureDistances() {
        const int width = image.width, height = image.height;
        const auto at = [&](int x, int y) -> float& { return distance[static_cast<size_t>(y * width + x)]; };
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
        for (int y = height - 1; y >= 0; --y)
            for (int x = width - 1; x >= 0; --x)
                at(x, y) =
                    std::min({at(x, y), from(x, y, 1, 0, 1), from(x, y, 0, 1, 1), from(x, y, 1, 1, diagonal), from(x, y, -1, 1, diagonal)});
    }

    float Depth(const Corner& corner) const {
        const float inside = std::min(
            distance[static_cast<size_t>(static_cast<int>(corner.y) * image.width + static_cast<int>(corner.x))] / roundedBy, 1.0f);
        return thickness * std::sqrt(1 - (1 - inside) * (1 - inside));
    }

    /// The part of the cell that is covered, on both sides.
    void BuildCell(MeshBuilder& mesh, int x, int y) const {
        const float left = static_cast<float>(x), top = static_cast<float>(y), size = cell;
        const Corner corners[] = {{left, top}, {left + size, top}, {left + size, top + size}, {left, top + size}};
        std::vector<std::pair<Corner, bool>> outline;  // and whether it lies on the edge of the head
        for (int i = 0; i < 4; ++i) {
            const Corner &a = corners[i], &b = corners[(i + 1) % 4];
            const float coverA = Cover(a), coverB = Cover(b);
            if (coverA >= solid) outline.push_back({a, false});
            if ((coverA >= solid) == (coverB >= solid)) continue;
            const float way = (solid - coverA) / (coverB - coverA);
            outline.push_back({{a.x + (b.x - a.x) * way, a.y + (b.y - a.y) * way}, true});
        }
        if (outline.size() < 3) return;
        for (const float side : {-1.0f, 1.0f}) {
            std::vector<uint32_t> points;
            for (const auto& [corner, isEdge] : outline) points.push_back(Point(mesh, corner, isEdge, side));
            for (size_t i = 2; i < points.size(); ++i)
                side < 0 ? mesh.Triangle(points[0], points[i - 1], points[i]) : mesh.Triangle(points[0], points[i], points[i - 1]);
        }
    }

    uint32_t Point(MeshBuilder& mesh, const Corner& corner, bool isEdge, float side) const {
        constexpr float step = 2;
        const auto depth = [&](float dx, float dy) {
            return Depth({std::clamp(corner.x + dx, 0.0f, static_cast<float>(image.width - 1)),
                          std::clamp(corner.y + dy, 0.0f, static_cast<float>(image.height - 1))});
        };
        const Vector3 normal{(depth(-step, 0) - depth(step, 0)) / (2 * step * scale),
                             (depth(0, step) - depth(0, -step)) / (2 * step * scale), side};
        return mesh.Vertex(Place(corner.x, corner.y, isEdge ? 0 : side * Depth(corner)), normal.Normalized(), ColorAt(corner));
    }

    /// At the outline the drawing's own colour, not that of the empty space beside it.
    Color ColorAt(const Corner& corner) const {
        const int x = static_cast<int>(corner.x), y = static_cast<int>(corner.y);
        Color32 best = image.At(x, y);
        for (int dy = -cell; dy <= cell; ++dy)
            for (int dx = -cell; dx <= cell; ++dx)
                if (const int nx = x + dx, ny = y + dy; best.a < 200 && nx >= 0 && ny >= 0 && nx < image.width && ny < image.height)
                    if (image.At(nx, ny).a > best.a) best = image.At(nx, ny);
        return Color{static_cast<float>(best.r) / 255, static_cast<float>(best.g) / 255, static_cast<float>(best.b) / 255, 1};
    }

    Image image;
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
    const uint32_t middle = mesh.Vertex(foot + along * (length + radius * 0.6f), along, color);
    for (int side = 0; side < sides; ++side) mesh.Triangle(middle, point(side, true), point(side + 1, true));
}

void MakeClub(const std::string& picture, const Color& grip, const std::string& output) {
    std::optional<Image> drawing = Image::FromPng(Read(picture));
    if (!drawing) throw std::runtime_error(picture + " is no picture");
    const Head head(std::move(*drawing));
    MeshBuilder mesh;
    mesh.Part("club", "prop");
    head.Build(mesh);
    const Vector3 foot = head.Place(joint.x, joint.y);
    Tube(mesh, foot, shaftRadius, shaftLength, Color{0.82f, 0.87f, 0.92f, 1});
    Tube(mesh, foot + along * shaftLength, gripRadius, gripLength, grip);
    if (!Files::Write(output, mesh.Finish().ToBytes())) throw std::runtime_error("can't write " + output);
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
        for (std::string name, grip; clubs >> name >> grip;)
            MakeClub(heads + "/" + name + ".png", Color::Parse(grip).value(), output + "/" + name + ".mesh");
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "make_clubs: %s\n", fault.what());
        return 1;
    }
}
