#include "engine/device/Screen.h"

#include "engine/data/Expect.h"

namespace {
int width = 720, height = 1280;
float dpi = 320;
}  // namespace

int Screen::Width() {
    return width;
}
int Screen::Height() {
    return height;
}
float Screen::Dpi() {
    return dpi;
}

void Screen::SetSize(int newWidth, int newHeight) {
    Expect(newWidth > 0 && newHeight > 0, "a screen has at least one pixel");
    if (width == newWidth && height == newHeight) return;
    width = newWidth;
    height = newHeight;
    Resized().Raise();
}

void Screen::SetDpi(float dotsPerInch) {
    dpi = dotsPerInch > 0 ? dotsPerInch : dpi;
}

Event<>& Screen::Resized() {
    static Event<> resized;
    return resized;
}
