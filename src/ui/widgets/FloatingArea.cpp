#include "ui/widgets/FloatingArea.h"

#include "core/time/Easing.h"
#include "core/time/TimeManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/device/Input.h"

REGISTER(FloatingArea) {
    FIELDS(squareSize, desiredSize, desiredSquareSize, startPositionAnchor, customStartPosition, percentageCustomStartPosition, stickToSide,
           stickToPosition, stickAnimationDuration, stickEasing, stickToPositionDestination, percentageStickToPositionDestination,
           changeToStickToSideWhenMovedOverThreshold, moveThreshold, percentageThreshold, sideOffset, percentageSideOffset, enableThrowAway,
           hideWhenThrownAway, throwAwaySpeed);
}

namespace {

float Shorter(Vector2 size) {
    return std::min(size.x, size.y);
}
float Longer(Vector2 size) {
    return std::max(size.x, size.y);
}

template <typename T>
T Sum(const CircularBuffer<T>& buffer) {
    T sum{};
    for (const T& item : buffer) sum = sum + item;
    return sum;
}

}  // namespace

// Setting up

void FloatingArea::OnStart() {
    Initialize();
}

void FloatingArea::Initialize() {
    if (std::exchange(initialized, true)) return;
    own = &RectPlace::Of(Object());
    parent = own->ParentPlace();
    Expect(static_cast<bool>(parent), "a floating area needs a rectangle around it");
    ConfigureSize(true);
    Rest();
}

void FloatingArea::ResetArea(bool resetPosition) {
    if (!initialized) return Initialize();
    ConfigureSize(resetPosition);
    Rest();
}

void FloatingArea::Rest() {
    pointerDownFrames = -1;
    isDragging = isThrowingAway = ignoreTouch = false;
    isAtRest = true;
    timeBuffer.Clear();
    movementBuffer.Clear();
}

void FloatingArea::ConfigureSize(bool withPosition) {
    Vector2 size = squareSize ? Vector2{desiredSquareSize, desiredSquareSize} : desiredSize;
    own->SetAnchor(Anchor::BottomLeft);
    own->SetSize(size);
    realSideOffset = sideOffset * (percentageSideOffset ? Shorter(size) : 1);
    if (withPosition) Place(StartPosition(size));
}

Vector2 FloatingArea::StartPosition(Vector2 size) const {
    Vector2 room = parent->Size() - size;
    if (startPositionAnchor == StartAnchor::Custom)
        return percentageCustomStartPosition ? Vector2{customStartPosition.x * room.x, customStartPosition.y * room.y}
                                             : customStartPosition;
    int place = static_cast<int>(startPositionAnchor);
    return {room.x * static_cast<float>(place % 3) / 2, room.y * static_cast<float>(2 - place / 3) / 2};
}

// Where it sticks

void FloatingArea::SetStickToSide() {
    stickToSide = true;
    stickToPosition = false;
}
void FloatingArea::SetStickToSide(float duration, bool easing) {
    SetStickToSide();
    stickAnimationDuration = duration;
    stickEasing = easing;
}
void FloatingArea::SetStickToPosition() {
    stickToPosition = true;
    stickToSide = false;
}
void FloatingArea::SetStickToPosition(Vector2 destination, float duration, bool easing) {
    SetStickToPosition();
    stickToPositionDestination = destination;
    stickAnimationDuration = duration;
    stickEasing = easing;
}
void FloatingArea::SetStickToCurrentPosition() {
    SetStickToCurrentPosition(stickAnimationDuration, stickEasing);
}
void FloatingArea::SetStickToCurrentPosition(float duration, bool easing) {
    percentageStickToPositionDestination = false;
    SetStickToPosition(GetCurrentPosition(), duration, easing);
}
void FloatingArea::SetNoStick() {
    stickToSide = stickToPosition = false;
}

void FloatingArea::Stick() {
    Initialize();
    if (!stickToSide && !stickToPosition) return;
    pointerDownFrames = -1;
    isDragging = isAtRest = false;
    lastDragEndedAt = TimeManager::time();
    ComputeStick();
}

bool FloatingArea::HasLeftItsPlace() const {
    float threshold = moveThreshold * (percentageThreshold ? Shorter(parent->Size()) : 1);
    return changeToStickToSideWhenMovedOverThreshold && (Position() - dragStartPosition).Length() > threshold;
}

void FloatingArea::ComputeStick() {
    if (stickToPosition && HasLeftItsPlace()) SetStickToSide();
    stickOrigin = Position();
    if (stickToSide) {
        stickDestination = GetStickPosition();
    } else if (stickToPosition) {
        Vector2 room = parent->Size() - own->Size();
        Vector2 goal = stickToPositionDestination;
        stickDestination = percentageStickToPositionDestination ? Vector2{goal.x * room.x, goal.y * room.y} : goal;
    }
}

Vector2 FloatingArea::GetStickPosition() const {
    Vector2 at = Position(), room = parent->Size() - own->Size();
    float left = at.x, right = room.x - at.x, bottom = at.y, top = room.y - at.y;
    if (right <= left && right <= top && right <= bottom) return {room.x + realSideOffset, at.y};
    if (left <= top && left <= bottom) return {-realSideOffset, at.y};
    if (top <= bottom) return {at.x, room.y + realSideOffset};
    return {at.x, -realSideOffset};
}

Vector2 FloatingArea::GetValidPosition(Vector2 position) const {
    Vector2 room = parent->Size() - own->Size();
    auto hold = [&](float value, float most) { return value < -realSideOffset ? -realSideOffset : std::min(value, most + realSideOffset); };
    return {hold(position.x, room.x), hold(position.y, room.y)};
}

Vector2 FloatingArea::GetCurrentPosition() {
    Initialize();
    return Position();
}
void FloatingArea::SetPositon(Vector2 position) {
    Initialize();
    Place(position);
}

// Touch

void FloatingArea::IgnoreTouch() {
    if (pointerDownFrames < 0) {
        ignoreTouch = true;
    } else if (pointerDownFrames <= 1) {
        Place(dragStartPosition);
        Rest();
    }
}

void FloatingArea::OnDisable() {
    isTouched = false;
    timeBuffer.Clear();  // let go, not thrown
    if (isDragging && parent) OnPointerUp();
}

void FloatingArea::OnFrame() {
    const bool begins = std::exchange(isTouched, false) && Input::PointerWentDown() && !ignoreTouch;
    if (isThrowingAway) return FlyAway();
    const Vector2 pointer = Input::PointerPosition();
    if (begins) OnPointerDown(pointer);
    if (isDragging && Input::PointerWentUp()) OnPointerUp();
    ignoreTouch = false;
    if (isThrowingAway) return;
    if (isDragging)
        Drag(pointer);
    else if (!isAtRest)
        Glide();
}

void FloatingArea::OnPointerDown(Vector2 pointer) {
    pointerDownFrames = 0;
    isDragging = true;
    isAtRest = false;
    dragStartMousePosition = pointer;
    dragStartPosition = Position();
}

void FloatingArea::Drag(Vector2 pointer) {
    pointerDownFrames++;
    Vector2 before = Position();
    Place(GetValidPosition(dragStartPosition + (pointer - dragStartMousePosition) / Canvas::ScaleFactor()));
    float passed = TimeManager::deltaTime();
    if (passed <= 0) return;
    movementBuffer.PushFront((Position() - before) / Longer(parent->Size()));
    timeBuffer.PushFront(passed);
}

void FloatingArea::OnPointerUp() {
    pointerDownFrames = -1;
    isDragging = false;
    lastDragEndedAt = TimeManager::time();
    Vector2 at = Position();
    bool isTap = Scalar::Approximately(at.x, dragStartPosition.x) && Scalar::Approximately(at.y, dragStartPosition.y);
    if (isTap) {
        Place(dragStartPosition);
        isAtRest = true;
    } else if (!ThrowsAway()) {
        ComputeStick();
    }
    timeBuffer.Clear();
    movementBuffer.Clear();
}

bool FloatingArea::ThrowsAway() {
    float seconds = Sum(timeBuffer);
    Vector2 way = Sum(movementBuffer);
    if (!enableThrowAway || seconds <= 0 || way.Length() / seconds <= throwAwaySpeed) return false;
    throwAwayMovement = way / seconds * Longer(parent->Size());
    return isThrowingAway = true;
}

void FloatingArea::FlyAway() {
    Place(Position() + throwAwayMovement * TimeManager::deltaTime());
    Vector2 at = Position(), size = own->Size(), room = parent->Size();
    if (at.x >= -size.x && at.x <= room.x && at.y >= -size.y && at.y <= room.y) return;
    isThrowingAway = false;
    isAtRest = true;
    Ref<FloatingArea> self = this;
    OnThrownAway.Raise(this);
    if (self && hideWhenThrownAway) Object().SetActive(false);
}

void FloatingArea::Glide() {
    bool sticks = stickToSide || stickToPosition;
    float part = stickAnimationDuration > 0 ? static_cast<float>(TimeManager::time() - lastDragEndedAt) / stickAnimationDuration : 1;
    if (sticks && part < 1) {
        float eased = stickEasing ? Easing::EaseOutBack(part, 0, 1, 1) : part;
        return Place(stickOrigin + (stickDestination - stickOrigin) * eased);
    }
    if (sticks) Place(stickDestination);
    isAtRest = true;
}
