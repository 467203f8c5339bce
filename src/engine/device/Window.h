#pragma once

#include <memory>
#include <string>

#include "engine/math/Rect.h"

/// The phone-shaped window of the game. Feeds Input and Screen, and tells the world about pause, focus and quitting.
/// A headless run has none.
class Window {
public:
    struct Options {
        std::string title = "Golf";
        int width = 0, height = 0;  // 0: a phone's shape that fits the desktop
        bool fullScreen = false;
        bool hidden = false;
    };

    /// Null, with a line in the log, when the machine has no display.
    static std::unique_ptr<Window> Open(const Options& options);
    ~Window();
    Window(const Window&) = delete;
    /// The open one, null without a window.
    static Window* Current();

    /// For one that was opened hidden.
    void Show();
    /// Takes in what happened since the last call. Once before every frame.
    void ReadEvents();

    /// The X11 window, for the renderer.
    void* NativeHandle() const;
    int Width() const;  // pixels to draw on
    int Height() const;
    void Resize(int width, int height);
    /// Typed characters arrive while this is on; see Input::StartTextEntry.
    void SetTextEntry(bool on, const Rect& area);
    /// What the player copied, here or in another program.
    std::string Clipboard() const;
    /// A phone doesn't go dark while the game runs.
    void KeepAwake(bool on);

private:
    struct State;
    explicit Window(std::unique_ptr<State> state);
    std::unique_ptr<State> state;
};
