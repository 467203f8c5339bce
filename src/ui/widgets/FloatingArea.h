#pragma once

#include "core/containers/CircularBuffer.h"
#include "engine/canvas/PointerEvents.h"
#include "engine/canvas/RectPlace.h"

/// A panel that the player can push around inside its parent. Let go, it glides to a side or to a fixed place; flicked hard, it flies out.
/// Runs on game time. Takes touches where something touchable stands on it and nothing lies over it.
///
/// Positions are those of its lower left corner, from the lower left corner of the parent.
class FloatingArea final : public Component, public DragHandler {
public:
    enum class StartAnchor {
        TopLeft,
        TopCenter,
        TopRight,
        MiddleLeft,
        MiddleCenter,
        MiddleRight,
        BottomLeft,
        BottomCenter,
        BottomRight,
        Custom
    };

    // Its size and where it starts
    bool squareSize = true;
    Vector2 desiredSize;
    float desiredSquareSize = 0;
    StartAnchor startPositionAnchor = StartAnchor::TopLeft;
    Vector2 customStartPosition;
    bool percentageCustomStartPosition = false;  // as a part of the free room

    // Where it goes when it is let go
    bool stickToSide = false, stickToPosition = false;
    float stickAnimationDuration = 0.3f;  // seconds; 0 jumps
    bool stickEasing = true;              // with a little overshoot
    Vector2 stickToPositionDestination;
    bool percentageStickToPositionDestination = false;
    /// Dragged farther than the threshold, it gives up its fixed place for the sides.
    bool changeToStickToSideWhenMovedOverThreshold = false;
    float moveThreshold = 0.15f;
    bool percentageThreshold = true;  // of the parent's shorter side

    // How far it may hang over the parent's edges
    float sideOffset = 0;
    bool percentageSideOffset = false;  // of its own shorter side

    // Throwing it away
    bool enableThrowAway = false, hideWhenThrownAway = false;
    float throwAwaySpeed = 5;  // sizes of the parent a second
    Event<FloatingArea*> OnThrownAway;

    void Initialize();
    void ResetArea(bool resetPosition);

    Vector2 GetCurrentPosition();
    void SetPositon(Vector2 position);
    /// The touch that began just now is meant for something else.
    void IgnoreTouch();

    void SetStickToSide();
    void SetStickToSide(float duration, bool easing);
    void SetStickToPosition();
    void SetStickToPosition(Vector2 destination, float duration, bool easing);
    void SetStickToCurrentPosition();
    void SetStickToCurrentPosition(float duration, bool easing);
    void SetNoStick();
    /// Glides now to where it sticks.
    void Stick();

    void OnDragPossible(PointerEvent&) override { isTouched = true; }
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void ConfigureSize(bool withPosition);
    Vector2 StartPosition(Vector2 size) const;
    Vector2 GetValidPosition(Vector2 position) const;
    Vector2 GetStickPosition() const;
    void ComputeStick();
    bool HasLeftItsPlace() const;
    void Rest();

    void OnPointerDown(Vector2 pointer);
    void OnPointerUp();
    bool ThrowsAway();
    void FlyAway();
    void Drag(Vector2 pointer);
    void Glide();

    Vector2 Position() const { return own->AnchoredPosition(); }
    void Place(Vector2 position) { own->SetAnchoredPosition(position); }

    Ref<RectPlace> own, parent;
    bool initialized = false, isTouched = false, ignoreTouch = false, isDragging = false, isAtRest = true, isThrowingAway = false;
    int pointerDownFrames = -1;  // since the press; -1 without one
    Vector2 dragStartMousePosition, dragStartPosition;
    double lastDragEndedAt = 0;
    Vector2 stickOrigin, stickDestination, throwAwayMovement;
    float realSideOffset = 0;

    static constexpr int remembered = 4;  // frames that tell how fast it was flicked
    CircularBuffer<float> timeBuffer{remembered};
    CircularBuffer<Vector2> movementBuffer{remembered};  // in sizes of the parent
};
using FloatingAreaStart = FloatingArea::StartAnchor;
VALUE_NAMES(FloatingAreaStart, TopLeft, TopCenter, TopRight, MiddleLeft, MiddleCenter, MiddleRight, BottomLeft, BottomCenter, BottomRight,
            Custom)
