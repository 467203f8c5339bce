#include "menu/UIMissionBar.h"

REGISTER(UIMissionBar) {
    FIELDS(sl, descr, animLeftImage, animGlowLeftImage);
}

void UIMissionBar::SetValue(float value) {
    sl->ShowValue(value);
}

void UIMissionBar::SetText(const std::string& text) {
    descr->SetText(text);
}

void UIMissionBar::Show(std::uint32_t progress, std::uint32_t total) {
    SetValue(total > 0 ? static_cast<float>(progress) / static_cast<float>(total) : 1);
    SetText(std::to_string(progress) + "/" + std::to_string(total));
}

void UIMissionBar::PlayLeftImageBounce() {
    if (animLeftImage) animLeftImage->Play();
}

void UIMissionBar::StartGlowAnimation(float seconds) {
    glowing.Stop();
    if (animGlowLeftImage) glowing = Start(Glow(seconds));
}

Routine UIMissionBar::Glow(float seconds) {
    animGlowLeftImage->SetActive(true);
    co_await Seconds(seconds);
    animGlowLeftImage->SetActive(false);
}

void UIMissionBar::StopGlow() {
    glowing.Stop();
    if (animGlowLeftImage) animGlowLeftImage->SetActive(false);
}
