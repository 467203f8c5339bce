#include "ui/scrolling/ScrollerController.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/time/Clocks.h"

REGISTER(ScrollerController) {
    Field("content", &ScrollerController::scrollerContent);
    FIELDS(horizontal, initOnStart, itemsMargin, itemsSpace, itemSize, offset, slideVelThreshold, speedThreshold, lerpCoeff, snapError,
           snappingOn, autoResizeOnAwake, itemsScaleOut, changeLastSiblingEnabled, disactivateItemsOutOfScroll, useInertia,
           onActualItemIdxChanged);
    METHODS(GoToPrevious, GoToNext);
}

// Layout

void ScrollerController::OnWake() {
    if (!autoResizeOnAwake) return;
    const Vector2 screen = Canvas::SizeOnScreen();
    const float factor = horizontal ? screen.x / Canvas::referenceSize.x : screen.y / Canvas::referenceSize.y;
    itemsMargin *= factor;
    itemsSpace *= factor;
    itemSize *= factor;
}

void ScrollerController::OnStart() {
    if (initOnStart && !isInitialized) Init();
}

void ScrollerController::CollectItems() {
    Expect(static_cast<bool>(scrollerContent), "a paged scroller needs its content");
    for (SceneObject* child : scrollerContent->Object().Children())
        if (std::ranges::find(itemsPool, Ref<SceneObject>(child)) == itemsPool.end()) itemsPool.push_back(child);
}

void ScrollerController::Init(int preSize) {
    CollectItems();
    for (const Ref<SceneObject>& item : std::exchange(outOfView, {}))
        if (item && item->Parent() == &scrollerContent->Object()) item->SetActive(true);
    items.clear();
    for (SceneObject* child : scrollerContent->Object().Children())
        if (child->IsActiveSelf()) items.push_back(child);
    scrollTotItems = preSize >= 0 ? preSize : static_cast<int>(items.size());
    haveToSnap = lerping = dragging = false;

    Vector2 size = scrollerContent->SizeDelta();
    (horizontal ? size.x : size.y) = ContentLength();
    scrollerContent->SetSizeDelta(size);
    for (size_t i = 0; i < items.size(); i++) RectPlace::Of(*items[i]).SetAnchoredPosition(IdxToLocalPosition(static_cast<float>(i)));

    motion.end = scrollTotItems > 1 ? CenterOf(static_cast<float>(scrollTotItems - 1)) - CenterOf(0) : 0;
    motion.window = WindowLength();
    motion.inertia = useInertia;
    motion.JumpTo(0);
    isInitialized = true;
    MoveContent();
    Announce(0);
}

float ScrollerController::ContentLength() const {
    float count = static_cast<float>(scrollTotItems);
    return 2 * itemsMargin + count * itemSize + std::max(count - 1, 0.0f) * itemsSpace;
}
float ScrollerController::WindowLength() const {
    return horizontal ? Place().Width() : Place().Height();
}

Vector2 ScrollerController::IdxToLocalPosition(float idx) const {
    float along = CenterOf(idx) - ContentLength() / 2;
    return horizontal ? Vector2{along, 0} : Vector2{0, -along};
}

void ScrollerController::MoveContent() {
    float middle = CenterOf(0) + static_cast<float>(motion.position) - ContentLength() / 2;
    Vector2 place = scrollerContent->AnchoredPosition();
    if (horizontal)
        place.x = offset - middle;
    else
        place.y = offset + middle;
    scrollerContent->SetAnchoredPosition(place);
}

float ScrollerController::FromMiddle(Vector2 localPosition) const {
    const Vector2 content = scrollerContent->AnchoredPosition();
    return horizontal ? localPosition.x + content.x : -(localPosition.y + content.y);
}

// Positions

float ScrollerController::GetNormalizedScrollPos() const {
    return static_cast<float>(motion.Part());
}
void ScrollerController::SetNormalizedScrollPos(float value) {
    motion.position = value * motion.end;
    if (isInitialized) MoveContent();
}
int ScrollerController::GetNearestIdx(float normalized) const {
    if (scrollTotItems <= 1) return 0;
    return std::clamp(static_cast<int>(std::ceil(Scalar::Clamp01(normalized) / Step() - 0.5f)), 0, scrollTotItems - 1);
}

void ScrollerController::SetScrollActualItemIdx(int value) {
    lerping = false;
    motion.JumpTo(0);
    SetNormalizedScrollPos(scrollTotItems > 1 ? GetNormalizedSnap(value) : 0);
    Announce(value);
    if (itemsScaleOut != 1) UpdateItemsScaleOut();
    LetGo();
}

void ScrollerController::GoToPrevious() {
    GlideTo(GetNearestIdx(GetNormalizedScrollPos()) - 1);
}
void ScrollerController::GoToNext() {
    GlideTo(GetNearestIdx(GetNormalizedScrollPos()) + 1);
}
void ScrollerController::GlideTo(int idx) {
    if (idx < 0 || idx >= scrollTotItems) return;
    haveToSnap = false;
    lerping = true;
    snapValueTo = GetNormalizedSnap(idx);
}

void ScrollerController::SetupMinMaxDragIdx(float minIdx, float maxIdx) {
    withDragLimit = true;
    dragMinIdx = std::min(minIdx, maxIdx);
    dragMaxIdx = std::max(minIdx, maxIdx);
}

// Dragging

void ScrollerController::OnDragPossible(PointerEvent& event) {
    motion.Grab();
    outer.OnDragPossible(Object(), event);
}

void ScrollerController::OnBeginDrag(PointerEvent& event) {
    if (OuterDrag::RunsAcross(event) != horizontal && outer.Begin(Object(), event)) return;
    if (!isInitialized) return;
    lerping = haveToSnap = false;
    dragging = true;
    motion.Grab();
    grabbed = motion.position;
    grabbedAt = Place().FromScreen(event.position);
}

void ScrollerController::OnDrag(PointerEvent& event) {
    if (outer.Continue(event) || !dragging) return;
    Vector2 moved = Place().FromScreen(event.position) - grabbedAt;
    motion.Follow(grabbed, horizontal ? -moved.x : moved.y);
    HoldWithinLimit();
    MoveContent();
}

void ScrollerController::OnEndDrag(PointerEvent& event) {
    if (outer.End(event) || !dragging) return;
    dragging = false;
    LetGo();
}

void ScrollerController::LetGo() {
    haveToSnap = justReleased = true;
    releaseSpeed = 0;
}

void ScrollerController::OnPause(bool) {
    if (dragging) LetGo();
    dragging = false;
}
void ScrollerController::OnDisable() {
    if (dragging) LetGo();
    dragging = false;
    outer.Forget();
}

// The frame

void ScrollerController::FrameStep() {
    if (!snappingOn || !isInitialized) return;
    bool moves = IsMoving();
    if (haveToSnap) DecideSnap();
    if (lerping)
        Settle();
    else if (dragging)
        motion.Hold(FrameTime::RealDelta());
    else if (motion.Run(FrameTime::RealDelta()))
        MoveContent();
    HoldWithinLimit();
    if (itemsScaleOut != 1 && moves) UpdateItemsScaleOut();
    if (scrollTotItems == 0) return;
    NoticeActualItem();
    if (disactivateItemsOutOfScroll) SwitchItemsOutOfView();
}

/// It runs on until it is slow enough, then an item is chosen.
void ScrollerController::DecideSnap() {
    if (std::exchange(justReleased, false)) return;
    float speed = static_cast<float>(motion.velocity);
    if (std::abs(speed) > std::abs(releaseSpeed)) releaseSpeed = speed;
    if (std::abs(speed) >= slideVelThreshold) return;

    float position = GetNormalizedScrollPos();
    int first = 0, last = scrollTotItems - 1;
    if (withDragLimit) {
        first = static_cast<int>(std::ceil(dragMinIdx));
        last = std::min(static_cast<int>(std::floor(dragMaxIdx)), last);
    }
    const int nearest = std::clamp(GetNearestIdx(position), first, std::max(first, last));
    int goal = nearest;
    if (releaseSpeed > speedThreshold && position > GetNormalizedSnap(nearest)) goal++;
    if (releaseSpeed < -speedThreshold && position < GetNormalizedSnap(nearest)) goal--;
    if (goal < first || goal > last) goal = nearest;

    haveToSnap = false;
    lerping = true;
    snapValueTo = GetNormalizedSnap(goal);
}

void ScrollerController::Settle() {
    float position = Scalar::Lerp(GetNormalizedScrollPos(), snapValueTo, FrameTime::Delta() * lerpCoeff);
    if (std::abs(position - snapValueTo) < snapError) {
        position = snapValueTo;
        lerping = false;
    }
    motion.velocity = 0;
    SetNormalizedScrollPos(position);
}

void ScrollerController::HoldWithinLimit() {
    if (!withDragLimit || scrollTotItems == 0) return;
    double length = itemSize + itemsSpace, held = std::clamp(motion.position, dragMinIdx * length, dragMaxIdx * length);
    if (held == motion.position) return;
    motion.JumpTo(held);
    MoveContent();
}

void ScrollerController::NoticeActualItem() {
    int nearest = GetNearestIdx(GetNormalizedScrollPos());
    if (nearest != scrollActualItemIdx) Announce(nearest);
}

void ScrollerController::Announce(int idx) {
    scrollActualItemIdx = idx;
    onActualItemIdxChanged.Invoke(static_cast<double>(idx));
    if (changeLastSiblingEnabled && idx >= 0 && idx < static_cast<int>(items.size()) && items[idx]) items[idx]->SetAsLastSibling();
}

void ScrollerController::UpdateItemsScaleOut() {
    for (size_t i = 0; i < items.size(); i++) {
        if (!items[i] || itemSize <= 0) continue;
        const Vector2 place = IdxToLocalPosition(static_cast<float>(i));
        float away = FromMiddle(place);
        float scale = Scalar::Lerp(1, itemsScaleOut, std::abs(away) / itemSize);
        float shift = Scalar::Sign(-away) * itemSize * (1 - scale) / 2;  // towards the middle, so that no gap opens
        RectPlace::Of(*items[i]).SetAnchoredPosition(place + (horizontal ? Vector2{shift, 0} : Vector2{0, -shift}));
        items[i]->SetLocalScale(Vector3::one * scale);
    }
}

void ScrollerController::SwitchItemsOutOfView() {
    float half = WindowLength() / 2 + (horizontal ? 0 : 2 * itemSize);
    for (const Ref<SceneObject>& item : items) {
        if (!item) continue;
        const bool isInView = std::abs(FromMiddle(RectPlace::Of(*item).AnchoredPosition())) - itemSize / 2 <= half;
        if (isInView == item->IsActiveSelf()) continue;
        item->SetActive(isInView);
        if (isInView)
            std::erase(outOfView, item);
        else
            outOfView.push_back(item);
    }
}

// The pool

SceneObject* ScrollerController::GetItemFromPool(int idx, bool activate) {
    if (idx < 0 || idx >= ItemsPoolSize() || !itemsPool[idx]) return nullptr;
    SceneObject& item = *itemsPool[idx];
    if (item.Parent() != &scrollerContent->Object()) item.SetParent(&scrollerContent->Object(), Keep::Local);
    if (activate) item.SetActive(true);
    item.SetSiblingIndex(idx);
    return &item;
}

void ScrollerController::ClearPool() {
    for (const Ref<SceneObject>& item : std::exchange(itemsPool, {}))
        if (item) item->Destroy();
    items.clear();
    outOfView.clear();
}

void ScrollerController::DeattachChild(int idx) {
    if (idx < 0 || idx >= scrollerContent->Object().ChildCount()) return;
    SceneObject& child = *scrollerContent->Object().Child(idx);
    child.SetParent(Object().Parent(), Keep::Local);
    child.SetActive(false);
}
