#pragma once

#include <array>

#include "engine/data/Enumeration.h"
#include "engine/math/Rect.h"
#include "engine/objects/FieldValue.h"
#include "engine/objects/SceneObject.h"

class Canvas;

/// Where a rectangle is held in the one around it: at a point, or stretched between two edges.
enum class Anchor {
    Center,
    Left,
    Right,
    Top,
    Bottom,
    TopLeft,
    TopRight,
    BottomLeft,
    BottomRight,
    Fill,  // the whole parent
    FillTop,
    FillBottom,
    FillLeft,
    FillRight,  // along one edge
    FillAcross,
    FillDown  // through the middle, from left to right or from top to bottom
};
VALUE_NAMES(Anchor, Center, Left, Right, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight, Fill, FillTop, FillBottom, FillLeft,
            FillRight, FillAcross, FillDown)

/// The four distances from the edges of a rectangle, in the order in which layouts write them.
struct Edges {
    float left = 0, top = 0, right = 0, bottom = 0;
    constexpr bool operator==(const Edges&) const = default;
    constexpr float Across() const { return left + right; }
    constexpr float Down() const { return top + bottom; }
};
template <>
struct FieldValue<Edges> {
    static constexpr const char* expected = "left, top, right and bottom, or one number for all";
    static bool Read(const FieldSource& source, Edges& value);
};

/// The rectangle of an object on a canvas, in canvas units: 640 wide on a phone, y grows upwards.
///
/// Its anchors are two points of the parent's rectangle (0..1). The rectangle is as large as the distance between them, plus `sizeDelta`;
/// its pivot lies `anchoredPosition` away from the same point between the anchors. With both anchors in one place, `sizeDelta` is the size.
///
/// An axis that was never given a size takes that of the content: a text, a sprite, the children of a layout group.
///
/// Everything read here is up to date, also right after a text, a child or a size has changed.
class RectPlace final : public Component {
public:
    /// The rectangle of an object; made when it has none.
    static RectPlace& Of(SceneObject& object);
    static RectPlace* Find(const SceneObject& object);

    // Size
    Vector2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    /// The size it really has, whatever the anchors are; they stay.
    void SetSize(Vector2 size);
    void SetWidth(float width);
    void SetHeight(float height);
    /// Around the pivot, which is the origin of the object and its children.
    Rect Area() const;

    // Place in the parent
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 position);
    Vector2 SizeDelta() const;
    void SetSizeDelta(Vector2 delta);
    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    void SetAnchorMin(Vector2 point);
    void SetAnchorMax(Vector2 point);
    Vector2 Pivot() const { return pivot; }
    void SetPivot(Vector2 point);
    /// The rectangle stays where it is.
    void MovePivot(Vector2 point);
    /// The lower left corner from the lower left anchor, the upper right corner from the upper right anchor.
    Vector2 OffsetMin() const;
    Vector2 OffsetMax() const;
    void SetOffsetMin(Vector2 offset);
    void SetOffsetMax(Vector2 offset);

    /// Both anchors and the pivot at once. Along a stretched axis it becomes as large as the distance between them.
    void SetAnchor(Anchor anchor);
    /// Distances from the parent's edges, along the axes that are stretched. One that isn't stretched at all fills the parent from now on.
    void SetMargin(Edges margin);
    /// As large as the parent.
    void FillParent() { SetMargin({}); }

    // Elsewhere
    RectPlace* ParentPlace() const;
    Canvas* GetCanvas() const;
    /// Lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> WorldCorners() const;
    std::array<Vector3, 4> LocalCorners() const;
    /// A place on the screen, in pixels, as a point of this rectangle (the pivot is the origin).
    Vector2 FromScreen(Vector2 pixels) const;
    Vector2 ToScreen(Vector2 point) const;
    bool ContainsScreenPoint(Vector2 pixels) const;

    // Layout
    /// What the object's content would like: the largest wish of its components; a LayoutElement has the last word.
    float LeastWidth() const;
    float LeastHeight() const;
    float PreferredWidth() const;
    float PreferredHeight() const;
    /// Something that layout depends on has changed. The toolkit's own setters do this by themselves.
    void MarkForLayout();

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Canvas;
    friend class CanvasSystem;
    friend class CanvasPainter;
    friend class LayoutPass;
    friend class LayoutGroup;

    void Set(Vector2& field, Vector2 value);
    /// Takes over what others did to the object's place or parent.
    void Sync() const;
    void Apply();
    void Settle() const;
    Vector2 SizeNow() const;
    Vector2 AnchorPoint() const;
    /// From a layout group: the distance from the parent's left or upper edge, and the size.
    void SetAlong(int axis, float start, float size);
    void SetContentSize(int axis, float size);

    Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f}, sizeDelta{100, 100};
    Vector2 anchoredPosition;
    Vector2 wanted{-1, -1};  // the size that somebody chose, whatever layout made of it; below 0: nobody did

    // How it was placed last. A local position that differs now was changed by somebody else, and counts.
    bool isPlaced = false;
    Vector2 placed, sizeThen, pivotThen;
    NotCloned<const SceneObject*> parentThen;
    uint32_t shapeVersion = 1;  // of size and pivot

    struct Wishes {
        uint32_t pass = 0;
        float least = 0, preferred = 0, flexible = 0;
    };
    mutable NotCloned<std::array<Wishes, 2>> wishes;
};
