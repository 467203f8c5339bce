#include "ui/scrolling/UISectionScroller.h"

#include <algorithm>

#include "core/time/Easing.h"
#include "engine/canvas/Canvas.h"
#include "engine/data/Log.h"
#include "engine/device/Input.h"
#include "engine/time/Clocks.h"

REGISTER(UIScrollableArea) {
    FIELDS(scrollAnchor);
}
REGISTER(UISectionScroller) {
    FIELDS(MyScroller);
    Field("content", &UISectionScroller::MyScrollerContent);
    FIELDS(UpperPlaceholder, LowerPlaceholder, HandleScrollableAreasDeactivation, limitPositionTop, limitPositionBot, limitYTopPosition,
           limitYBotPosition, Immediate);
}

namespace {
constexpr int mostPhases = 10'000;        // more than any section has: one that never ends would stop the game
constexpr float sightMargin = 0.1f;       // of the window: sections this near to it count as seen
constexpr double budgetPerFrame = 0.006;  // seconds that revealing a part should take
}  // namespace

// One section

float UISectionScroller::Area::Height() const {
    if (isOff) return heightWhenOff;
    return area->Object().IsActiveSelf() ? rect->Height() : 0;  // some hide themselves while they have nothing to offer
}

void UISectionScroller::Area::SwitchOff() {
    if (isOff || !area->Object().IsActiveSelf()) return;
    heightWhenOff = rect->Height();
    isOff = true;
    area->Object().SetActive(false);
}

void UISectionScroller::Area::SwitchOn() {
    if (!std::exchange(isOff, false)) return;
    area->Object().SetActive(true);
}

void UISectionScroller::Area::Instantiate() {
    Expect(instantiationStep < mostPhases, "a section never finished building itself");
    isInstantiated = area->OnInstantiate(instantiationStep++);
}

void UISectionScroller::Area::Show(bool fromAbove) {
    Expect(showingStep < mostPhases, "a section never finished showing itself");
    isShowing = !(area->OnShow(showingStep++, fromAbove) && isInstantiated);
}

void UISectionScroller::Area::BuildWhole() {
    while (!isInstantiated) Instantiate();
    showingStep = 0;
    do Show(true);
    while (isShowing);
}

// Setting up

void UISectionScroller::Initialize() {
    if (std::exchange(initialized, true)) return;
    if (!MyScroller) MyScroller = Get<ControllableScrollRect>();
    Expect(MyScroller && MyScrollerContent && UpperPlaceholder && LowerPlaceholder, "a section scroller lacks parts of its template");
    MyScroller->OnUserDrag.Once(this, &UISectionScroller::OnUserDrag);
    MyScroller->Scrolled.Once(this, &UISectionScroller::OnValueChanged);
}

void UISectionScroller::SetHeader(RectPlace& newHeader) {
    header = &newHeader;
    newHeader.Object().SetParent(&MyScrollerContent->Object(), Keep::Local);
    newHeader.Object().SetAsFirstSibling();
}

float UISectionScroller::HeaderHeight() const {
    const bool isHere = header && header->Object().Parent() == &MyScrollerContent->Object();
    return isHere ? header->Height() : 0;
}

void UISectionScroller::Configure(std::vector<ScrollableAreaConfiguration> configurations, const std::string& newStartAt, float offset) {
    DeleteAll();
    SetScrollPosition(0);
    templates = std::move(configurations);
    startAt = newStartAt;
    startAtOffset = offset;
    generationState = GenerationState::CreatingStart;
    MyScroller->vertical = false;
    if (Immediate) FrameStep();
}

void UISectionScroller::RefreshData(const std::vector<ScrollableAreaConfiguration>& configurations) {
    for (const ScrollableAreaConfiguration& configuration : configurations)
        if (UIScrollableArea* area = GetArea(configuration.Name)) area->OnRefreshData(configuration.Data);
}

void UISectionScroller::Renew(std::vector<ScrollableAreaConfiguration> configurations) {
    const auto isAsBefore = [this](const ScrollableAreaConfiguration& each) {
        UIScrollableArea* area = GetArea(each.Name);
        return (area ? area : each.Template.Get())->ShouldExist() == (area != nullptr);
    };
    if (std::ranges::all_of(configurations, isAsBefore)) return RefreshData(configurations);
    if (Input::PointerIsDown()) {
        renewal = std::move(configurations);
        return;
    }
    Wish wish = pendingAnimation;
    if (glide.IsRunning())
        wish = {areas[glide.area].name, glide.seconds - static_cast<float>(FrameTime::Now() - glide.start), glide.offset,
                glide.forcedOnTop};
    const int middle = AreaAt(ScrollPosition() - HeaderHeight() + WindowHeight() / 2);
    if (middle < 0 || generationState < GenerationState::Initializing) {
        Configure(std::move(configurations), std::string(startAt), startAtOffset);
    } else {
        const Area& looked = areas[static_cast<size_t>(middle)];
        const float place = ScrollPosition() - TopOf(looked);
        Configure(std::move(configurations), std::string(looked.name));
        keptPlace = place;
    }
    pendingAnimation = std::move(wish);
}

void UISectionScroller::DeleteAll() {
    Initialize();
    if (CanvasGroup* group = Get<CanvasGroup>()) group->SetAlpha(0);  // until the new start stands
    for (Area& area : std::exchange(areas, {})) {
        if (!area.area) continue;
        if (area.place == Place::Visible) area.area->OnHide();
        area.area->OnDestroying();
        area.area->Object().DestroyNow();
        if (area.spacing) area.spacing->Object().DestroyNow();
    }
    order.clear();
    framesToWait = 0;
    glide = {};
    pendingAnimation = {};
    renewal.clear();
    seen = -1;
    sortedHeight = -1;
    generationState = GenerationState::None;
    SizePlaceholders();
}

// The frame

void UISectionScroller::FrameStep() {
    Initialize();
    if (generationState == GenerationState::None) return;
    if (!renewal.empty() && !Input::PointerIsDown()) Renew(std::exchange(renewal, {}));
    if (generationState == GenerationState::CreatingStart) CreateStart();
    if (generationState == GenerationState::CreatingStart) return;
    if (generationState == GenerationState::Creating) return GoToStart();

    if (CanvasGroup* group = Get<CanvasGroup>()) group->SetAlpha(1);
    if (generationState == GenerationState::Initializing) BuildOn();
    if (glide.IsRunning()) Move();
    SortAreas(false);
    RevealOn();
    KeepSeenInPlace();
}

void UISectionScroller::CreateStart() {
    if (WindowHeight() <= 0) return;  // the window isn't laid out yet
    for (const ScrollableAreaConfiguration& configuration : templates) CreateArea(configuration);
    BuildStart();
    generationState = GenerationState::Creating;
}

void UISectionScroller::CreateArea(const ScrollableAreaConfiguration& configuration) {
    if (!configuration.Template) return Log::Warning("The section {} has no template", configuration.Name);
    UIScrollableArea& area = SceneObject::Clone(*configuration.Template, &MyScrollerContent->Object());
    area.Object().SetActive(true);
    if (!area.ShouldExist()) return area.Object().DestroyNow();
    area.Object().SetSiblingIndex(LowerPlaceholder->Object().SiblingIndex());

    Area record;
    record.name = configuration.Name;
    record.area = &area;
    record.rect = &RectPlace::Of(area.Object());
    if (configuration.Spacing > 0) {
        SceneObject& spacing = SceneObject::Create("Spacing", &MyScrollerContent->Object());
        record.spacing = &RectPlace::Of(spacing);
        record.spacing->SetSize({0, configuration.Spacing});
        spacing.SetSiblingIndex(LowerPlaceholder->Object().SiblingIndex());
    }
    order.push_back(static_cast<int>(areas.size()));
    areas.push_back(record);
    area.OnCreate(configuration.Data, *this);
}

/// The section to start at, those after it that fill the window, and those before it that are seen, at least one for the first pull.
void UISectionScroller::BuildStart() {
    int start = startAt.empty() ? 0 : IndexOf(startAt);
    if (start < 0) return;
    float above = 0;
    for (int i = start - 1; i >= 0 && (i == start - 1 || above < -keptPlace.value_or(0)); i--) {
        areas[i].BuildWhole();
        above += areas[i].Height() + areas[i].Gap();
    }
    float filled = start > 0 ? 0 : HeaderHeight();
    for (size_t i = start; i < areas.size() && filled <= WindowHeight(); i++) {
        areas[i].place = Place::Visible;
        areas[i].BuildWhole();
        filled += areas[i].Height();
    }
}

void UISectionScroller::GoToStart() {
    const int start = IndexOf(startAt);
    const std::optional<float> kept = std::exchange(keptPlace, {});
    const float position = start < 0 ? 0 : kept ? std::max(TopOf(areas[start]) + *kept, 0.0f) : PositionFor(areas[start]);
    SetScrollPosition(position + startAtOffset);
    RememberSeen();
    generationState = GenerationState::Initializing;
    MyScroller->vertical = true;
    if (const Wish wish = std::exchange(pendingAnimation, {}); !wish.area.empty())
        AnimateTo(wish.area, wish.seconds, wish.offset, wish.forcedOnTop);
}

void UISectionScroller::BuildOn() {
    auto next = std::ranges::find(areas, false, &Area::isInstantiated);
    if (next != areas.end()) return next->Instantiate();
    SortAreas(true);
    generationState = GenerationState::Idle;
}

void UISectionScroller::SetInstantiationStateForArea(const UIScrollableArea& area, int customIndex) {
    for (Area& record : areas) {
        if (record.area != &area) continue;
        record.SwitchOn();  // its height may change
        record.isInstantiated = false;
        record.instantiationStep = record.showingStep = customIndex;
    }
    generationState = GenerationState::Initializing;
}

// What is in sight

void UISectionScroller::SortAreas(bool force) {
    float position = ScrollPosition(), height = MyScrollerContent->Height();
    if (!force && position == sortedAt && height == sortedHeight) return;
    sortedAt = position;
    sortedHeight = height;

    const float window = WindowHeight(), margin = window * sightMargin;
    float top = HeaderHeight() - position;
    for (int index : std::vector(order)) {
        Area& area = areas[index];
        const float bottom = top + area.Height();
        if (bottom < -margin)
            Hide(area, Place::UpperHidden);
        else if (top > window + margin)
            Hide(area, Place::LowerHidden);
        else if (area.place != Place::Visible)
            Appear(area);
        top = bottom + area.Gap();
    }
    SizePlaceholders();
}

void UISectionScroller::Hide(Area& area, Place place) {
    const bool wasVisible = std::exchange(area.place, place) == Place::Visible;
    if (wasVisible) {
        area.isShowing = false;
        area.area->OnHide();
    }
    if (HandleScrollableAreasDeactivation && area.isInstantiated) area.SwitchOff();  // until then it may still grow
}

void UISectionScroller::Appear(Area& area) {
    area.place = Place::Visible;
    area.SwitchOn();
    if (!area.isInstantiated && area.instantiationStep == 0) area.Instantiate();
    area.showingStep = 0;
    area.Show(IsFromAbove(area));
}

/// Sections that are switched off leave their room to the placeholders.
void UISectionScroller::SizePlaceholders() {
    float above = 0, below = 0;
    for (const Area& area : areas)
        if (area.isOff) (area.place == Place::UpperHidden ? above : below) += area.heightWhenOff;
    if (UpperPlaceholder->Height() != above) UpperPlaceholder->SetHeight(above);
    if (LowerPlaceholder->Height() != below) LowerPlaceholder->SetHeight(below);
}

/// Sections above the window may grow while they are built; the player's view doesn't jump for that.
void UISectionScroller::KeepSeenInPlace() {
    const float moved = seen >= 0 ? TopOf(areas[seen]) - seenTop : 0;
    if (moved != 0) {
        SetScrollPosition(ScrollPosition() + moved);
        glide.from += moved;
    }
    RememberSeen();
}

void UISectionScroller::RememberSeen() {
    seen = AreaAt(ScrollPosition() - HeaderHeight());
    if (seen >= 0) seenTop = TopOf(areas[seen]);
}

int UISectionScroller::AreaAt(float height) const {
    int found = -1;
    float top = 0;
    for (int index : order) {
        found = index;
        top += areas[index].Height() + areas[index].Gap();
        if (top > height) break;
    }
    return found;
}

void UISectionScroller::RevealOn() {
    if (--framesToWait > 0) return;
    auto next = std::ranges::find(areas, true, &Area::isShowing);
    if (next == areas.end()) return;
    double begin = RealTime::Now();
    while (!next->isInstantiated && next->instantiationStep <= next->showingStep) next->Instantiate();
    next->Show(IsFromAbove(*next));
    framesToWait = static_cast<int>((RealTime::Now() - begin) / budgetPerFrame) + 1;
}

// Scrolling

void UISectionScroller::SetScrollPosition(float y) {
    MyScrollerContent->SetAnchoredPosition({0, y});
}

float UISectionScroller::TopOf(const Area& wanted) const {
    float top = 0;
    for (int index : order) {
        const Area& area = areas[index];
        if (&area == &wanted) break;
        top += area.Height() + area.Gap();
    }
    return top;
}

float UISectionScroller::PositionFor(const Area& area) const {
    const float window = WindowHeight(), end = std::max(MyScrollerContent->Height() - window, 0.0f);
    const float anchor = area.area->scrollAnchor;
    const bool toTop = anchor == 1;
    const float point = HeaderHeight() + TopOf(area) + (toTop ? 0 : area.Height() * anchor);
    if (point < window / 2) return 0;
    return std::min(toTop ? point : point - window / 2, end);
}

void UISectionScroller::AnimateTo(const std::string& name, float duration, float offset, bool forcedOnTop) {
    if (generationState >= GenerationState::Initializing) return AnimateTo(IndexOf(name), duration, offset, forcedOnTop);
    pendingAnimation = {name, duration, offset, forcedOnTop};
}

void UISectionScroller::AnimateTo(int index, float duration, float offset, bool forcedOnTop) {
    if (index < 0 || index >= static_cast<int>(areas.size())) return;
    ResetScroll();
    glide = {index, FrameTime::Now(), duration, ScrollPosition(), offset, forcedOnTop};
    pendingAnimation = {};
}

/// The goal is asked for in each frame: sections on the way may still be growing.
void UISectionScroller::Move() {
    const Area& area = areas[glide.area];
    const float goal = (glide.forcedOnTop ? HeaderHeight() + TopOf(area) : PositionFor(area)) + glide.offset;
    const float elapsed = static_cast<float>(FrameTime::Now() - glide.start);
    if (elapsed >= glide.seconds) glide = {};
    SetScrollPosition(glide.IsRunning() ? Easing::EaseOutQuad(elapsed, glide.from, goal - glide.from, glide.seconds) : goal);
}

void UISectionScroller::SetCanScroll(bool canScroll) {
    scrollEnabled = canScroll;
    if (!canScroll) ResetScroll();
}
void UISectionScroller::ResetScroll() {
    Initialize();
    MyScroller->StopMovement();
    MyScroller->CanContinueDrag = false;
}
void UISectionScroller::SetInertiaActive(bool active) {
    Initialize();
    MyScroller->inertia = active;
}

void UISectionScroller::OnUserDrag() {
    if (!scrollEnabled) return;
    MyScroller->CanContinueDrag = true;
    glide = {};
    pendingAnimation = {};
}

void UISectionScroller::OnValueChanged(Vector2) {
    const float position = ScrollPosition(), end = limitYBotPosition + MyScrollerContent->Height();
    IsLimitingPosition = true;
    if (limitPositionTop && limitYTopPosition > position)
        SetScrollPosition(limitYTopPosition);
    else if (limitPositionBot && position + WindowHeight() > end)
        SetScrollPosition(end - WindowHeight());
    else
        IsLimitingPosition = false;
    ForAll([](Area& area) {
        if (area.place == Place::Visible) area.area->OnScroll(0, 0);
    });
}

// Sections by name

int UISectionScroller::IndexOf(const std::string& name) const {
    for (int i = static_cast<int>(areas.size()) - 1; i >= 0; i--)
        if (areas[i].name == name) return i;
    return -1;
}
UIScrollableArea* UISectionScroller::GetArea(const std::string& name) const {
    int index = IndexOf(name);
    return index < 0 ? nullptr : areas[index].area.Get();
}

void UISectionScroller::SetAsFirstSibling(const std::string& name) {
    SetAsFirstSibling(IndexOf(name));
}
void UISectionScroller::SetAsFirstSibling(int index) {
    if (index < 0 || index >= static_cast<int>(areas.size())) return;
    std::erase(order, index);
    order.insert(order.begin(), index);
    if (areas[index].spacing) areas[index].spacing->Object().SetAsFirstSibling();
    areas[index].area->Object().SetAsFirstSibling();
    UpperPlaceholder->Object().SetAsFirstSibling();
    if (HeaderHeight() > 0) header->Object().SetAsFirstSibling();
    seen = -1;
    sortedHeight = -1;  // it may have come into sight
    ForceOnScrollOnArea(index);
}

void UISectionScroller::ForceOnScrollOnArea(const std::string& name) {
    ForceOnScrollOnArea(IndexOf(name));
}
void UISectionScroller::ForceOnScrollOnArea(int index) {
    if (index >= 0 && index < static_cast<int>(areas.size())) areas[index].area->OnScroll(0, 0);
}

/// Sections may change the list from their own calls.
template <typename Action>
void UISectionScroller::ForAll(Action action) {
    for (size_t i = 0; i < areas.size(); i++)
        if (areas[i].area) action(areas[i]);
}

void UISectionScroller::OnEnable() {
    ForAll([](Area& area) { area.area->OnScroll(0, 0); });
}
void UISectionScroller::OnDisable() {
    ForAll([](Area& area) { area.area->OnHide(); });
}
