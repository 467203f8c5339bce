#include "ui/widgets/UIAccordion.h"

#include "core/time/Easing.h"
#include "core/time/TimeManager.h"

REGISTER(UIAccordion) {
    FIELDS(skipAnimation, defaultAnimDuration);
}

void UIAccordion::Setup() {
    Own().SetHeight(0);
}

void UIAccordion::StartEnlarge(RectPlace* parent, float endHeight) {
    if (!Shrinked() && !skipAnimation) return;
    StopAllRoutines();
    if (parentRect != parent) originalHeight = 0;
    parentRect = parent;
    enlargeHeight = endHeight;
    OnAccordionOpen.Raise(this);
    Start(EnlargeAnim(skipAnimation ? 0 : defaultAnimDuration));
}

void UIAccordion::StartShrink() {
    if (Shrinked() && !skipAnimation) return;
    StopAllRoutines();
    Start(ShrinkAnim(skipAnimation ? 0 : defaultAnimDuration));
}

Routine UIAccordion::EnlargeAnim(float duration) {
    if (originalHeight <= 0 && parentRect) originalHeight = parentRect->Height();
    animating = true;
    for (float left = duration; left > 0;) {
        co_await NextFrame();
        left -= TimeManager::deltaTime();
        if (left <= 0) break;
        float height = Easing::EaseInOutQuad(duration - left, 0, enlargeHeight, duration);
        SetHeight(height);
        SetParentHeight(originalHeight + height);
    }
    animating = false;
    SetHeight(enlargeHeight);
    SetParentHeight(originalHeight + enlargeHeight);
    if (Shrinked()) Object().SetActive(false);
    OnAccordionOpen.Raise(this);
}

Routine UIAccordion::ShrinkAnim(float duration) {
    const float startHeight = Own().Height();
    const float parentHeight = parentRect ? parentRect->Height() : 0;
    animating = true;
    for (float left = duration; left > 0;) {
        co_await NextFrame();
        left -= TimeManager::deltaTime();
        if (left <= 0) break;
        float height = Scalar::Lerp(0, startHeight, left / duration);
        SetHeight(height);
        SetParentHeight(parentHeight - (startHeight - height));
    }
    animating = false;
    SetHeight(0);
    SetParentHeight(parentHeight - startHeight);
    Object().SetActive(false);
    OnAccordionClose.Raise(this);
}

void UIAccordion::SetHeight(float height) {
    Own().SetHeight(height);
    Own().SetAnchoredPosition({0, height});
}

void UIAccordion::SetParentHeight(float height) {
    if (parentRect) parentRect->SetHeight(height);
}
