#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/PointerEvents.h"

/// Opens the pages for developers: with F1, or with three quick taps on a faint button at the left edge of the screen.
class DebugDoor final : public Component, public ClickHandler {
public:
    /// In the world that is there, for as long as it lasts.
    static void Build();
    /// A cache that was in use when it was to be cleared goes at the next start.
    static constexpr const char* clearsCacheAtStart = "havetocleanbundlecache";

    Ref<CanvasGroup> buttonCG;  // the button
    Ref<CanvasGroup> shade;     // shows by its darkness how near the page is

    void OnPointerClick(PointerEvent& event) override;
    void OnWake() override;
    void OnFrame() override;

private:
    void ShowMainButton(bool on) { isMainButtonVisible = on; }
    void Open();

    bool isMainButtonVisible = true;  // it works all the same
    float activationSystemRef = 0;    // the charge of the taps; falls by 1 a second
};
