/*
 * Checks how raw touches, keys and SDL events turn into the state that the game sees in each
 * frame. What is fed waits until a frame runs, and only then shows up in Input. The tests write
 * the touches of a frame as one line of text and compare it, so their order counts too. The window
 * test pushes events into SDL's own queue and follows them through ReadEvents to Input and to a
 * listening component.
 */
#include <SDL.h>

#include <cstdlib>

#include "TestWorld.h"
#include "engine/data/Text.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/device/Window.h"

/// Hears what happens to the application.
class LifeWitness final : public Component {
public:
    void OnPause(bool paused) override { heard += paused ? "paused; " : "resumed; "; }
    void OnFocus(bool focused) override { heard += focused ? "focused; " : "unfocused; "; }
    void OnQuit() override { heard += "quit; "; }
    std::string heard;
};
REGISTER(LifeWitness) {}

namespace {

/// "began 0 (10, 20); ..."
std::string Seen() {
    // The phase serves as an index, so these names must stay in the order of TouchPhase.
    static const char* phases[] = {"began", "moved", "stays", "ended", "canceled"};
    std::string text;
    for (const Touch& touch : Input::Touches())
        text += Format("{} {} ({}, {}); ", phases[static_cast<int>(touch.phase)], touch.id, touch.position.x, touch.position.y);
    return text;
}

TEST(Input, TouchesHaveOneEventAFrame) {
    TestWorld test;
    Input::FeedTouch(TouchPhase::Began, {10, 20});
    EXPECT_EQ(Seen(), "");
    test.RunFrame();
    EXPECT_EQ(Seen(), "began 0 (10, 20); ");
    EXPECT_TRUE(Input::PointerWentDown() && Input::PointerIsDown());

    // Several moves in one frame are one; a second finger begins before the first is told
    Input::FeedTouch(TouchPhase::Moved, {11, 20});
    Input::FeedTouch(TouchPhase::Moved, {15, 21});
    // The finger's own number, 7, is not passed on: touches are numbered from 0, so this one
    // becomes 1. It is listed first because it has just begun.
    Input::FeedTouch(TouchPhase::Began, {50, 50}, 7);
    test.RunFrame();
    EXPECT_EQ(Seen(), "began 1 (50, 50); moved 0 (15, 21); ");
    // The two moves are added up: from (10, 20) to (15, 21) makes (5, 1).
    EXPECT_EQ(Input::Touches()[1].delta, Vector2(5, 1));
    EXPECT_EQ(Input::PointerPosition(), Vector2(15, 21)) << "the first finger leads";
    EXPECT_FALSE(Input::PointerWentDown());
    test.RunFrame();
    EXPECT_EQ(Seen(), "stays 0 (15, 21); stays 1 (50, 50); ");

    // Up and down again between two frames
    Input::FeedTouch(TouchPhase::Ended, {16, 21});
    Input::Tap({90, 90});
    test.RunFrame();
    EXPECT_EQ(Seen(), "ended 0 (16, 21); stays 1 (50, 50); ");
    EXPECT_TRUE(Input::PointerWentUp() && !Input::PointerIsDown());
    test.RunFrame();
    EXPECT_EQ(Seen(), "began 0 (90, 90); stays 1 (50, 50); ");
    test.RunFrame();
    EXPECT_EQ(Seen(), "ended 0 (90, 90); stays 1 (50, 50); ");

    Input::ReleaseAll();
    test.RunFrame();
    EXPECT_EQ(Seen(), "canceled 1 (50, 50); ");
    test.RunFrame();
    EXPECT_EQ(Seen(), "");

    Input::SetMultiTouch(false);
    // With one touch allowed, finger 3 takes number 0, and finger 4 is left out together with its
    // later moves.
    Input::FeedTouch(TouchPhase::Began, {1, 1}, 3);
    Input::FeedTouch(TouchPhase::Began, {2, 2}, 4);
    test.RunFrame();
    EXPECT_EQ(Seen(), "began 0 (1, 1); ");
    Input::FeedTouch(TouchPhase::Moved, {3, 3}, 4);
    test.RunFrame();
    EXPECT_EQ(Seen(), "stays 0 (1, 1); ") << "the second finger never counts";
}

TEST(Input, KeysAndText) {
    TestWorld test;
    Input::FeedText("Zoë");
    Input::FeedKey(Key::Backspace);
    Input::FeedText("a");
    // Press is down and up at once, so the key counts as pressed in this frame although it is no
    // longer held at its end.
    Input::Press(Key::Back);
    test.RunFrame();
    ASSERT_EQ(Input::KeyStrokes().size(), 4u);
    EXPECT_EQ(Input::KeyStrokes()[0].text, "Zoë");
    EXPECT_EQ(Input::KeyStrokes()[1].key, Key::Backspace);
    EXPECT_TRUE(Input::BackPressed() && Input::WentDown(Key::Backspace) && Input::IsDown(Key::Backspace));
    EXPECT_FALSE(Input::IsDown(Key::Back)) << "it went up in the same frame";
    // Backspace was not let go, so a second key event is a repeat: it gives a stroke but does not
    // count as going down again.
    Input::FeedKey(Key::Backspace);
    test.RunFrame();
    EXPECT_TRUE(Input::KeyStrokes()[0].repeated);
    EXPECT_FALSE(Input::WentDown(Key::Backspace) || Input::BackPressed());
}

TEST(Window, FeedsTheGame) {
    // SDL chooses its video driver when video starts, so this must come before the window is
    // opened. The dummy driver needs no display.
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    TestWorld test;
    std::unique_ptr<Window> window = Window::Open({.width = 360, .height = 640});
    ASSERT_TRUE(window);
    EXPECT_EQ(Screen::Size(), Vector2(360, 640));
    // Events left over from opening the window are read before the witness exists, so it hears
    // only those pushed below.
    window->ReadEvents();
    auto& witness = SceneObject::Create("Witness").Add<LifeWitness>();

    auto push = [](uint32_t type, auto fill) {
        SDL_Event event{};
        event.type = type;
        fill(event);
        SDL_PushEvent(&event);
    };
    auto windowEvent = [&](uint8_t what) { push(SDL_WINDOWEVENT, [&](SDL_Event& event) { event.window.event = what; }); };
    // SDL counts y from the top, so 40 in a window 640 high becomes 600.
    push(SDL_MOUSEBUTTONDOWN, [](SDL_Event& event) { event.button.button = SDL_BUTTON_LEFT, event.button.x = 100, event.button.y = 40; });
    push(SDL_KEYDOWN, [](SDL_Event& event) { event.key.keysym.sym = SDLK_ESCAPE; });
    window->ReadEvents();
    test.RunFrame();
    EXPECT_EQ(Seen(), "began 0 (100, 600); ") << "y grows upwards";
    EXPECT_TRUE(Input::BackPressed());
    // SDL gives finger positions as parts of the window: 0.5 of 360 is 180, and 0.25 of 640 from
    // the top is 480 from the bottom.
    push(SDL_FINGERDOWN, [](SDL_Event& event) { event.tfinger.fingerId = 5, event.tfinger.x = 0.5f, event.tfinger.y = 0.25f; });
    window->ReadEvents();
    test.RunFrame();
    EXPECT_EQ(Seen(), "began 1 (180, 480); stays 0 (100, 600); ");

    SDL_SetClipboardText("a friend's name");
    EXPECT_EQ(window->Clipboard(), "a friend's name");

    windowEvent(SDL_WINDOWEVENT_FOCUS_LOST);
    windowEvent(SDL_WINDOWEVENT_MINIMIZED);
    windowEvent(SDL_WINDOWEVENT_RESTORED);
    windowEvent(SDL_WINDOWEVENT_FOCUS_GAINED);
    push(SDL_QUIT, [](SDL_Event&) {});
    window->ReadEvents();
    EXPECT_EQ(witness.heard, "unfocused; paused; resumed; focused; quit; ");
    EXPECT_TRUE(test.world.IsQuitting());
    // Neither the mouse button nor the finger was lifted, yet both touches must end as canceled
    // after the application lost its focus and was told to quit.
    test.RunFrame();
    EXPECT_EQ(Seen(), "canceled 0 (100, 600); canceled 1 (180, 480); ");
}

}  // namespace
