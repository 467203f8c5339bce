// Apart from Window.cpp, because the headers of X11 take the names Window, Screen and None for themselves.

#include <SDL.h>
#include <SDL_syswm.h>

void* X11WindowOf(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return nullptr;
    return reinterpret_cast<void*>(info.info.x11.window);
}
