#include "engine/canvas/RecyclingList.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/PointerRelay.h"
#include "engine/canvas/ScrollBar.h"
#include "engine/data/Meanwhile.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"

REGISTER(RecyclingList) {
    FIELDS(horizontal, itemTemplate, content, padding, spacing, itemSize, dragEnabled, inertia, elastic, bar);
}

void RowHolder::Init(const SceneObject& rowTemplate, SceneObject& content, int index) {
    itemIndex = index;
    SceneObject& made = SceneObject::Clone(rowTemplate, &content);
    root = &made;
    place = &RectPlace::Of(made);
    CollectViews();
    made.SetActive(true);
}

void RecyclingList::InitHolder(RowHolder& holder, int itemIndex, SceneObject* rowTemplate) {
    if (!rowTemplate) rowTemplate = itemTemplate.Get();
    Expect(rowTemplate != nullptr, "a recycling list has no item template");
    rowTemplate->SetActive(false);
    holder.Init(*rowTemplate, content->Object(), itemIndex);
}

// Items

void RecyclingList::Initialize() {
    if (*initialized) return;
    initialized = true;
    if (!content) {
        SceneObject* found = Object().FindDeep("content");
        content = found ? &RectPlace::Of(*found) : &Place();
    }
    if (!itemTemplate && content->Object().ChildCount() > 0) itemTemplate = content->Object().Child(0);
    MeasureTemplate();
    if (itemTemplate) itemTemplate->SetActive(false);
    if (bar) SetScrollBar(bar.Get());
}

void RecyclingList::MeasureTemplate() {
    if (!itemTemplate) return;
    Vector2 size = RectPlace::Of(*itemTemplate).Size();
    templateSize = horizontal ? size.x : size.y;
}

float RecyclingList::DefaultItemSize() const {
    if (itemSize > 0) return itemSize;
    return templateSize > 0 ? templateSize : 100;
}

void RecyclingList::ResetItems(int count, bool keepPosition) {
    Initialize();
    MeasureTemplate();  // games resize it to the screen
    RecycleAll();
    sizes.clear();
    for (int i = 0; i < count; i++) sizes.push_back(SizeOfItem(i));
    startsAreOld = true;
    if (!keepPosition) {
        CancelScroll();
        motion.JumpTo(0);
    }
    Measure();
    if (keepPosition) motion.position = std::clamp(motion.position, 0.0, motion.end);
    PlaceRows();
}

void RecyclingList::InsertItems(int at, int count) {
    Initialize();
    Expect(at >= 0 && at <= ItemCount() && count >= 0, "items were inserted outside of the list");
    std::vector<float> more;
    for (int i = 0; i < count; i++) more.push_back(SizeOfItem(at + i));
    double before = StartOf(at);
    sizes.insert(sizes.begin() + at, more.begin(), more.end());
    startsAreOld = true;
    for (auto& row : *rows)
        if (row->itemIndex >= at) row->itemIndex += count;
    if (before < motion.position) motion.position += StartOf(at + count) - before;  // what is seen stays
    PlaceRows();
}

void RecyclingList::RemoveItems(int at, int count) {
    Expect(at >= 0 && count >= 0 && at + count <= ItemCount(), "items were removed outside of the list");
    double start = StartOf(at), removed = StartOf(at + count) - start;
    sizes.erase(sizes.begin() + at, sizes.begin() + at + count);
    startsAreOld = true;
    for (size_t i = rows->size(); i-- > 0;) {
        int& index = (*rows)[i]->itemIndex;
        if (index >= at + count) {
            index -= count;
        } else if (index >= at) {
            spare->push_back(std::move((*rows)[i]));
            rows->erase(rows->begin() + static_cast<ptrdiff_t>(i));
        }
    }
    if (start < motion.position) motion.position = std::max(start, motion.position - removed);
    Measure();
    motion.position = std::min(motion.position, motion.end);
    PlaceRows();
}

void RecyclingList::Refresh() {
    Initialize();
    MeasureTemplate();
    RecycleAll();
    for (int i = 0; i < ItemCount(); i++) sizes[static_cast<size_t>(i)] = SizeOfItem(i);
    startsAreOld = true;
    Measure();
    motion.position = std::clamp(motion.position, 0.0, motion.end);
    PlaceRows();
}

void RecyclingList::ResizeItem(int itemIndex, float size) {
    Expect(itemIndex >= 0 && itemIndex < ItemCount(), "an item that isn't there was resized");
    float& known = sizes[static_cast<size_t>(itemIndex)];
    if (known == size) return;
    if (StartOf(itemIndex) + known <= motion.position) motion.position += size - known;
    known = size;
    startsAreOld = true;
    PlaceRows();
}

// Where items stand: units from the start of the list, with its padding

void RecyclingList::UpdateStarts() const {
    if (!startsAreOld && starts.size() == sizes.size() + 1) return;
    starts.resize(sizes.size() + 1);
    double at = horizontal ? padding.left : padding.top;
    for (size_t i = 0; i < sizes.size(); i++) {
        starts[i] = at;
        at += sizes[i] + spacing;
    }
    starts.back() = at;
    startsAreOld = false;
}

double RecyclingList::StartOf(int itemIndex) const {
    return UpdateStarts(), starts[static_cast<size_t>(itemIndex)];
}

int RecyclingList::ItemAt(double place) const {
    UpdateStarts();
    auto after = std::upper_bound(starts.begin(), starts.end(), place);
    return std::clamp(static_cast<int>(after - starts.begin()) - 1, 0, std::max(ItemCount() - 1, 0));
}

double RecyclingList::ContentSize() const {
    double end = horizontal ? padding.right : padding.bottom;
    return StartOf(ItemCount()) - (ItemCount() > 0 ? spacing : 0) + end;
}

float RecyclingList::WindowSize() const {
    const RectPlace& window = content ? *content : Place();
    return horizontal ? window.Width() : window.Height();
}

void RecyclingList::Measure() {
    motion.inertia = inertia;
    motion.elastic = elastic;
    motion.window = WindowSize();
    motion.end = std::max(ContentSize() - motion.window, 0.0);
}

// Rows

RowHolder* RecyclingList::VisibleHolder(int number) const {
    return number >= 0 && number < VisibleCount() ? (*rows)[static_cast<size_t>(number)].get() : nullptr;
}
RowHolder* RecyclingList::HolderOf(int itemIndex) const {
    for (const auto& row : *rows)
        if (row->itemIndex == itemIndex) return row.get();
    return nullptr;
}

void RecyclingList::RecycleAll() {
    for (auto& row : *rows) spare->push_back(std::move(row));
    rows->clear();
}

std::unique_ptr<RowHolder> RecyclingList::TakeHolder(int itemIndex) {
    for (size_t i = spare->size(); i-- > 0;) {
        if (!(*spare)[i]->root || !IsRecyclable(*(*spare)[i], itemIndex)) continue;
        std::unique_ptr<RowHolder> row = std::move((*spare)[i]);
        spare->erase(spare->begin() + static_cast<ptrdiff_t>(i));
        row->itemIndex = itemIndex;
        row->root->SetActive(true);
        return row;
    }
    std::unique_ptr<RowHolder> row = CreateViewsHolder(itemIndex);
    Expect(row && row->root, "an adapter made a row without an object");
    row->itemIndex = itemIndex;
    return row;
}

void RecyclingList::PlaceRows() {
    needsPlacing = true;
    if (placing || !*initialized) return;  // a row that is being filled has changed the list: once more below
    for (int round = 0; needsPlacing && round < 10; round++) {
        const Meanwhile filling(placing, true);
        needsPlacing = false;
        Measure();
        while (FillWindow()) {
        }
    }
    for (auto& row : *rows) PlaceRow(*row);
    for (auto& row : *spare)
        if (row->root) row->root->SetActive(false);
    shownOffset = motion.position;
    shownWindow = static_cast<float>(motion.window);
    if (bar) bar->Show(motion.Part(), motion.window / std::max(ContentSize(), 1.0));
}

/// Gives back rows that went out of sight and fills one that came into it. False when nothing is missing any more.
bool RecyclingList::FillWindow() {
    int first = 0, last = -1;
    if (ItemCount() > 0 && motion.window > 0) {
        first = ItemAt(motion.position);
        last = ItemAt(motion.position + motion.window - 0.01);
    }
    for (size_t i = rows->size(); i-- > 0;) {
        int index = (*rows)[i]->itemIndex;
        if (index >= first && index <= last && (*rows)[i]->root) continue;
        spare->push_back(std::move((*rows)[i]));
        rows->erase(rows->begin() + static_cast<ptrdiff_t>(i));
    }
    for (int index = first; index <= last; index++) {
        size_t at = static_cast<size_t>(index - first);
        if (at < rows->size() && (*rows)[at]->itemIndex == index) continue;
        std::unique_ptr<RowHolder> row = TakeHolder(index);
        RowHolder& filled = *row;
        rows->insert(rows->begin() + static_cast<ptrdiff_t>(std::min(at, rows->size())), std::move(row));
        PlaceRow(filled);  // it may ask for its size
        UpdateViewsHolder(filled);
        return true;
    }
    return false;
}

void RecyclingList::PlaceRow(RowHolder& row) {
    if (!row.place) return;
    RectPlace& place = *row.place;
    float at = static_cast<float>(StartOf(row.itemIndex) - motion.position), size = sizes[static_cast<size_t>(row.itemIndex)];
    if (horizontal) {
        place.SetAnchorMin({0, 0});
        place.SetAnchorMax({0, 1});
        place.SetPivot({0, 0.5f});
        place.SetSizeDelta({size, -padding.Down()});
        place.SetAnchoredPosition({at, (padding.bottom - padding.top) / 2});
    } else {
        place.SetAnchorMin({0, 1});
        place.SetAnchorMax({1, 1});
        place.SetPivot({0.5f, 1});
        place.SetSizeDelta({-padding.Across(), size});
        place.SetAnchoredPosition({(padding.left - padding.right) / 2, -at});
    }
}

// Scrolling

double RecyclingList::NormalizedPosition() const {
    return 1 - motion.Part();
}
void RecyclingList::SetNormalizedPosition(double part) {
    Measure();
    SetOffset((1 - part) * motion.end);
}
Vector2 RecyclingList::Velocity() const {
    float speed = static_cast<float>(motion.velocity);
    return horizontal ? Vector2{-speed, 0} : Vector2{0, speed};
}
void RecyclingList::SetVelocity(Vector2 velocity) {
    motion.velocity = horizontal ? -velocity.x : velocity.y;
}
void RecyclingList::StopMovement() {
    CancelScroll();
    motion.velocity = 0;
}
void RecyclingList::SetOffset(double units) {
    StopMovement();
    motion.JumpTo(units);
    PlaceRows();
}

double RecyclingList::GoalFor(int itemIndex, float offset, float itemPivot) const {
    double point = StartOf(itemIndex) + static_cast<double>(sizes[static_cast<size_t>(itemIndex)] * itemPivot);
    return std::clamp(point - motion.window * static_cast<double>(offset), 0.0, motion.end);
}

void RecyclingList::ScrollTo(int itemIndex, float offset, float itemPivot) {
    if (itemIndex < 0 || itemIndex >= ItemCount()) return;
    Measure();
    SetOffset(GoalFor(itemIndex, offset, itemPivot));
}

bool RecyclingList::SmoothScrollTo(int itemIndex, float seconds, float offset, float itemPivot, std::function<void()> done) {
    if (itemIndex < 0 || itemIndex >= ItemCount()) return false;
    StopMovement();
    glide = {motion.position, itemIndex, offset, itemPivot, std::max(seconds, 0.001f), 0, std::move(done)};
    return true;
}
void RecyclingList::CancelScroll() {
    glide = {};
}

void RecyclingList::RunGlide(float seconds) {
    glide.time += seconds;
    float part = Scalar::Clamp01(glide.time / glide.seconds), eased = 1 - (1 - part) * (1 - part) * (1 - part);
    double goal =
        GoalFor(std::min(glide.item, ItemCount() - 1), glide.offset, glide.itemPivot);  // rows may have changed their size meanwhile
    motion.position = glide.from + (goal - glide.from) * static_cast<double>(eased);
    if (part < 1) return;
    std::function<void()> done = std::move(glide.done);
    glide = {};
    if (done) done();
}

void RecyclingList::OnLateFrame() {
    if (!*initialized) return;
    Measure();
    float seconds = FrameTime::RealDelta();
    if (glide.item >= 0 && ItemCount() > 0)
        RunGlide(seconds);
    else if (dragging)
        motion.Hold(seconds);
    else
        motion.Run(seconds);

    bool moved = motion.position != shownOffset;
    if (moved || needsPlacing || static_cast<float>(motion.window) != shownWindow) PlaceRows();
    if (moved) Scrolled.Raise(NormalizedPosition());
    OnListFrame();
}

void RecyclingList::SetScrollBar(ScrollBar* newBar) {
    if (bar) bar->Moved.RemoveAll(this);
    bar = newBar;
    if (bar) bar->Moved.Do(this, [this](float part) { SetNormalizedPosition(1 - static_cast<double>(part)); });
}

void RecyclingList::OnWake() {
    Initialize();
}
void RecyclingList::OnDisable() {
    dragging = false;
    outer.Forget();
    StopMovement();
}

// Dragging

void RecyclingList::OnDragPossible(PointerEvent& event) {
    StopMovement();
    outer.OnDragPossible(Object(), event);
}

void RecyclingList::OnBeginDrag(PointerEvent& event) {
    const bool isOurs = dragEnabled && OuterDrag::RunsAcross(event) == horizontal;
    if (!isOurs && outer.Begin(Object(), event)) return;
    if (!dragEnabled) return;
    Initialize();
    Measure();
    dragging = true;
    motion.Grab();
    grabbedAt = motion.position;
    grabbed = content->FromScreen(event.position);
}

void RecyclingList::OnDrag(PointerEvent& event) {
    if (outer.Continue(event) || !dragging) return;
    Vector2 moved = content->FromScreen(event.position) - grabbed;
    motion.Follow(grabbedAt, horizontal ? -moved.x : moved.y);
}

void RecyclingList::OnEndDrag(PointerEvent& event) {
    OnListEndDrag(event);
    dragging = false;
    outer.End(event);
}

void RecyclingList::OnWheel(PointerEvent& event) {
    if (!horizontal && dragEnabled) return motion.Push(event.wheel);
    PointerRelay::Send(PointerRelay::Nearest<DragHandler>(Object().Parent()), &DragHandler::OnWheel, event);
}
