#include "ui/popups/UIBalloon.h"

#include "engine/time/Clocks.h"
#include "ui/screens/UIManager.h"

namespace {
constexpr Vector2 bob{0, 5};
}

REGISTER(UIBalloon, UIPopup) {
    Field("text", &UIBalloon::text);
    Field("contentPanel", &UIBalloon::contentPanel);
    Field("floatingAnimation", &UIBalloon::floatingAnimation);
    Method("OnTapRelease", &UIBalloon::OnTapRelease);
}

void UIBalloon::Setup(const std::string& newTextId, Vector2 newPosition, float newCloseTime, bool closesByItself) {
    textId = newTextId;
    position = newPosition;
    closeTime = newCloseTime;
    autocloses = closesByItself;
}

void UIBalloon::Setup(const std::string& newTextId, Vector2 newPosition, const RectPlace* container, float newCloseTime, bool closesByItself) {
    Setup(newTextId, newPosition, newCloseTime, closesByItself);
    if (container && contentPanel) contentPanel->SetSize(container->Size());
}

void UIBalloon::InvokeShowStart() {
    if (text && !textId.empty()) text->SetKey(textId);
    if (contentPanel) {
        contentPanel->Object().SetPosition({position.x, position.y, 0});
        Vector2 middle = contentPanel->AnchoredPosition();
        if (floatingAnimation) {
            floatingAnimation->SetPositions(middle - bob, middle + bob);
            floatingAnimation->StartAnimation();
        }
    }
    elapsed = 0;
    UIPopup::InvokeShowStart();
}

void UIBalloon::InvokeHideStart() {
    if (floatingAnimation) floatingAnimation->StopAnimation();
    UIPopup::InvokeHideStart();
}

void UIBalloon::OnFrame() {
    UIPopup::OnFrame();
    if (!autocloses || !IsShown()) return;
    elapsed += FrameTime::Delta();
    if (elapsed < closeTime) return;
    OnTapRelease();
    autocloses = false;
}

void UIBalloon::OnTapRelease() { UIManager::Instance->Hide<UIBalloon>(); }
