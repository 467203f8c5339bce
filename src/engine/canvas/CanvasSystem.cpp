/*
 * Leads fingers and the wheel to canvas objects, then settles the layout and has the canvases
 * drawn. The canvas list stays sorted with the topmost first, and hit tests walk it in that order,
 * so the first object found is the one in front. A finger that hits something gets a record in
 * Begin, which passes through Move until End. Handlers can switch touches off in the middle of
 * this, so a finger being worked on is kept outside the list and the switch is read again after
 * the calls.
 */
#include "engine/canvas/CanvasSystem.h"

#include <algorithm>

#include "engine/canvas/Button.h"
#include "engine/canvas/CanvasPainter.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/LayoutPass.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/PointerRelay.h"
#include "engine/canvas/TextField.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/time/Clocks.h"

CanvasSystem::CanvasSystem() {
    World::Current().Get<Input>();  // its touches are read first
}
CanvasSystem::~CanvasSystem() {
    LayoutPass::Forget();
}

void CanvasSystem::Add(Canvas& canvas) {
    // Taking it out first means that adding a canvas again moves it to its new place instead of
    // listing it twice.
    Remove(canvas);
    // What lies over the screen covers what cameras see.
    auto height = [](const Canvas& any) { return std::pair(-static_cast<int>(any.Space()), any.Order()); };
    // Compares the space first, then the order. An equal canvas goes in front of those already
    // there: adding order 3 to 5, 3, 1 gives 5, new 3, old 3, 1.
    auto above = std::ranges::find_if(canvases, [&](const Ref<Canvas>& other) { return !other || height(*other) <= height(canvas); });
    canvases.insert(above, &canvas);
}
void CanvasSystem::Remove(Canvas& canvas) {
    // References whose canvas is gone are dropped here too; until then the loops over the list
    // test for them.
    std::erase_if(canvases, [&](const Ref<Canvas>& other) { return !other || other == &canvas; });
}

// What lies under a finger

namespace {

/// Walks one canvas from the front to the back.
class Finder {
public:
    Finder(Vector2 position, std::vector<SceneObject*>& found, size_t most) : position(position), found(found), most(most) {}

    // Children come before their parent and later siblings before earlier ones, so the list fills
    // from front to back. The blocks value is handed down by copy, so a group affects what is
    // below it but not its siblings.
    void Look(SceneObject& object, bool blocks) {
        const RectPlace* place = RectPlace::Find(object);
        bool touchable = false;
        for (Component* component : object.Components()) {
            if (!component->IsEnabled()) {
                // A disabled canvas takes its whole branch out; another disabled component is just
                // passed over.
                if (dynamic_cast<Canvas*>(component)) return;
                continue;
            }
            if (auto* graphic = dynamic_cast<Graphic*>(component)) {
                touchable |= graphic->IsTouchable();
            } else if (auto* group = dynamic_cast<CanvasGroup*>(component)) {
                // Under a parent that does not block, a group that blocks changes nothing unless
                // it also ignores its parents.
                blocks = (blocks || group->ignoresParents) && group->blocksTouches;
            } else if (auto* mask = dynamic_cast<Mask*>(component); mask && place) {
                // Leaves before the children are visited, so a mask cuts off the whole branch, its
                // own object included.
                if (!mask->Window().Contains(place->FromScreen(position))) return;
            }
        }
        const std::vector<SceneObject*>& children = object.Children();
        for (size_t i = children.size(); i-- > 0 && found.size() < most;)
            if (children[i]->IsActive()) Look(*children[i], blocks);
        if (found.size() < most && touchable && blocks && place && place->ContainsScreenPoint(position)) found.push_back(&object);
    }

private:
    Vector2 position;
    std::vector<SceneObject*>& found;
    size_t most;
};

}  // namespace

std::vector<SceneObject*> CanvasSystem::ObjectsAt(Vector2 position, size_t most) const {
    std::vector<SceneObject*> found;
    // One finder serves all canvases, so the limit counts across them.
    Finder finder(position, found, most);
    for (const Ref<Canvas>& canvas : canvases)
        if (canvas && canvas->takesInput && found.size() < most) finder.Look(canvas->Object(), true);
    return found;
}

// Fingers

void CanvasSystem::SetEnabled(bool on) {
    enabled = on;
    if (!enabled) ReleaseAll();
}

void CanvasSystem::ReleaseAll() {
    std::vector<Finger> now;
    // The list is emptied before a handler runs. If one switches touches off again, it finds no
    // fingers, and each finger ends once.
    now.swap(fingers);
    for (Finger& finger : now) End(finger, false);
}

void CanvasSystem::OnInput() {
    if (!enabled) return;
    if (Input::Wheel() != 0) Turn(Input::Wheel());
    std::vector<Touch> touches = Input::Touches();
    for (const Touch& touch : touches) {
        if (touch.phase == TouchPhase::Began) {
            if (enabled) Begin(touch);  // an earlier one may have switched them off
            continue;
        }
        auto known = std::ranges::find(fingers, touch.id, [](const Finger& finger) { return finger.event.finger; });
        // Unknown are fingers that went down over nothing or were released early. They stay
        // ignored until they begin anew.
        if (known == fingers.end()) continue;
        // Handlers may switch all touches off, which ends this one too: work on the finger outside of the list.
        Finger finger = std::move(*known);
        fingers.erase(known);
        // An ending touch is moved too, so that End judges the click by the last position.
        Move(finger, touch);
        bool ends = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled || !enabled;
        if (ends)
            End(finger, touch.phase == TouchPhase::Ended && enabled);
        else
            fingers.push_back(std::move(finger));
    }
}

void CanvasSystem::Turn(float wheel) {
    PointerEvent event;
    event.position = event.pressPosition = Input::PointerPosition();
    event.under = Pointer::ObjectAt(event.position);
    event.wheel = wheel;
    PointerRelay::Send(PointerRelay::Nearest<DragHandler>(event.under.Get()), &DragHandler::OnWheel, event);
}

void CanvasSystem::Begin(const Touch& touch) {
    std::vector<SceneObject*> hit = ObjectsAt(touch.position, 1);
    SceneObject* top = hit.empty() ? nullptr : hit.front();
    // Told even when nothing was hit, hence before the return.
    TextField::PressedElsewhere(top);
    if (!top) return;

    Finger finger;
    PointerEvent& event = finger.event;
    event.finger = touch.id;
    event.position = event.pressPosition = touch.position;
    event.pressTime = RealTime::Now();
    // The receivers are fixed at the press and may differ: a button in a list can take press and
    // click while the list takes the drag.
    finger.press = PointerRelay::Nearest<PressHandler>(top);
    finger.click = PointerRelay::Nearest<ClickHandler>(top);
    finger.drag = PointerRelay::Nearest<DragHandler>(top);
    event.pressed = finger.press ? finger.press : finger.click;

    Cross(finger, top);
    PointerRelay::Send(finger.drag, &DragHandler::OnDragPossible, event);
    PointerRelay::Send(finger.press, &PressHandler::OnPointerDown, event);
    if (enabled)
        fingers.push_back(std::move(finger));
    else
        End(finger, false);
}

void CanvasSystem::Move(Finger& finger, const Touch& touch) {
    PointerEvent& event = finger.event;
    event.delta = touch.position - event.position;
    event.position = touch.position;
    // A resting finger needs no new search, unless the object under it has gone.
    if (event.delta != Vector2{} || !event.under) {
        std::vector<SceneObject*> hit = ObjectsAt(touch.position, 1);
        Cross(finger, hit.empty() ? nullptr : hit.front());
    }
    if (!finger.drag || event.delta == Vector2{}) return;

    if (!event.isDragging) {
        // Measured from the press, so slow movement adds up: with a threshold of 10, steps of 4
        // pixels start the drag at the third, at 12.
        if (Vector2::Distance(event.position, event.pressPosition) < Pointer::DragThreshold()) return;
        event.isDragging = true;
        event.dragged = finger.drag;
        // The drag belongs to another object than the press, so the press ends now without a
        // click. Clearing it keeps End from sending a second release.
        if (event.pressed != event.dragged) {
            event.canClick = false;
            PointerRelay::Send(finger.press, &PressHandler::OnPointerUp, event);
            finger.press = nullptr;
            event.pressed = nullptr;
        }
        PointerRelay::Send(finger.drag, &DragHandler::OnBeginDrag, event);
    }
    PointerRelay::Send(finger.drag, &DragHandler::OnDrag, event);
}

void CanvasSystem::End(Finger& finger, bool mayClick) {
    PointerEvent& event = finger.event;
    event.canClick &= mayClick;
    PointerRelay::Send(finger.press, &PressHandler::OnPointerUp, event);
    // Compares handlers, not objects: pressing a button's label and letting go over its icon still
    // clicks. It is worked out after OnPointerUp, which may have changed the scene.
    bool onSame = finger.click && event.under && PointerRelay::Nearest<ClickHandler>(event.under.Get()) == finger.click.Get();
    if (event.canClick && onSame) PointerRelay::Send(finger.click, &ClickHandler::OnPointerClick, event);
    if (event.isDragging) PointerRelay::Send(finger.drag, &DragHandler::OnEndDrag, event);
    Cross(finger, nullptr);
}

/// The finger is over another object: tells those that it left and those that it reached.
void CanvasSystem::Cross(Finger& finger, SceneObject* under) {
    // Null passes even when it equals the old value, because a vanished object also reads as null
    // while its parents still wait for their exit.
    if (finger.event.under == under && under) return;
    finger.event.under = under;
    std::vector<Ref<SceneObject>> now;
    for (SceneObject* object = under; object; object = object->Parent())
        if (PointerRelay::Handles<HoverHandler>(*object)) now.push_back(object);

    // The new list is stored before any handler runs. Objects in both lists hear nothing, so
    // moving between two children of a button does not leave the button.
    std::vector<Ref<SceneObject>> before = std::exchange(finger.entered, now);
    for (const Ref<SceneObject>& left : before)
        if (std::ranges::find(now, left) == now.end()) PointerRelay::Send(left, &HoverHandler::OnPointerExit, finger.event);
    for (const Ref<SceneObject>& reached : now)
        if (std::ranges::find(before, reached) == before.end()) PointerRelay::Send(reached, &HoverHandler::OnPointerEnter, finger.event);
}

// The frame

void CanvasSystem::OnAnimation() {
    Pressable::AnimateAll(FrameTime::RealDelta());
}

void CanvasSystem::OnLayout() {
    for (const Ref<Canvas>& canvas : canvases)
        if (canvas) canvas->FitToScreen();
    LayoutPass::Run();
    // Goes by index and reads the size anew each time, so a list that changes during drawing
    // leaves no stale iterator.
    for (size_t i = 0; i < canvases.size(); i++)
        if (canvases[i]) (*canvases[i]->painter)->Draw(*canvases[i]);
}

// Pointer

SceneObject* Pointer::ObjectAt(Vector2 position) {
    std::vector<SceneObject*> hit = CanvasSystem::Current().ObjectsAt(position, 1);
    return hit.empty() ? nullptr : hit.front();
}
std::vector<SceneObject*> Pointer::ObjectsAt(Vector2 position) {
    return CanvasSystem::Current().ObjectsAt(position, ~size_t{0});
}
void Pointer::SetEnabled(bool on) {
    CanvasSystem::Current().SetEnabled(on);
}
bool Pointer::IsEnabled() {
    return CanvasSystem::Current().IsEnabled();
}
float Pointer::DragThreshold() {
    // At a scale of 2 this gives 20 pixels; at 0.3 the lower limit of 5 holds.
    return std::max(10.0f * Canvas::ScaleFactor(), 5.0f);
}
