#include "ui/widgets/LayoutAdapters.h"

#include "core/text/Translation.h"
#include "engine/device/Screen.h"
#include "engine/picture/ParticleSystem.h"
#include "ui/screens/UIManager.h"

REGISTER(UIRatioAdapter) {}
REGISTER(UIElementRatioAdapter) {
    FIELDS(offset);
}
REGISTER(UIResizableObject) {}
REGISTER(UITextAutoFit) {
    FIELDS(tfLabel, targetTransform, extraMargin, fixMaxSize, isHorizontal);
}
REGISTER(UIUnderline) {
    FIELDS(tfText);
}
REGISTER(UITabButtonSelector) {
    FIELDS(button, Textfield, SelectedImage, DisabledImage, textSelectedColor, textUnselectedColor);
}
REGISTER(UIGfxExtensions) {
    FIELDS(gfxExtensions);
}
REGISTER(UIParticleHandler) {
    FIELDS(ParticlesType);
}

namespace {
constexpr float notchHeight = 94;
constexpr float longScreen = 2;  // height by width
}  // namespace

void UIRatioAdapter::OnWake() {
    if (!UIManager::IsIPhoneX()) return;
    RectPlace& own = RectPlace::Of(Object());
    own.SetSizeDelta(own.SizeDelta() - Vector2{0, notchHeight});
}

void UIElementRatioAdapter::OnWake() {
    if (static_cast<float>(Screen::Height()) / static_cast<float>(Screen::Width()) >= longScreen)
        Object().SetPosition(Object().Position() + offset);
}

void UIResizableObject::Animate(float evaluation, float resizeRate) {
    Object().SetLocalScale(originalScale * Scalar::LerpUnclamped(1, resizeRate, evaluation));
}
void UIResizableObject::ResetToOriginalScale() {
    Object().SetLocalScale(originalScale);
}

void UITextAutoFit::Setup(const std::string& text) {
    if (!tfLabel || !targetTransform) return;
    tfLabel->SetText(text);
    Vector2 label = tfLabel->Place().SizeDelta();
    if (isHorizontal)
        targetTransform->SetWidth(extraMargin + std::min(tfLabel->PreferredWidth(), fixMaxSize < 0 ? label.x : fixMaxSize));
    else
        targetTransform->SetHeight(extraMargin + std::min(tfLabel->PreferredHeight(), label.y));
}
void UITextAutoFit::SetupAndTranslate(const std::string& key) {
    Setup(Translation::Text(key));
}

void UIUnderline::OnWake() {
    RectPlace::Of(Object());
}
void UIUnderline::OnFrame() {
    if (!tfText || (isFitted && tfText->GetText() == str)) return;
    isFitted = true;
    str = tfText->GetText();
    RectPlace& own = RectPlace::Of(Object());
    own.SetSizeDelta({std::min(tfText->PreferredWidth(), tfText->Place().SizeDelta().x), own.SizeDelta().y});
}

void UITabButtonSelector::Setup(const std::string& key) {
    if (Textfield) Textfield->SetKey(key);
}
void UITabButtonSelector::SetSelected(bool isActive) {
    if (SelectedImage) SelectedImage->SetActive(isActive);
    if (DisabledImage) DisabledImage->SetActive(!isActive);
    if (Textfield) Textfield->SetColor(isActive ? textSelectedColor : textUnselectedColor);
}

void UIParticleHandler::OnWake() {
    for (ParticleSystem* particles : Object().GetAllInChildren<ParticleSystem>(true)) allParticles.push_back(particles);
}
void UIParticleHandler::OnEnable() {
    UIParticlesManager* manager = UIParticlesManager::Instance();
    for (const Ref<ParticleSystem>& particles : allParticles)
        if (manager && particles) manager->SubscribeParticleSystem(*particles, ParticlesType);
}
void UIParticleHandler::OnDisable() {
    UIParticlesManager* manager = UIParticlesManager::Instance();
    for (const Ref<ParticleSystem>& particles : allParticles)
        if (manager && particles) manager->UnSubscribeParticleSystem(*particles, ParticlesType);
}
