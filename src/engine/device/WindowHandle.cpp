// Apart from Window.cpp, because the headers of X11 take the names Window, Screen and None for themselves.

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/Xutil.h>

void* X11WindowOf(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return nullptr;
    return reinterpret_cast<void*>(info.info.x11.window);
}

/// SDL always asks for a place. Without that the desktop finds a free one, and a second game doesn't cover the first.
void LetDesktopPlace(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    XSizeHints hints;
    long known = 0;
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    if (!XGetWMNormalHints(info.info.x11.display, info.info.x11.window, &hints, &known)) return;
    hints.flags &= ~(USPosition | PPosition);
    XSetWMNormalHints(info.info.x11.display, info.info.x11.window, &hints);
}
