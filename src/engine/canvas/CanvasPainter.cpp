#include "engine/canvas/CanvasPainter.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>

#include "engine/canvas/Button.h"
#include "engine/canvas/Effects.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/LayoutPass.h"
#include "engine/canvas/Sprite.h"
#include "engine/canvas/Text.h"
#include "engine/objects/TypeInfo.h"
#include "engine/picture/Material.h"
#include "engine/picture/Picture.h"

namespace {

constexpr float darkerWhileHeld = 0.12f;

uint64_t painted = 0;

/// What a component means for drawing. Asked for every component in every frame, so each type is looked at only once.
enum class Role : uint8_t { Unknown, None, Graphic, Group, Mask, Pressable, Canvas };

Role RoleOf(const Component& component) {
    static std::array<std::pair<const TypeInfo*, Role>, 1024> known{};
    const TypeInfo* type = &component.Type();
    size_t slot = (reinterpret_cast<uintptr_t>(type) >> 4) * 0x9E3779B1u % known.size();
    if (known[slot].first == type) return known[slot].second;
    Role role = Role::None;
    if (dynamic_cast<const Graphic*>(&component))
        role = Role::Graphic;
    else if (dynamic_cast<const CanvasGroup*>(&component))
        role = Role::Group;
    else if (dynamic_cast<const Mask*>(&component))
        role = Role::Mask;
    else if (dynamic_cast<const Pressable*>(&component))
        role = Role::Pressable;
    else if (dynamic_cast<const Canvas*>(&component))
        role = Role::Canvas;
    known[slot] = {type, role};
    return role;
}

/// Calls for each component of that role that is switched on.
template <typename T, typename F>
void ForEach(const SceneObject& object, Role role, F call) {
    for (Component* component : object.Components())
        if (component->IsEnabled() && RoleOf(*component) == role) call(static_cast<T&>(*component));
}

/// A canvas inside another one, switched off.
bool IsHiddenCanvas(const SceneObject& object) {
    return std::ranges::any_of(object.Components(),
                               [](const Component* component) { return !component->IsEnabled() && RoleOf(*component) == Role::Canvas; });
}

Rect Together(const Rect& a, const Rect& b) {
    float x = std::max(a.XMin(), b.XMin()), y = std::max(a.YMin(), b.YMin());
    return {x, y, std::max(std::min(a.XMax(), b.XMax()) - x, 0.0f), std::max(std::min(a.YMax(), b.YMax()) - y, 0.0f)};
}

Rect BoundsOf(const Matrix4& toCanvas, const Rect& rect) {
    Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (Vector2 corner : {Vector2{rect.XMin(), rect.YMin()}, Vector2{rect.XMin(), rect.YMax()}, Vector2{rect.XMax(), rect.YMax()},
                           Vector2{rect.XMax(), rect.YMin()}}) {
        Vector2 point = toCanvas.Point(corner);
        low = Vector2::Min(low, point);
        high = Vector2::Max(high, point);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect BoundsOf(std::span<const uint32_t> triangles, const std::vector<FlatVertex>& vertices) {
    Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (uint32_t index : triangles) {
        const Vector2 at = vertices[index].position;
        low = Vector2::Min(low, at);
        high = Vector2::Max(high, at);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool Contains(const Rect& outer, const Rect& inner) {
    return inner.XMin() >= outer.XMin() && inner.YMin() >= outer.YMin() && inner.XMax() <= outer.XMax() && inner.YMax() <= outer.YMax();
}

/// The corners of a mesh as they stand on the canvas.
std::vector<FlatVertex> Placed(const CanvasMesh& mesh, const Matrix4& toCanvas, const Color& tint) {
    const auto scaled = [](uint8_t value, float by) {
        return static_cast<uint8_t>(std::min(static_cast<float>(value) * by + 0.5f, 255.0f));
    };
    std::vector<FlatVertex> vertices;
    vertices.reserve(mesh.vertices.size());
    for (const auto& [position, uv, color] : mesh.vertices)
        vertices.push_back({toCanvas.Point(position),
                            uv,
                            {scaled(color.r, tint.r), scaled(color.g, tint.g), scaled(color.b, tint.b), scaled(color.a, tint.a)}});
    return vertices;
}

FlatVertex Between(const FlatVertex& a, const FlatVertex& b, float t) {
    auto mix = [t](uint8_t from, uint8_t to) {
        return static_cast<uint8_t>(static_cast<float>(from) + (static_cast<float>(to) - static_cast<float>(from)) * t);
    };
    return {a.position + (b.position - a.position) * t,
            a.uv + (b.uv - a.uv) * t,
            {mix(a.color.r, b.color.r), mix(a.color.g, b.color.g), mix(a.color.b, b.color.b), mix(a.color.a, b.color.a)}};
}

/// Cuts off what lies outside of the rectangle; leaves a convex polygon, perhaps an empty one.
void Clip(std::vector<FlatVertex>& polygon, const Rect& clip) {
    std::vector<FlatVertex> rest;
    for (int edge = 0; edge < 4 && !polygon.empty(); edge++) {
        auto inside = [&](const FlatVertex& vertex) {  // distance to the edge
            switch (edge) {
                case 0: return vertex.position.x - clip.XMin();
                case 1: return clip.XMax() - vertex.position.x;
                case 2: return vertex.position.y - clip.YMin();
                default: return clip.YMax() - vertex.position.y;
            }
        };
        rest.clear();
        for (size_t i = 0; i < polygon.size(); i++) {
            const FlatVertex &here = polygon[i], &next = polygon[(i + 1) % polygon.size()];
            float a = inside(here), b = inside(next);
            if (a >= 0) rest.push_back(here);
            if ((a >= 0) != (b >= 0)) rest.push_back(Between(here, next, a / (a - b)));
        }
        polygon.swap(rest);
    }
}

/// Whether these triangles fill the area with solid colours, so that nothing behind them is seen.
bool Fill(const Rect& area, const Rect& bounds, std::span<const uint32_t> triangles, const std::vector<FlatVertex>& vertices) {
    constexpr float rounding = 0.5f;
    if (!Contains({bounds.x - rounding, bounds.y - rounding, bounds.width + 2 * rounding, bounds.height + 2 * rounding}, area))
        return false;
    if (std::ranges::any_of(triangles, [&](uint32_t corner) { return vertices[corner].color.a < 255; })) return false;
    float filled = 0;
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const Vector3& corner = vertices[triangles[i]].position;
        const Vector3 a = vertices[triangles[i + 1]].position - corner, b = vertices[triangles[i + 2]].position - corner;
        filled += std::abs(a.x * b.y - a.y * b.x) / 2;
    }
    return std::abs(filled / (bounds.width * bounds.height) - 1) < 1e-3f;  // neither gaps nor folds
}

/// A plain area, or an image without any gap in it.
bool IsSolid(const Graphic& graphic, const CanvasMesh::Run& run) {
    const auto* image = dynamic_cast<const ImageView*>(&graphic);
    return !run.texture || (image && image->GetSprite() && image->GetSprite()->isOpaque);
}

}  // namespace

uint64_t CanvasPainter::PaintedCount() {
    return painted;
}

void CanvasPainter::Draw(Canvas& canvas) {
    // Looking may find that something was moved to another parent, which may change the layout.
    for (int i = 0; i < 3; i++) {
        signature = 1;
        hasIndependents = false;
        uint64_t settled = LayoutPass::SettledCount();
        Scan(canvas.Object());
        LayoutPass::Run();
        if (LayoutPass::SettledCount() == settled) break;
    }
    isOnScreen = canvas.Space() == CanvasSpace::Screen;
    pixelsPerUnit = Canvas::ScaleFactor();
    Mix(pixelsPerUnit);

    const bool isSeen = Picture::IsDrawing() || alwaysPaints;
    if (signature != signatureThen || (isSeen && !isPainted)) {
        signatureThen = signature;
        painted++;
        isPainted = isSeen;
        if (!isSeen) return;  // nobody looks: the next one who does gets it painted then
        layerCount = 0;
        coversScreen = false;
        root = &canvas.Object();
        area = canvas.Place().Area();
        Surroundings around;
        if (isOnScreen)
            around.toCanvas =
                Matrix4::Place({-area.x * pixelsPerUnit, -area.y * pixelsPerUnit, 0}, Quaternion::identity, Vector3::one * pixelsPerUnit);
        if (isOnScreen) area = {0, 0, area.width * pixelsPerUnit, area.height * pixelsPerUnit};
        Paint(canvas.Object(), around);
        HandOver();
    }

    const SceneObject& object = canvas.Object();
    Matrix4 place = Matrix4::Place(object.Position(), object.Rotation(), object.Scale());
    if (spaceThen == canvas.Space() && orderThen == canvas.Order() && (isOnScreen || (place == placeThen && layerThen == object.layer)))
        return;
    spaceThen = canvas.Space();
    orderThen = canvas.Order();
    layerThen = object.layer;
    placeThen = place;
    if (isOnScreen)
        batch.ShowOnScreen(orderThen);
    else
        batch.ShowInWorld(place, layerThen, orderThen);
}

// Looking for changes

void CanvasPainter::Mix(uint64_t value) {
    signature = (signature ^ value) * 0x9E3779B97F4A7C15u;
    signature ^= signature >> 32;
}
void CanvasPainter::Mix(float value) {
    Mix(uint64_t{std::bit_cast<uint32_t>(value)});
}

void CanvasPainter::Scan(const SceneObject& object) {
    RectPlace* place = RectPlace::Find(object);
    if (place) {
        place->Sync();
        Mix(uint64_t{place->shapeVersion});
    }
    Mix(reinterpret_cast<uintptr_t>(&object) ^ uint64_t{object.PlaceVersion()} << 32);
    for (const Component* component : object.Components()) {
        Role role = RoleOf(*component);
        if (role == Role::None) continue;
        if (!component->IsEnabled()) {
            if (role == Role::Canvas) return;  // a canvas inside another one, switched off
            continue;
        }
        Mix(reinterpret_cast<uintptr_t>(component));
        if (role == Role::Graphic) {
            Mix(uint64_t{static_cast<const Graphic*>(component)->version});
        } else if (role == Role::Group) {
            auto* group = static_cast<const CanvasGroup*>(component);
            Mix(group->Alpha());
            Mix(uint64_t{group->ignoresParents} << 1 | uint64_t{group->interactable});
            hasIndependents |= group->ignoresParents;
        } else if (role == Role::Mask) {
            const Edges& margin = static_cast<const Mask*>(component)->margin;
            for (float edge : {margin.left, margin.top, margin.right, margin.bottom}) Mix(edge);
        } else if (role == Role::Pressable) {
            auto* pressable = static_cast<const Pressable*>(component);
            Mix(uint64_t{pressable->IsInteractable()} << 1 | uint64_t{pressable->greysOut});
            Mix(pressable->depth);
        }
    }
    for (const SceneObject* child : object.Children())
        if (child->IsActive()) Scan(*child);
    Mix(uint64_t{17});  // two trees of the same objects differ by where their branches end
}

// Painting

/// How a button looks while it is held, or while it can't be used.
void CanvasPainter::Press(const Pressable& pressable, const RectPlace& place, Surroundings& around) {
    if (!around.usable || !pressable.IsInteractable())
        around.material = pressable.greysOut ? Material::Find(std::string_view("matGrayScale")) : nullptr;
    const float scale = pressable.ScaleNow();
    if (scale == 1) return;
    around.toCanvas = around.toCanvas * Matrix4::Place(place.Area().Center() * (1 - scale), Quaternion::identity, Vector3::one * scale);
    const float light = 1 - darkerWhileHeld * std::max(pressable.depth, 0.0f);
    around.tint = {around.tint.r * light, around.tint.g * light, around.tint.b * light, around.tint.a};
}

void CanvasPainter::Paint(const SceneObject& object, const Surroundings& outer) {
    if (IsHiddenCanvas(object)) return;
    Surroundings around = outer;
    const RectPlace* place = RectPlace::Find(object);
    if (&object != root) {
        around.toCanvas = outer.toCanvas * Matrix4::Place(object.LocalPosition(), object.LocalRotation(), object.LocalScale());
        around.scale *= std::max(std::abs(object.LocalScale().x), std::abs(object.LocalScale().y));
    }

    // What counts for everything on the object comes first, whatever the order of its components.
    ForEach<CanvasGroup>(object, Role::Group, [&](const CanvasGroup& group) {
        if (group.ignoresParents) {
            around.tint = Color::white;
            around.usable = true;
        }
        around.tint.a *= group.Alpha();
        around.usable &= group.interactable;
    });
    std::optional<Rect> clipBelow = outer.clip;
    if (place) {
        ForEach<Pressable>(object, Role::Pressable, [&](const Pressable& pressable) { Press(pressable, *place, around); });
        ForEach<Mask>(object, Role::Mask, [&](const Mask& mask) {
            const Rect window = BoundsOf(around.toCanvas, mask.Window());
            clipBelow = outer.clip ? Together(*outer.clip, window) : window;
        });
    }
    const bool isVisible = around.tint.a > 0;
    if (!isVisible && !hasIndependents) return;

    if (place && isVisible) ForEach<Graphic>(object, Role::Graphic, [&](Graphic& graphic) { PaintGraphic(graphic, *place, around); });
    if (clipBelow && (clipBelow->width <= 0 || clipBelow->height <= 0)) return;
    around.clip = clipBelow;
    for (const SceneObject* child : object.Children())
        if (child->IsActive()) Paint(*child, around);
}

/// Letters are drawn for the size at which they are seen, in steps, so that a growing text isn't drawn anew in every frame.
const CanvasMesh& CanvasPainter::MeshOf(Graphic& graphic, const RectPlace& place, float scale) const {
    float sharpness = pixelsPerUnit * (scale > 2.2f ? 4.0f : scale > 1.2f ? 2.0f : scale < 0.3f && scale > 0 ? 0.5f : 1.0f);
    if (!*graphic.drawn) graphic.drawn = std::make_shared<Graphic::Drawn>();
    Graphic::Drawn& drawn = **graphic.drawn;
    if (drawn.version == graphic.version && drawn.shape == place.shapeVersion && drawn.pixelsPerUnit == sharpness) return drawn.mesh;
    drawn.version = graphic.version;
    drawn.shape = place.shapeVersion;
    drawn.pixelsPerUnit = sharpness;
    drawn.mesh.Clear();
    graphic.BuildMesh(drawn.mesh, sharpness);

    bool isText = dynamic_cast<const Text*>(&graphic);
    for (Component* component : graphic.Object().Components())
        if (auto* effect = dynamic_cast<MeshEffect*>(component); effect && effect->IsEnabled() && !(isText && effect->IsDrawnByTexts()))
            effect->Change(drawn.mesh);
    return drawn.mesh;
}

void CanvasPainter::PaintGraphic(Graphic& graphic, const RectPlace& place, const Surroundings& around) {
    const CanvasMesh& mesh = MeshOf(graphic, place, around.scale);
    if (mesh.indices.empty()) return;
    static Ref<Sprite> white;
    if (!white) white = Assets::Find<Sprite>("white");

    std::vector<FlatVertex> vertices = Placed(mesh, around.toCanvas, around.tint);
    for (size_t run = 0; run < mesh.runs.size(); run++) {
        const size_t first = mesh.runs[run].firstIndex,
                     end = run + 1 < mesh.runs.size() ? mesh.runs[run + 1].firstIndex : mesh.indices.size();
        const Triangles triangles(mesh.indices.data() + first, end - first);
        if (triangles.empty()) continue;
        std::shared_ptr<Texture> texture = mesh.runs[run].texture;
        if (!texture && white && !graphic.GetMaterial()) {  // a plain area goes along with the sprites
            texture = white->texture;
            for (uint32_t index : triangles) vertices[index].uv = white->area.Center();
        }

        Rect bounds = BoundsOf(triangles, vertices);
        const bool isCut = around.clip && !Contains(*around.clip, bounds);
        if (isCut) bounds = Together(bounds, *around.clip);
        if (isCut && (bounds.width <= 0 || bounds.height <= 0)) continue;
        const std::shared_ptr<Material>& material = graphic.GetMaterial() ? graphic.GetMaterial() : around.material;
        if (isOnScreen && !isCut && !material && IsSolid(graphic, mesh.runs[run]) && Fill(area, bounds, triangles, vertices)) {
            layerCount = 0;
            coversScreen = true;
        }
        Layer& layer = LayerFor(texture, material, bounds);
        if (isCut)
            layer.AddWithin(*around.clip, triangles, vertices);
        else
            layer.Add(triangles, vertices);
    }
}

void CanvasPainter::Layer::Add(Triangles triangles, const std::vector<FlatVertex>& from) {
    constexpr uint32_t notYet = ~0u;
    std::vector<uint32_t> moved(from.size(), notYet);
    for (uint32_t corner : triangles) {
        uint32_t& index = moved[corner];
        if (index == notYet) {
            index = static_cast<uint32_t>(vertices.size());
            vertices.push_back(from[corner]);
        }
        indices.push_back(index);
    }
}

void CanvasPainter::Layer::AddWithin(const Rect& window, Triangles triangles, const std::vector<FlatVertex>& from) {
    std::vector<FlatVertex> polygon;
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        polygon = {from[triangles[i]], from[triangles[i + 1]], from[triangles[i + 2]]};
        Clip(polygon, window);
        const uint32_t corner = static_cast<uint32_t>(vertices.size());
        vertices.insert(vertices.end(), polygon.begin(), polygon.end());
        for (uint32_t j = 2; j < polygon.size(); j++) indices.insert(indices.end(), {corner, corner + j - 1, corner + j});
    }
}

uint64_t CanvasPainter::CellsOf(const Rect& place) const {
    auto cell = [](float at, float length) { return std::clamp(static_cast<int>(at / std::max(length, 1.0f) * 8), 0, 7); };
    int left = cell(place.XMin() - area.x, area.width), right = cell(place.XMax() - area.x, area.width);
    int bottom = cell(place.YMin() - area.y, area.height), top = cell(place.YMax() - area.y, area.height);
    uint64_t row = ((uint64_t{2} << right) - 1) & ~((uint64_t{1} << left) - 1), cells = 0;
    for (int i = bottom; i <= top; i++) cells |= row << (i * 8);
    return cells;
}

CanvasPainter::Layer& CanvasPainter::LayerFor(const std::shared_ptr<Texture>& texture, const std::shared_ptr<Material>& material,
                                              const Rect& place) {
    uint64_t cells = CellsOf(place);
    Layer* best = nullptr;
    for (size_t i = layerCount; i-- > 0;) {
        Layer& layer = layers[i];
        if (layer.texture == texture && layer.material == material) best = &layer;
        if ((layer.cells & cells) && std::ranges::any_of(layer.places, [&](const Rect& other) { return other.Overlaps(place); })) break;
    }
    if (!best) {
        if (layerCount == layers.size()) layers.emplace_back();
        best = &layers[layerCount++];
        best->texture = texture;
        best->material = material;
        best->vertices.clear();
        best->indices.clear();
        best->places.clear();
        best->cells = 0;
    }
    best->places.push_back(place);
    best->cells |= cells;
    return *best;
}

void CanvasPainter::HandOver() {
    std::vector<FlatVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<FlatBatch::Section> sections;
    for (size_t i = 0; i < layerCount; i++) {
        const Layer& layer = layers[i];
        if (layer.indices.empty()) continue;
        uint32_t first = static_cast<uint32_t>(vertices.size());
        sections.push_back(
            {static_cast<uint32_t>(indices.size()), static_cast<uint32_t>(layer.indices.size()), layer.texture, layer.material, {}});
        vertices.insert(vertices.end(), layer.vertices.begin(), layer.vertices.end());
        for (uint32_t index : layer.indices) indices.push_back(first + index);
    }
    drawCalls = static_cast<int>(sections.size());
    batch.SetVisible(drawCalls > 0);
    batch.SetCovers(coversScreen);
    batch.SetGeometry(std::move(vertices), std::move(indices), std::move(sections));
}
