/*
 * Turns anchors, pivot, sizeDelta and anchoredPosition into an object's size and local position.
 * Apply does the sums, writes the position and places the children anew when the shape changed. It
 * remembers what it wrote, so that Sync can tell a move or a new parent that came from elsewhere
 * and take it over. Setters sync before they touch the geometry and apply only once the rectangle
 * is placed. Getters for size and position let Settle bring the layout up to date first.
 */
#include "engine/canvas/RectPlace.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/LayoutPass.h"
#include "engine/device/Screen.h"
#include "engine/objects/TypeInfo.h"

namespace {

Vector2 Mix(Vector2 from, Vector2 to, Vector2 t) {
    return from + (to - from) * t;
}

struct AnchorPoints {
    Vector2 min, max, pivot;
};
constexpr AnchorPoints At(Vector2 point) {
    return {point, point, point};
}

/// In the order of the enumeration.
constexpr AnchorPoints anchorPoints[] = {
    At({0.5f, 0.5f}),
    At({0, 0.5f}),
    At({1, 0.5f}),
    At({0.5f, 1}),
    At({0.5f, 0}),
    At({0, 1}),
    At({1, 1}),
    At({0, 0}),
    At({1, 0}),
    {{0, 0}, {1, 1}, {0.5f, 0.5f}},        // Fill
    {{0, 1}, {1, 1}, {0.5f, 1}},           // FillTop
    {{0, 0}, {1, 0}, {0.5f, 0}},           // FillBottom
    {{0, 0}, {0, 1}, {0, 0.5f}},           // FillLeft
    {{1, 0}, {1, 1}, {1, 0.5f}},           // FillRight
    {{0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}},  // FillAcross
    {{0.5f, 0}, {0.5f, 1}, {0.5f, 0.5f}},  // FillDown
};

}  // namespace

// When the four numbers can't be read, the value stays untouched.
bool FieldValue<Edges>::Read(const FieldSource& source, Edges& value) {
    Vector4 read;
    if (!FieldValue<Vector4>::Read(source, read)) return false;
    value = {read.x, read.y, read.z, read.w};
    return true;
}

REGISTER(RectPlace) {
    Field("anchor", &RectPlace::SetAnchor);
    Field("at", &RectPlace::SetAnchoredPosition);
    Field("position", &RectPlace::SetAnchoredPosition);  // what clips move
    Field("size", &RectPlace::SetSizeDelta);
    Field("width", &RectPlace::SetWidth);
    Field("height", &RectPlace::SetHeight);
    Field("pivot", &RectPlace::SetPivot);
    Field("anchorMin", &RectPlace::SetAnchorMin);
    Field("anchorMax", &RectPlace::SetAnchorMax);
    Field("margin", &RectPlace::SetMargin);
}

RectPlace* RectPlace::Find(const SceneObject& object) {
    // Comparing the type itself is enough because the class is final, and it avoids a dynamic_cast
    // for each component.
    static const TypeInfo& type = TypeOf<RectPlace>();
    for (Component* component : object.Components())
        if (&component->Type() == &type) return static_cast<RectPlace*>(component);
    return nullptr;
}

RectPlace& RectPlace::Of(SceneObject& object) {
    RectPlace* found = Find(object);
    return found ? *found : object.Add<RectPlace>();
}

RectPlace* RectPlace::ParentPlace() const {
    const SceneObject* parent = Object().Parent();
    return parent ? Find(*parent) : nullptr;
}

Canvas* RectPlace::GetCanvas() const {
    return Canvas::Of(Object());
}

// Placing

Vector2 RectPlace::SizeNow() const {
    // The remembered size holds only under the same parent. Otherwise it is worked out without
    // storing anything: anchors 0 and 1 in a parent 640 wide with a sizeDelta of -40 give 600.
    if (isPlaced && *parentThen == Object().Parent()) return sizeThen;
    Vector2 between = anchorMax - anchorMin;
    if (between == Vector2{}) return sizeDelta;
    const RectPlace* parent = ParentPlace();
    return (parent ? parent->SizeNow() * between : Vector2{}) + sizeDelta;
}

/// The point of the parent's rectangle that the pivot keeps its distance from, in the parent's own space.
Vector2 RectPlace::AnchorPoint() const {
    const RectPlace* parent = ParentPlace();
    if (!parent) return {};
    // Measured from the parent's pivot, which is its origin: both anchors at 1 in a parent 640
    // wide with its pivot at 0.5 give 320.
    return (Mix(anchorMin, anchorMax, pivot) - parent->pivot) * parent->SizeNow();
}

void RectPlace::Apply() {
    const SceneObject* parentObject = Object().Parent();
    const RectPlace* parent = ParentPlace();
    Vector2 size = sizeDelta + (parent ? parent->SizeNow() * (anchorMax - anchorMin) : Vector2{});
    // Kept as the mark by which Sync recognizes moves made by others, so it has to match the
    // position written next.
    placed = AnchorPoint() + anchoredPosition;
    Object().SetLocalPosition({placed.x, placed.y, Object().LocalPosition().z});
    parentThen = parentObject;

    bool changed = !isPlaced || size != sizeThen || pivot != pivotThen;
    isPlaced = true;
    // A mere move ends here: the children's positions are relative to this object and stay right.
    if (!changed) return;
    bool resized = size != sizeThen;
    // Must be stored before the loop, because the children read it through SizeNow when they
    // apply.
    sizeThen = size;
    pivotThen = pivot;
    shapeVersion++;
    for (SceneObject* child : Object().Children())
        if (RectPlace* place = Find(*child); place && place->isPlaced) {
            // Takes over a child's foreign move first; Apply alone would put the child back.
            place->Sync();
            place->Apply();
        }
    if (resized) LayoutPass::SizeChanged(*this);
}

void RectPlace::Sync() const {
    if (!isPlaced) return;
    auto& self = const_cast<RectPlace&>(*this);
    Vector2 local = Object().LocalPosition();
    if (*parentThen != Object().Parent()) {
        // An unchanged local position means that nobody placed it under the new parent, so
        // anchoredPosition stays and Apply finds the new spot.
        if (local != placed) self.anchoredPosition = local - AnchorPoint();  // it kept its place in the world
        self.Apply();
    } else if (local != placed) {
        // Example: placed at 100 and found at 130, an anchoredPosition of 20 becomes 50. The size
        // doesn't depend on it, so no Apply is needed.
        self.anchoredPosition += local - placed;
        self.placed = local;
    }
}

void RectPlace::Settle() const {
    auto& self = const_cast<RectPlace&>(*this);
    // Inactive objects aren't marked by MarkForLayout, so the queue can't be relied on for them;
    // they are settled directly if unplaced or if an axis has no chosen size.
    if (Object().IsActive())
        LayoutPass::Run();
    else if (!isPlaced || wanted.x < 0 || wanted.y < 0)
        LayoutPass::Run(self);
    Sync();
}

void RectPlace::Set(Vector2& field, Vector2 value) {
    // Comes before the comparison, since it may change the very field that is about to be set.
    Sync();
    if (field == value) return;
    field = value;
    if (isPlaced) Apply();
}

// Leaves wanted alone, so the size somebody chose is still known in the next pass.
void RectPlace::SetAlong(int axis, float start, float size) {
    Sync();
    if (axis == 0) {
        anchorMin.x = anchorMax.x = 0;
        sizeDelta.x = size;
        anchoredPosition.x = start + size * pivot.x;
    } else {
        anchorMin.y = anchorMax.y = 1;
        sizeDelta.y = size;
        // The distance counts downwards from the upper edge while y grows upwards: start 10, size
        // 40 and pivot 0.5 give -30.
        anchoredPosition.y = -start - size * (1 - pivot.y);
    }
    Apply();
}

void RectPlace::SetContentSize(int axis, float size) {
    Vector2 between = anchorMax - anchorMin;
    const RectPlace* parent = ParentPlace();
    Vector2 stretched = parent ? parent->SizeNow() * between : Vector2{};
    // Takes off what the anchors already contribute: a content width of 300 stretched over a
    // parent of 640 needs a sizeDelta of -340.
    Vector2 delta = axis == 0 ? Vector2{size - stretched.x, sizeDelta.y} : Vector2{sizeDelta.x, size - stretched.y};
    if (delta == sizeDelta && isPlaced) return;
    Sync();
    sizeDelta = delta;
    Apply();
}

// The first Apply; until then setters only store their values.
void RectPlace::OnWake() {
    Apply();
}
void RectPlace::OnEnable() {
    LayoutPass::Mark(*this);
}
void RectPlace::OnDisable() {
    if (!Object().IsDestroyed())
        LayoutPass::Mark(*this);
    else if (RectPlace* parent = ParentPlace())
        LayoutPass::Mark(*parent);
}

// What others ask and say

Vector2 RectPlace::Size() const {
    return Settle(), SizeNow();
}

// Example: a size of 100 by 40 with the pivot at (0.5, 0) starts at x -50 and y 0.
Rect RectPlace::Area() const {
    Vector2 size = Size();
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

void RectPlace::SetSize(Vector2 size) {
    const RectPlace* parent = ParentPlace();
    SetSizeDelta(size - (parent ? parent->Size() * (anchorMax - anchorMin) : Vector2{}));
}
void RectPlace::SetWidth(float width) {
    const RectPlace* parent = ParentPlace();
    // The parent is asked only along a stretched axis, which spares a layout run for a fixed
    // width.
    float delta = width - (parent && anchorMax.x != anchorMin.x ? parent->Size().x * (anchorMax.x - anchorMin.x) : 0);
    // Only this axis counts as chosen; the height may still follow the content.
    wanted.x = delta;
    Set(sizeDelta, {delta, sizeDelta.y});
    MarkForLayout();
}
void RectPlace::SetHeight(float height) {
    const RectPlace* parent = ParentPlace();
    float delta = height - (parent && anchorMax.y != anchorMin.y ? parent->Size().y * (anchorMax.y - anchorMin.y) : 0);
    wanted.y = delta;
    Set(sizeDelta, {sizeDelta.x, delta});
    MarkForLayout();
}

Vector2 RectPlace::SizeDelta() const {
    return Settle(), sizeDelta;
}
void RectPlace::SetSizeDelta(Vector2 delta) {
    // Both must match: layout may have changed sizeDelta since the choice, or the size may be
    // equal without anybody having chosen it.
    if (wanted == delta && sizeDelta == delta) return;
    wanted = delta;
    Set(sizeDelta, delta);
    MarkForLayout();
}

Vector2 RectPlace::AnchoredPosition() const {
    return Settle(), anchoredPosition;
}
void RectPlace::SetAnchoredPosition(Vector2 position) {
    Set(anchoredPosition, position);
}
void RectPlace::SetAnchorMin(Vector2 point) {
    Set(anchorMin, point);
}
void RectPlace::SetAnchorMax(Vector2 point) {
    Set(anchorMax, point);
}
void RectPlace::SetPivot(Vector2 point) {
    Set(pivot, point);
}

// The pivot's way is scaled and turned into the parent's space. Along a stretched axis the anchor
// point moves too, and that part is taken off: in a parent 640 wide with margins of 20, going from
// pivot 0 to 1 adds 600 - 640 = -40, so 20 becomes -20.
void RectPlace::MovePivot(Vector2 point) {
    Vector2 size = Size(), by = (point - pivot) * size;
    Vector3 turned = Object().LocalRotation() * Vector3::Scale(Object().LocalScale(), by);
    Vector2 anchorMoves = (anchorMax - anchorMin) * (point - pivot);
    const RectPlace* parent = ParentPlace();
    Vector2 reference = parent ? anchorMoves * parent->SizeNow() : Vector2{};
    anchoredPosition += Vector2(turned) - reference;
    pivot = point;
    if (isPlaced) Apply();
}

Vector2 RectPlace::OffsetMin() const {
    return Settle(), anchoredPosition - sizeDelta * pivot;
}
Vector2 RectPlace::OffsetMax() const {
    return Settle(), anchoredPosition + sizeDelta * (Vector2{1, 1} - pivot);
}
void RectPlace::SetOffsetMin(Vector2 offset) {
    // Read first, because a new size moves both corners around the pivot. With offsets 10 and 110
    // and pivot 0.5, a new minimum of 30 gives size 80 and position 70, and the maximum is still
    // 110.
    Vector2 other = OffsetMax();
    SetSizeDelta(other - offset);
    SetAnchoredPosition(offset + sizeDelta * pivot);
}
void RectPlace::SetOffsetMax(Vector2 offset) {
    Vector2 other = OffsetMin();
    SetSizeDelta(offset - other);
    SetAnchoredPosition(other + sizeDelta * pivot);
}

void RectPlace::SetAnchor(Anchor anchor) {
    Sync();
    // The enumeration value is the index, so the table and Anchor must keep the same order.
    auto [min, max, newPivot] = anchorPoints[static_cast<size_t>(anchor)];
    // A size left over from a fixed axis would otherwise be added to the stretched distance.
    if (min.x != max.x) wanted.x = sizeDelta.x = 0;
    if (min.y != max.y) wanted.y = sizeDelta.y = 0;
    anchorMin = min;
    anchorMax = max;
    pivot = newPivot;
    if (isPlaced) Apply();
    MarkForLayout();
}

void RectPlace::SetMargin(Edges margin) {
    if (anchorMin == anchorMax) SetAnchor(Anchor::Fill);
    Sync();
    if (anchorMin.x != anchorMax.x) {
        // Margins of 20 left and right give a sizeDelta of -40 and, with pivot 0.5, a position of
        // 0.
        wanted.x = sizeDelta.x = -margin.Across();
        anchoredPosition.x = margin.left + sizeDelta.x * pivot.x;
    }
    if (anchorMin.y != anchorMax.y) {
        wanted.y = sizeDelta.y = -margin.Down();
        anchoredPosition.y = margin.bottom + sizeDelta.y * pivot.y;
    }
    if (isPlaced) Apply();
}

// Elsewhere

std::array<Vector3, 4> RectPlace::LocalCorners() const {
    Rect area = Area();
    return {Vector3{area.XMin(), area.YMin()}, {area.XMin(), area.YMax()}, {area.XMax(), area.YMax()}, {area.XMax(), area.YMin()}};
}

std::array<Vector3, 4> RectPlace::WorldCorners() const {
    std::array<Vector3, 4> corners = LocalCorners();
    for (Vector3& corner : corners) corner = Object().ToWorldPoint(corner);
    return corners;
}

bool RectPlace::ContainsScreenPoint(Vector2 pixels) const {
    const Vector3& scale = Object().Scale();
    // A scale of zero can't be undone when converting from the screen, so it is ruled out first.
    return scale.x != 0 && scale.y != 0 && Area().Contains(FromScreen(pixels));
}

// Layout

float RectPlace::LeastWidth() const {
    return LayoutPass::Least(*this, 0);
}
float RectPlace::LeastHeight() const {
    // Unlike the width, this settles first, because the height wished for may depend on the final
    // width.
    return Settle(), LayoutPass::Least(*this, 1);
}
float RectPlace::PreferredWidth() const {
    return LayoutPass::Preferred(*this, 0);
}
float RectPlace::PreferredHeight() const {
    return Settle(), LayoutPass::Preferred(*this, 1);
}
void RectPlace::MarkForLayout() {
    // What is skipped here is caught up later: OnEnable marks it, and Settle handles inactive
    // objects by itself.
    if (isPlaced && Object().IsActive()) LayoutPass::Mark(*this);
}
