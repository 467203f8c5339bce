/*
 * Turns a sprite, or a plain colour, into the triangles of a canvas rectangle. BuildMesh first
 * settles two rectangles, where the picture stands and which area of the texture it shows, and
 * then hands both to one builder chosen by rounding, look, fill direction and borders. Mirroring
 * comes last and works on the finished vertices. The setters raise version so that the mesh is
 * built anew; only a sprite of another size also asks for a new layout.
 */
#include "engine/canvas/ImageView.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/objects/TypeInfo.h"

REGISTER(ImageView, Graphic) {
    // "fill" goes through SetFill, so giving it also turns the look to Filled.
    Field("sprite", &ImageView::SetSpriteNamed);
    Field("mode", &ImageView::SetLook);
    Field("keepAspect", &ImageView::SetKeepsAspect);
    Field("crops", &ImageView::SetCrops);
    Field("fill", &ImageView::SetFill);
    Field("fillFrom", &ImageView::SetFillFrom);
    Field("rounding", &ImageView::SetRounding);
    Field("mirrored", &ImageView::SetMirrored);
}

void ImageView::SetSprite(Sprite* value) {
    if (sprite == value) return;
    // Only the size matters to WishedSize, so swapping sprites of equal size, as in an animation,
    // redraws without a new layout.
    bool resized = !sprite || !value || sprite->size != value->size;
    sprite = value;
    version++;
    if (resized) LayoutChanged();
}
void ImageView::SetSpriteNamed(const std::string& name) {
    SetSprite(Sprite::Find(name));
}
void ImageView::SetLook(ImageLook value) {
    look = value;
    version++;
}
void ImageView::SetKeepsAspect(bool on) {
    keepsAspect = on;
    version++;
}
void ImageView::SetCrops(bool on) {
    crops = on;
    version++;
}
void ImageView::SetFill(float part) {
    part = Scalar::Clamp01(part);
    // The look has to be compared too: fill starts at 1, and SetFill(1) on an Auto image must
    // still switch it to Filled.
    if (fill == part && look == ImageLook::Filled) return;
    fill = part;
    look = ImageLook::Filled;
    version++;
}
void ImageView::SetFillFrom(FillFrom from) {
    fillFrom = from;
    version++;
}
void ImageView::SetRounding(float radius) {
    rounding = radius;
    version++;
}
void ImageView::SetMirrored(bool on) {
    mirrored = on;
    version++;
}

SizeWish ImageView::WishedSize(int axis) const {
    if (!sprite) return {};
    // Only the preferred size comes from the sprite; the two -1 leave the least size and the
    // flexible share open.
    return {-1, axis == 0 ? sprite->size.x : sprite->size.y, -1};
}

void ImageView::BuildMesh(CanvasMesh& mesh, float pixelsPerUnit) {
    Rect place = Place().Area(), area{0, 0, 1, 1};
    // The builders divide by the width and height of this rectangle, so an empty one must not
    // reach them.
    if (place.width <= 0 || place.height <= 0) return;
    mesh.Use(sprite ? sprite->texture : nullptr);
    if (sprite) area = sprite->area;
    if (keepsAspect && sprite && sprite->size.x > 0 && sprite->size.y > 0) {
        // The smaller scale lets the whole picture fit: a sprite of 100 x 50 in 300 x 300 gets
        // scale 3 and stands as 300 x 150 in the middle.
        float scale = std::min(place.width / sprite->size.x, place.height / sprite->size.y);
        Vector2 size = sprite->size * scale, center = place.Center();
        place = {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
    }

    if (crops && sprite && sprite->size.x > 0 && sprite->size.y > 0) {
        // The larger scale covers the rectangle, and the area shrinks instead of the place: 100 x
        // 50 in 300 x 300 gets scale 6, so across is 0.5 and down is 1, which shows the middle
        // half of the width. After keepsAspect the proportions already match and nothing is cut.
        const float scale = std::max(place.width / sprite->size.x, place.height / sprite->size.y);
        const float across = place.width / (sprite->size.x * scale), down = place.height / (sprite->size.y * scale);  // seen, 0..1
        area = {area.x + area.width * (1 - across) / 2, area.y + area.height * (1 - down) / 2, area.width * across, area.height * down};
    }

    bool ninePart = sprite && sprite->IsNinePart();
    // The order decides which settings win. Rounding comes before every look, so a rounded image
    // ignores fill and tiles. A pie comes before the borders, which it doesn't use, and the
    // borders come before BuildPart, so that a filled bar keeps its ends. Tiles need a sprite for
    // their size; without one the image ends up as a plain quad.
    if (rounding > 0)
        BuildRounded(mesh, place, area, pixelsPerUnit);
    else if (look == ImageLook::Tiled && sprite)
        BuildTiles(mesh, place, area);
    else if (look == ImageLook::Filled && fillFrom >= FillFrom::Clockwise)
        BuildPie(mesh, place, area);
    else if (ninePart && look != ImageLook::Simple)
        BuildNinePart(mesh, place, area);
    else if (look == ImageLook::Filled)
        BuildPart(mesh, place, area);
    else
        mesh.AddQuad(place, area, Tint());

    // Positions are reflected and texture coordinates stay: around a centre of 50, x = 20 becomes
    // 80. This also swaps the side that a fill starts from. The loop takes the whole mesh, so it
    // relies on the mesh having been empty at the start.
    if (mirrored)
        for (CanvasVertex& vertex : mesh.vertices) vertex.position.x = 2 * place.Center().x - vertex.position.x;
}

void ImageView::BuildPart(CanvasMesh& mesh, Rect place, Rect area) const {
    switch (fillFrom) {
        case FillFrom::Right:
            // Moves the start before the shared code below shortens the width: with fill 0.25 and
            // a width of 200, x moves by 150 and 50 remain, so the right edge stays put.
            place.x += place.width * (1 - fill);
            area.x += area.width * (1 - fill);
            [[fallthrough]];
        case FillFrom::Left:
            place.width *= fill;
            area.width *= fill;
            break;
        case FillFrom::Top:
            // Only the place moves, not the area: y grows upwards but v downwards, so the top of
            // the picture already lies at area.y. Filling from the bottom is the reverse and moves
            // only the area.
            place.y += place.height * (1 - fill);
            place.height *= fill;
            area.height *= fill;
            break;
        default:
            place.height *= fill;
            area.y += area.height * (1 - fill);
            area.height *= fill;
    }
    if (fill > 0) mesh.AddQuad(place, area, Tint());
}

/// Corners keep their size, or shrink together where the rectangle is too small for them. A filled one is as long as its part: the bar of a
/// progress keeps its round ends.
void ImageView::BuildNinePart(CanvasMesh& mesh, const Rect& whole, const Rect& area) const {
    Rect place = whole;
    if (look == ImageLook::Filled) {
        if (fill <= 0) return;
        bool across = fillFrom <= FillFrom::Right;
        float& length = across ? place.width : place.height;
        float full = length;
        // Never shorter than both borders together, unless the rectangle itself is: at a width of
        // 200 with borders of 40 in all, fill 0.1 gives 40 instead of 20, and fill 0.5 gives 100.
        length = std::max(full * fill, std::min(full, across ? sprite->border.Across() : sprite->border.Down()));
        if (fillFrom == FillFrom::Right) place.x += full - length;
        if (fillFrom == FillFrom::Top) place.y += full - length;
    }
    const Edges& border = sprite->border;
    // Borders of 40 in a width of 20 give 0.5, so both sides shrink by half and just meet. The
    // 0.001 keeps a sprite without borders on this axis from dividing by zero.
    float across = std::min(1.0f, place.width / std::max(border.Across(), 0.001f)),
          down = std::min(1.0f, place.height / std::max(border.Down(), 0.001f));
    Vector2 unit{area.width / sprite->size.x, area.height / sprite->size.y};
    std::array<float, 4> x{place.XMin(), place.XMin() + border.left * across, place.XMax() - border.right * across, place.XMax()};
    // Runs from top to bottom, unlike x, so that rows go the same way as v. The lower edge of a
    // part is therefore y[row + 1].
    std::array<float, 4> y{place.YMax(), place.YMax() - border.top * down, place.YMin() + border.bottom * down, place.YMin()};
    std::array<float, 4> u{area.XMin(), area.XMin() + border.left * unit.x, area.XMax() - border.right * unit.x, area.XMax()};
    std::array<float, 4> v{area.YMin(), area.YMin() + border.top * unit.y, area.YMax() - border.bottom * unit.y, area.YMax()};
    for (size_t row = 0; row < 3; row++)
        for (size_t column = 0; column < 3; column++) {
            Rect part{x[column], y[row + 1], x[column + 1] - x[column], y[row] - y[row + 1]};
            // Parts vanish where a border is 0 or where shrunken corners leave no middle.
            if (part.width > 0 && part.height > 0)
                mesh.AddQuad(part, {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]}, Tint());
        }
}

void ImageView::BuildTiles(CanvasMesh& mesh, const Rect& place, const Rect& area) const {
    constexpr float most = 100;  // along one side
    // Tiles grow when a side would need more than 100 of them: a sprite 10 wide in a width of 5000
    // gets tiles of 50. This bounds the mesh and keeps the steps of the loops above 0.
    Vector2 tile{std::max(sprite->size.x, place.width / most), std::max(sprite->size.y, place.height / most)};
    // Starts at the upper left corner, so the cut tiles are at the right and the bottom: in a
    // width of 250 with tiles of 100, the third is 50 wide and shows half of the picture. The 0.01
    // stops rounding errors from adding a sliver.
    for (float y = place.YMax(); y > place.YMin() + 0.01f; y -= tile.y)
        for (float x = place.XMin(); x < place.XMax() - 0.01f; x += tile.x) {
            float width = std::min(tile.x, place.XMax() - x), height = std::min(tile.y, y - place.YMin());
            mesh.AddQuad({x, y - height, width, height}, {area.x, area.y, area.width * width / tile.x, area.height * height / tile.y},
                         Tint());
        }
}

namespace {

/// A vertex at a point of the rectangle, with the picture stretched over the whole of it.
CanvasVertex At(Vector2 point, const Rect& place, const Rect& area, Color32 color) {
    Vector2 part{(point.x - place.x) / place.width, (point.y - place.y) / place.height};
    return {point, {area.x + area.width * part.x, area.y + area.height * (1 - part.y)}, color};
}

}  // namespace

/// From the middle of the upper edge round the centre.
void ImageView::BuildPie(CanvasMesh& mesh, const Rect& place, const Rect& area) const {
    if (fill <= 0) return;
    uint32_t center = static_cast<uint32_t>(mesh.vertices.size());
    mesh.vertices.push_back(At(place.Center(), place, area, Tint()));
    auto edge = [&](float turn) {  // 0..1
        float angle = turn * 2 * Scalar::pi;
        Vector2 direction{std::sin(angle), std::cos(angle)};
        // Stretches the direction to the edge of a square of side 1, which Size() then scales to
        // the rectangle. Turn 0.125 thus hits the upper right corner whatever the proportions, and
        // the corners lie at fixed turns.
        float reach = 0.5f / std::max(std::abs(direction.x), std::abs(direction.y));
        if (fillFrom == FillFrom::CounterClockwise) direction.x = -direction.x;
        return place.Center() + direction * reach * place.Size();
    };
    // The outline needs a point at each corner it passes, or a triangle would cut it off. Fill 0.5
    // gives 0, 0.125, 0.375 and 0.5, which makes three triangles.
    std::vector<float> turns{0};
    for (float corner : {0.125f, 0.375f, 0.625f, 0.875f})
        if (corner < fill) turns.push_back(corner);
    turns.push_back(fill);
    for (size_t i = 0; i < turns.size(); i++) {
        mesh.vertices.push_back(At(edge(turns[i]), place, area, Tint()));
        if (i > 0) mesh.AddTriangle(center, center + static_cast<uint32_t>(i), center + static_cast<uint32_t>(i) + 1);
    }
}

/// A fan with a soft rim of one pixel.
void ImageView::BuildRounded(CanvasMesh& mesh, const Rect& place, const Rect& area, float pixelsPerUnit) const {
    constexpr int steps = 8;  // a corner
    // The rim reaches half a pixel to either side of the true edge. Limiting it to half the radius
    // keeps the inner ring from collapsing into the corner middles.
    float radius = std::min({rounding, place.width / 2, place.height / 2}), rim = std::min(0.5f / pixelsPerUnit, radius / 2);
    Color32 color = Tint(), clear = color;
    clear.a = 0;
    uint32_t center = static_cast<uint32_t>(mesh.vertices.size());
    mesh.vertices.push_back(At(place.Center(), place, area, color));
    // Clockwise from the upper right, to match the angles below: corner 0 turns from straight up
    // to the right.
    const std::array<Vector2, 4> middles{
        Vector2{place.XMax() - radius, place.YMax() - radius}, Vector2{place.XMax() - radius, place.YMin() + radius},
        Vector2{place.XMin() + radius, place.YMin() + radius}, Vector2{place.XMin() + radius, place.YMax() - radius}};
    for (size_t corner = 0; corner < 4; corner++)
        for (int i = 0; i <= steps; i++) {
            float angle = (static_cast<float>(corner) + static_cast<float>(i) / steps) * Scalar::pi / 2;
            Vector2 direction{std::sin(angle), std::cos(angle)};
            mesh.vertices.push_back(At(middles[corner] + direction * (radius - rim), place, area, color));
            mesh.vertices.push_back(At(middles[corner] + direction * (radius + rim), place, area, clear));
        }
    uint32_t count = 4 * (steps + 1);
    for (uint32_t i = 0; i < count; i++) {
        // Each outline point has two vertices, the solid one and the clear one right after it. The
        // remainder joins the last of the 36 points to the first and closes the ring.
        uint32_t here = center + 1 + 2 * i, next = center + 1 + 2 * ((i + 1) % count);
        mesh.AddTriangle(center, here, next);
        mesh.AddTriangle(here, here + 1, next + 1);
        mesh.AddTriangle(here, next + 1, next);
    }
}
