#include "menu/UIGoalBar.h"

REGISTER(UIGoalBar) {
    Field("sl", &UIGoalBar::sl);
    Field("descr", &UIGoalBar::descr);
    Field("animLeftImage", &UIGoalBar::animLeftImage);
    Field("animGlowLeftImage", &UIGoalBar::animGlowLeftImage);
}

void UIGoalBar::SetValue(float value) {
    sl->ShowValue(value);
}

void UIGoalBar::SetText(const std::string& text) {
    descr->SetText(text);
}

void UIGoalBar::Show(std::uint32_t progress, std::uint32_t total) {
    SetValue(total > 0 ? static_cast<float>(progress) / static_cast<float>(total) : 1);
    SetText(std::to_string(progress) + "/" + std::to_string(total));
}

void UIGoalBar::PlayLeftImageBounce() {
    if (animLeftImage) animLeftImage->Play();
}

void UIGoalBar::StartGlowAnimation(float seconds) {
    glowing.Stop();
    if (animGlowLeftImage) glowing = Start(Glow(seconds));
}

Routine UIGoalBar::Glow(float seconds) {
    animGlowLeftImage->SetActive(true);
    co_await Seconds(seconds);
    animGlowLeftImage->SetActive(false);
}

void UIGoalBar::StopGlow() {
    glowing.Stop();
    if (animGlowLeftImage) animGlowLeftImage->SetActive(false);
}
