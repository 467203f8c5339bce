#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/objects/World.h"

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

/// One finger, or the mouse while its button is held. Pixels, y grows upwards from the lower edge of the screen.
struct Touch {
    int id = 0;  // stays the same from Began to Ended; the first finger on the screen is 0
    TouchPhase phase = TouchPhase::Began;
    Vector2 position;
    Vector2 delta;  // since the last frame
};

enum class Key : uint8_t {
    None,
    Back,
    Enter,
    Backspace,
    Delete,
    Tab,
    Space,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    PageUp,
    PageDown,
    A,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Digit0,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    F1,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12
};

/// A key that went down, or text that was typed: what a text field works on, in the order in which it came.
struct KeyStroke {
    Key key = Key::None;
    std::string text;  // UTF-8; empty for a key
    bool shift = false, control = false;
    bool repeated = false;  // the key is being held
};

/// What the player does with the device in this frame. Mouse and touch screen look the same.
/// A finger has one event a frame: one that goes down and up between two frames begins in the first and ends in the next.
class Input final : public System {
public:
    /// Fingers that began come first, then those that ended, then the others.
    static const std::vector<Touch>& Touches();

    // The primary pointer: the first finger, or the left mouse button
    static bool PointerWentDown();
    static bool PointerIsDown();
    static bool PointerWentUp();
    /// The last place of the primary pointer, also after it went up; the mouse also moves it while no button is held.
    static Vector2 PointerPosition();
    /// Turns of the mouse wheel in this frame, upwards positive.
    static float Wheel();

    // Keys
    /// True in the frame in which the key went down.
    static bool WentDown(Key key);
    static bool IsDown(Key key);
    /// The phone's back key; Escape on a keyboard.
    static bool BackPressed() { return WentDown(Key::Back); }
    static const std::vector<KeyStroke>& KeyStrokes();

    /// While text is entered, typed characters arrive as key strokes, and a phone shows its keyboard beside the area.
    static void StartTextEntry(const Rect& area);
    static void StopTextEntry();

    /// Off: only one finger counts at a time.
    static void SetMultiTouch(bool on);

    // The same door for the window and for scripts: what comes in here shows from the next frame on.
    static void FeedTouch(TouchPhase phase, Vector2 position, int finger = 0);
    static void FeedHover(Vector2 position);
    static void FeedWheel(float turns);
    static void FeedKey(Key key, bool down = true, bool shift = false, bool control = false);
    static void FeedText(std::string text);
    /// A key that goes down and up again.
    static void Press(Key key) { FeedKey(key), FeedKey(key, false); }
    /// Down in the next frame, up in the one after it.
    static void Tap(Vector2 position) { FeedTouch(TouchPhase::Began, position), FeedTouch(TouchPhase::Ended, position); }

    /// Lifts every finger and key, as when the game loses the focus.
    static void ReleaseAll();

    void OnInput() override;

private:
    struct Finger {
        int device = 0;  // the finger as the device numbers it
        Touch touch;
        bool isNew = true;
        std::deque<Touch> coming;
    };
    static Input& Current();
    Finger* FindFinger(int device);
    void AdvanceFingers();
    void AdvancePointer();

    std::vector<Finger> fingers;
    std::vector<Touch> touches;
    bool multiTouch = true;

    Vector2 pointer, hover;
    bool hoverMoved = false;
    bool pointerWentDown = false, pointerIsDown = false, pointerWentUp = false;
    int primary = -1;  // id of the finger that is the primary pointer

    uint64_t keysDown = 0, keysWentDown = 0;
    std::vector<KeyStroke> strokes, comingStrokes;
    std::vector<std::pair<Key, bool>> comingKeys;
    float wheel = 0, comingWheel = 0;
};
