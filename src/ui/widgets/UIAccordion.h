#pragma once

#include "engine/canvas/RectPlace.h"

/// A panel that unfolds from nothing to a height, and folds up again. A parent grows with it, so that everything below moves on.
/// It hangs from the lower edge of that parent: <accordion name="drawer"> ... </accordion>
///
///     accordion->Object().SetActive(true);
///     accordion->StartEnlarge(row, 240);
class UIAccordion final : public Component {
public:
    Event<UIAccordion*> OnAccordionOpen;   // when it begins to open, and when it is open
    Event<UIAccordion*> OnAccordionClose;  // when it is closed
    bool skipAnimation = false;            // at once, whatever state it is in
    float defaultAnimDuration = 0.3f;      // seconds of game time

    /// Folded up from now on.
    void Setup();
    /// Nothing while it is open already.
    void StartEnlarge(RectPlace* parent, float endHeight);
    /// Nothing while it is closed already.
    void StartShrink();
    bool Shrinked() const { return Own().Height() <= 0; }
    bool Animating() const { return animating; }

    void OnDisable() override { animating = false; }

private:
    Routine EnlargeAnim(float duration);
    Routine ShrinkAnim(float duration);
    RectPlace& Own() const { return RectPlace::Of(Object()); }
    void SetHeight(float height);
    void SetParentHeight(float height);

    Ref<RectPlace> parentRect;
    float enlargeHeight = 0, originalHeight = 0;
    bool animating = false;
};
