/*
 * Queues touches, hover, wheel turns and keys as they are fed, and turns them into one steady
 * state a frame. The Feed functions write to the waiting side, such as a finger's `coming` or
 * `comingKeys`; OnInput moves that over to what the static getters read. AdvanceFingers has to run
 * before AdvancePointer, which follows the primary finger through the freshly built `touches`.
 */
#include "engine/device/Input.h"

#include <algorithm>

#include "engine/device/Window.h"

// Bit shifts a 64-bit one by the key's number, and a shift by 64 or more is undefined.
static_assert(static_cast<int>(Key::F12) < 64, "keys are kept as bits");

namespace {
uint64_t Bit(Key key) {
    return uint64_t{1} << static_cast<int>(key);
}
bool IsLast(TouchPhase phase) {
    return phase == TouchPhase::Ended || phase == TouchPhase::Canceled;
}
}  // namespace

Input& Input::Current() {
    return World::Current().Get<Input>();
}

const std::vector<Touch>& Input::Touches() {
    return Current().touches;
}
bool Input::PointerWentDown() {
    return Current().pointerWentDown;
}
bool Input::PointerIsDown() {
    return Current().pointerIsDown;
}
bool Input::PointerWentUp() {
    return Current().pointerWentUp;
}
Vector2 Input::PointerPosition() {
    return Current().pointer;
}
float Input::Wheel() {
    return Current().wheel;
}
bool Input::WentDown(Key key) {
    return Current().keysWentDown & Bit(key);
}
bool Input::IsDown(Key key) {
    return Current().keysDown & Bit(key);
}
const std::vector<KeyStroke>& Input::KeyStrokes() {
    return Current().strokes;
}
void Input::SetMultiTouch(bool on) {
    Current().multiTouch = on;
}

void Input::StartTextEntry(const Rect& area) {
    if (Window* window = Window::Current()) window->SetTextEntry(true, area);
}

void Input::StopTextEntry() {
    if (Window* window = Window::Current()) window->SetTextEntry(false, {});
}

// What comes in

/// The newest one of that number which hasn't been lifted yet.
Input::Finger* Input::FindFinger(int device) {
    // Goes backwards since a finger lifted and put down again between frames has two entries, the
    // newer one behind. A queued Ended already counts as lifted, though the frame still shows the
    // finger as down.
    for (size_t i = fingers.size(); i-- > 0;)
        if (fingers[i].device == device && !IsLast(fingers[i].coming.empty() ? fingers[i].touch.phase : fingers[i].coming.back().phase))
            return &fingers[i];
    return nullptr;
}

void Input::FeedTouch(TouchPhase phase, Vector2 position, int device) {
    Input& input = Current();
    Finger* finger = input.FindFinger(device);
    if (phase == TouchPhase::Began) {
        if (finger) return;
        finger = &input.fingers.emplace_back();
        finger->device = device;
    }
    if (!finger) return;  // it moves without touching
    Touch touch;
    touch.phase = phase;
    touch.position = position;
    finger->coming.push_back(touch);
}

void Input::FeedHover(Vector2 position) {
    Current().hover = position;
    Current().hoverMoved = true;
}

void Input::FeedWheel(float turns) {
    Current().comingWheel += turns;
}

void Input::FeedKey(Key key, bool down, bool shift, bool control) {
    if (key == Key::None) return;
    Input& input = Current();
    input.comingKeys.emplace_back(key, down);
    if (down) input.comingStrokes.push_back({key, "", shift, control, false});
}

void Input::FeedText(std::string text) {
    if (!text.empty()) Current().comingStrokes.push_back({Key::None, std::move(text), false, false, false});
}

void Input::ReleaseAll() {
    Input& input = Current();
    for (Finger& finger : input.fingers)
        if (finger.coming.empty() || !IsLast(finger.coming.back().phase)) {
            // Cancels at the last known place. A finger whose end is already showing gets one too,
            // but AdvanceFingers erases it before reading the queue.
            Touch touch = finger.coming.empty() ? finger.touch : finger.coming.back();
            touch.phase = TouchPhase::Canceled;
            finger.coming.push_back(touch);
        }
    for (int key = 1; key < 64; key++)
        if (input.keysDown >> key & 1) input.comingKeys.emplace_back(static_cast<Key>(key), false);
}

// Each frame

void Input::OnInput() {
    AdvanceFingers();
    AdvancePointer();

    keysWentDown = 0;
    strokes.clear();
    std::swap(strokes, comingStrokes);
    // Must come before the key loop: keysDown still holds the last frame's state here, so a key
    // held since then counts as repeated and a fresh one doesn't.
    for (KeyStroke& stroke : strokes) stroke.repeated = stroke.key != Key::None && (keysDown & Bit(stroke.key));
    for (auto [key, down] : comingKeys) {
        // A down for a held key is no new press. Down and up in one frame leave WentDown true and
        // IsDown false.
        if (down && !(keysDown & Bit(key))) keysWentDown |= Bit(key);
        keysDown = down ? keysDown | Bit(key) : keysDown & ~Bit(key);
    }
    comingKeys.clear();
    wheel = std::exchange(comingWheel, 0.0f);
}

void Input::AdvanceFingers() {
    // An ended finger stays for the frame that shows its end and goes at the start of the next.
    std::erase_if(fingers, [](const Finger& finger) { return !finger.isNew && IsLast(finger.touch.phase); });
    touches.clear();
    for (size_t i = 0; i < fingers.size(); i++) {
        Finger& finger = fingers[i];
        if (finger.isNew) {
            auto sameDevice = [&](const Finger& other) { return &other < &finger && other.device == finger.device; };
            if (std::ranges::any_of(fingers, sameDevice)) continue;  // it was lifted and put down again: one event a frame
            bool alone = std::ranges::none_of(fingers, [](const Finger& other) { return !other.isNew; });
            if (!multiTouch && !alone) {
                finger.touch.phase = TouchPhase::Canceled;  // never counts
                finger.isNew = false;
                continue;
            }
            auto isTaken = [&](int id) {
                return std::ranges::any_of(fingers, [&](const Finger& other) { return !other.isNew && other.touch.id == id; });
            };
            // The lowest free number: with 0 and 2 in use, the new finger gets 1. One that ends in
            // this frame still holds its number.
            int id = 0;
            while (isTaken(id)) id++;
            finger.touch = finger.coming.front();
            finger.touch.id = id;
            finger.isNew = false;
            // Only Began is taken; what followed it waits for the next frame, which is how Tap
            // spreads over two.
            finger.coming.pop_front();
        } else {
            // Folds the waiting events into one, the last winning: from x 10 by way of 14 to 20
            // gives a single Moved with a delta of 10.
            Touch next = finger.touch;
            next.phase = TouchPhase::Stationary;
            while (!finger.coming.empty()) {
                next.phase = finger.coming.front().phase;
                next.position = finger.coming.front().position;
                finger.coming.pop_front();
            }
            next.delta = next.position - finger.touch.position;
            if (next.phase == TouchPhase::Moved && next.delta == Vector2()) next.phase = TouchPhase::Stationary;
            finger.touch = next;
        }
        touches.push_back(finger.touch);
    }
    auto order = [](const Touch& touch) { return touch.phase == TouchPhase::Began ? 0 : IsLast(touch.phase) ? 1 : 2; };
    std::ranges::stable_sort(touches, {}, order);
}

void Input::AdvancePointer() {
    pointerWentDown = pointerWentUp = false;
    // The flag is cleared even while a finger is primary, so hovering during a touch is dropped
    // and not caught up later.
    if (std::exchange(hoverMoved, false) && primary < 0) pointer = hover;
    for (const Touch& touch : touches) {
        // Only a beginning finger can become primary: one already down isn't promoted when the
        // primary lifts, nor is one that begins in that same frame, as Began sorts before Ended.
        if (primary < 0 && touch.phase == TouchPhase::Began) {
            primary = touch.id;
            pointerWentDown = pointerIsDown = true;
        }
        if (touch.id != primary) continue;
        pointer = touch.position;
        if (!IsLast(touch.phase)) continue;
        primary = -1;
        pointerIsDown = false;
        pointerWentUp = true;
        break;
    }
}
