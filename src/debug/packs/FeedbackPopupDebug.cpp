#include "debug/packs/FeedbackPopupDebug.h"

#include <algorithm>

#include "engine/canvas/RectPlace.h"
#include "engine/time/Clocks.h"

REGISTER(FeedbackPopupDebug) {
    FIELDS(ShowAnimDuration, VisibleDuration, HideAnimDuration);
}
REGISTER(HideAfterDebug) {
    FIELDS(HideAfterTime, HideAnimDuration, HiddenPosition);
}

static Vector2 Between(Vector2 from, Vector2 to, float part) {
    return from + (to - from) * part;
}

void FeedbackPopupDebug::OnWake() {
    basePosition = RectPlace::Of(Object()).AnchoredPosition();
}

void FeedbackPopupDebug::OnEnable() {
    enabledTime = FrameTime::Now();
    isFirstUpdate = true;
    Object().GetOrAdd<CanvasGroup>().SetAlpha(0);
}

void FeedbackPopupDebug::FitToChildren() {
    Vector2 largest;
    for (SceneObject* child : Object().Children()) {
        const Vector2 size = RectPlace::Of(*child).Size();
        largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};
    }
    RectPlace::Of(Object()).SetSize({largest.x * 1.1f, largest.y * 1.05f});
    visiblePosition = basePosition + Vector2{0, RectPlace::Of(Object()).Height() * 0.85f};
}

void FeedbackPopupDebug::Show(float part) {
    RectPlace::Of(Object()).SetAnchoredPosition(Between(basePosition, visiblePosition, part));
    Object().GetOrAdd<CanvasGroup>().SetAlpha(part);
}

void FeedbackPopupDebug::OnFrame() {
    if (std::exchange(isFirstUpdate, false)) FitToChildren();
    const auto time = static_cast<float>(FrameTime::Now() - enabledTime);
    const float leaving = (time - ShowAnimDuration - VisibleDuration) / HideAnimDuration;
    Show(std::clamp(leaving > 0 ? 1 - leaving : time / ShowAnimDuration, 0.0f, 1.0f));
    if (leaving >= 1) Object().SetActive(false);
}

void HideAfterDebug::OnWake() {
    basePosition = RectPlace::Of(Object()).AnchoredPosition();
}

void HideAfterDebug::OnEnable() {
    enabledTime = FrameTime::Now();
}

void HideAfterDebug::OnFrame() {
    const float part = std::clamp((static_cast<float>(FrameTime::Now() - enabledTime) - HideAfterTime) / HideAnimDuration, 0.0f, 1.0f);
    RectPlace::Of(Object()).SetAnchoredPosition(Between(basePosition, HiddenPosition, part));
    Object().GetOrAdd<CanvasGroup>().SetAlpha(1 - part);
    if (part >= 1) Object().SetActive(false);
}
