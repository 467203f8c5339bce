#include "ui/screens/UIFader.h"

#include "engine/time/Clocks.h"

namespace {
constexpr float blocksTouchesAbove = 0.4f;
constexpr float clearSeconds = 0.2f;
}  // namespace

REGISTER(UIFader, UISharedObject) {
    Field("FadeGo", &UIFader::fadeGo);
    Field("cover", &UIFader::fadeGoImage);
    FIELDS(subImages);
}

void UIFader::OnWake() {
    UISharedObject::OnWake();
    BaseOffset = OffsetType::Fader;
    if (fadeGo && !fadeGoImage) fadeGoImage = fadeGo->Get<ImageView>();
    ResetFade();
}

void UIFader::FadeIn(float duration, const Color& color, float delay, float startingValue) {
    Fade(1, duration, color, delay, startingValue);
}
void UIFader::FadeOut(float duration, const Color& color, float delay, float startingValue) {
    Fade(0, duration, color, delay, startingValue);
}

void UIFader::Fade(float goal, float duration, const Color& color, float delay, float startingValue) {
    if (!fadeGo) return;
    fadeGo->Object().SetActive(true);
    if (startingValue >= 0) fadeValue = startingValue;
    if (fadeGoImage) fadeGoImage->SetColor(color);
    for (const Ref<ImageView>& image : subImages)
        if (image) image->SetColor(color);

    fadeStartTime = RealTime::Now() + delay;
    fadeStartValue = fadeValue;
    fadeEndValue = goal;
    fadeEndTime = fadeStartTime + std::fabs(goal - fadeValue) * duration;  // only the way that is left
}

void UIFader::OnLateFrame() {
    if (!fadeGo || !fadeGo->Object().IsActiveSelf() || fadeEndTime <= 0) return;
    double now = RealTime::Now();
    if (now < fadeStartTime) return;

    if (fadeStartTime < fadeEndTime) {
        float part = Scalar::Clamp01(static_cast<float>((now - fadeStartTime) / (fadeEndTime - fadeStartTime)));
        fadeValue = Scalar::Lerp(fadeStartValue, fadeEndValue, part);
        if (now > fadeEndTime) {
            fadeEndTime = -1;
            if (fadeEndValue <= 0) fadeGo->Object().SetActive(false);
        }
    } else {
        fadeValue = fadeEndValue;
        fadeEndTime = -1;
    }
    ShowOpacity(fadeValue);
}

void UIFader::ShowOpacity(float opacity) {
    fadeGo->SetAlpha(opacity);
    fadeGo->blocksTouches = opacity > blocksTouchesAbove;
}

void UIFader::ClearFade() {
    double now = RealTime::Now();
    bool isCovering = (fadeValue > blocksTouchesAbove && fadeEndTime < now) || fadeEndValue == 1;
    if (!isCovering) return;
    fadeStartTime = now;
    fadeStartValue = fadeValue;
    fadeEndValue = 0;
    fadeEndTime = now + clearSeconds;
}

void UIFader::FadeToBlack(float seconds, float delay) {
    if (!fadingToTransparent && fadeValue != 0) return;
    fadingToBlack = true;
    fadingToTransparent = false;
    if (seconds != 0) return FadeIn(std::max(seconds, 0.0f), Color::black, delay, 0);
    ResetFade();
    if (!fadeGo) return;
    fadeGo->Object().SetActive(true);
    fadeValue = fadeStartValue = fadeEndValue = 1;
    ShowOpacity(1);
}

void UIFader::FadeToTransparent(float seconds, float delay) {
    if (!fadingToBlack && fadeValue != 1) return;
    fadingToBlack = false;
    fadingToTransparent = true;
    FadeOut(std::max(seconds, 0.0f), Color::black, delay, 1);
}

void UIFader::FadeInAndOut(float wait, float fadeIn, float fadeOut, std::function<void(bool)> function, bool scored) {
    if (fadeGo && !fadeGo->Object().IsActiveSelf()) Start(InAndOut(wait, fadeIn, fadeOut, std::move(function), scored));
}

Routine UIFader::InAndOut(float wait, float fadeIn, float fadeOut, std::function<void(bool)> function, bool scored) {
    co_await Seconds(wait);
    FadeToBlack(fadeIn);
    co_await Seconds(fadeIn + 0.1f);
    if (function) function(scored);
    FadeToTransparent(fadeOut);
}

void UIFader::ResetFade() {
    fadeStartTime = fadeEndTime = -1;
    fadeValue = fadeStartValue = fadeEndValue = 0;
    if (!fadeGo) return;
    if (fadeGoImage) fadeGoImage->SetColor(Color::black);
    for (const Ref<ImageView>& image : subImages)
        if (image) image->SetColor(Color::black);
    ShowOpacity(0);
    fadeGo->Object().SetActive(false);
}
