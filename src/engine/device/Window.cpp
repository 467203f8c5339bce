#include "engine/device/Window.h"

#include <SDL.h>

#include <algorithm>
#include <string_view>

#include "engine/data/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/objects/World.h"

void* X11WindowOf(SDL_Window* window);
void LetDesktopPlace(SDL_Window* window);

namespace {

constexpr int mouse = -1;  // as a finger
constexpr float phoneShape = 9.0f / 16.0f, partOfDesktop = 0.85f;
constexpr float phoneDpi = 320;  // of a phone of 720 x 1280 pixels

Window* current = nullptr;

Key KeyOf(SDL_Keycode code) {
    if (code >= SDLK_a && code <= SDLK_z) return static_cast<Key>(static_cast<int>(Key::A) + (code - SDLK_a));
    if (code >= SDLK_0 && code <= SDLK_9) return static_cast<Key>(static_cast<int>(Key::Digit0) + (code - SDLK_0));
    if (code >= SDLK_F1 && code <= SDLK_F12) return static_cast<Key>(static_cast<int>(Key::F1) + (code - SDLK_F1));
    switch (code) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK: return Key::Back;
        case SDLK_RETURN:
        case SDLK_KP_ENTER: return Key::Enter;
        case SDLK_BACKSPACE: return Key::Backspace;
        case SDLK_DELETE: return Key::Delete;
        case SDLK_TAB: return Key::Tab;
        case SDLK_SPACE: return Key::Space;
        case SDLK_LEFT: return Key::Left;
        case SDLK_RIGHT: return Key::Right;
        case SDLK_UP: return Key::Up;
        case SDLK_DOWN: return Key::Down;
        case SDLK_HOME: return Key::Home;
        case SDLK_END: return Key::End;
        case SDLK_PAGEUP: return Key::PageUp;
        case SDLK_PAGEDOWN: return Key::PageDown;
        default: return Key::None;
    }
}

}  // namespace

struct Window::State {
    SDL_Window* window = nullptr;
    float pixels = 1;  // for each unit of the desktop

    Vector2 ToScreen(int x, int y) const {
        return {static_cast<float>(x) * pixels, static_cast<float>(Screen::Height()) - static_cast<float>(y) * pixels};
    }
    void Measure();
    void Handle(const SDL_Event& event);
    void Handle(const SDL_WindowEvent& event);
};

std::unique_ptr<Window> Window::Open(const Options& options) {
    Expect(!current, "there is a window already");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");  // mouse and fingers come as what they are
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11");  // the renderer draws on nothing else; SDL_VIDEODRIVER in the environment wins
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        Log::Warning("There is no display: {}", SDL_GetError());
        return nullptr;
    }
    int width = options.width, height = options.height;
    if (width <= 0 || height <= 0) {
        SDL_Rect desktop{0, 0, 1280, 1024};
        SDL_GetDisplayUsableBounds(0, &desktop);
        height = std::min(1280, static_cast<int>(static_cast<float>(desktop.h) * partOfDesktop));
        width = static_cast<int>(static_cast<float>(height) * phoneShape);
    }
    uint32_t flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    if (options.fullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    if (options.hidden) flags |= SDL_WINDOW_HIDDEN;
    auto state = std::make_unique<State>();
    state->window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
    if (!state->window) {
        Log::Warning("No window could be opened: {}", SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return nullptr;
    }
    SDL_SetWindowMinimumSize(state->window, 180, 320);
    LetDesktopPlace(state->window);
    SDL_StopTextInput();
    state->Measure();
    return std::unique_ptr<Window>(new Window(std::move(state)));
}

Window::Window(std::unique_ptr<State> state) : state(std::move(state)) {
    current = this;
}

Window::~Window() {
    SDL_DestroyWindow(state->window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    current = nullptr;
}

Window* Window::Current() {
    return current;
}
int Window::Width() const {
    return Screen::Width();
}
int Window::Height() const {
    return Screen::Height();
}
void Window::KeepAwake(bool on) {
    on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

void Window::Resize(int width, int height) {
    SDL_SetWindowSize(state->window, static_cast<int>(static_cast<float>(width) / state->pixels),
                      static_cast<int>(static_cast<float>(height) / state->pixels));
    state->Measure();
}

void Window::SetTextEntry(bool on, const Rect& area) {
    if (!on) return SDL_StopTextInput();
    SDL_Rect place{static_cast<int>(area.x / state->pixels), static_cast<int>((static_cast<float>(Height()) - area.YMax()) / state->pixels),
                   static_cast<int>(area.width / state->pixels), static_cast<int>(area.height / state->pixels)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

std::string Window::Clipboard() const {
    const std::unique_ptr<char, void (*)(void*)> copied(SDL_GetClipboardText(), SDL_free);
    return copied ? copied.get() : "";
}

void* Window::NativeHandle() const {
    return X11WindowOf(state->window);
}

void Window::State::Measure() {
    int units = 0, width = 0, height = 0;
    SDL_GetWindowSize(window, &units, nullptr);
    SDL_GetWindowSizeInPixels(window, &width, &height);
    if (width <= 0 || height <= 0 || units <= 0) return;
    pixels = static_cast<float>(width) / static_cast<float>(units);
    Screen::SetSize(width, height);
    // The window stands for a whole phone, however large it is on the desktop.
    Screen::SetDpi(phoneDpi * static_cast<float>(height) / 1280);
}

void Window::Show() {
    SDL_ShowWindow(state->window);
}

void Window::ReadEvents() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) state->Handle(event);
}

void Window::State::Handle(const SDL_Event& event) {
    auto fingerPlace = [&] {
        return Vector2{event.tfinger.x * static_cast<float>(Screen::Width()), (1 - event.tfinger.y) * static_cast<float>(Screen::Height())};
    };
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT)
                Input::FeedTouch(TouchPhase::Began, ToScreen(event.button.x, event.button.y), mouse);
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                Input::FeedTouch(TouchPhase::Ended, ToScreen(event.button.x, event.button.y), mouse);
            break;
        case SDL_MOUSEMOTION:
            Input::FeedTouch(TouchPhase::Moved, ToScreen(event.motion.x, event.motion.y), mouse);
            Input::FeedHover(ToScreen(event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEWHEEL: Input::FeedWheel(event.wheel.preciseY); break;

        case SDL_FINGERDOWN: Input::FeedTouch(TouchPhase::Began, fingerPlace(), static_cast<int>(event.tfinger.fingerId & 0xffff)); break;
        case SDL_FINGERMOTION: Input::FeedTouch(TouchPhase::Moved, fingerPlace(), static_cast<int>(event.tfinger.fingerId & 0xffff)); break;
        case SDL_FINGERUP: Input::FeedTouch(TouchPhase::Ended, fingerPlace(), static_cast<int>(event.tfinger.fingerId & 0xffff)); break;

        case SDL_KEYDOWN:
        case SDL_KEYUP:
            Input::FeedKey(KeyOf(event.key.keysym.sym), event.type == SDL_KEYDOWN, event.key.keysym.mod & KMOD_SHIFT,
                           event.key.keysym.mod & KMOD_CTRL);
            break;
        case SDL_TEXTINPUT: Input::FeedText(event.text.text); break;

        case SDL_WINDOWEVENT: Handle(event.window); break;
        case SDL_APP_DIDENTERBACKGROUND: World::Current().SetPaused(true); break;
        case SDL_APP_WILLENTERFOREGROUND: World::Current().SetPaused(false); break;
        case SDL_APP_LOWMEMORY: Device::LowMemory().Raise(); break;
        case SDL_QUIT: World::Current().Quit(); break;
        default: break;
    }
}

void Window::State::Handle(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED: Measure(); break;
        case SDL_WINDOWEVENT_MINIMIZED: World::Current().SetPaused(true); break;
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_MAXIMIZED: World::Current().SetPaused(false); break;
        case SDL_WINDOWEVENT_FOCUS_GAINED: World::Current().SetFocused(true); break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            Input::ReleaseAll();
            World::Current().SetFocused(false);
            break;
        default: break;
    }
}
