#include "ui/popups/UIBalloon.h"

#include <algorithm>

#include "engine/time/Clocks.h"
#include "ui/screens/UIManager.h"

namespace {
constexpr Vector2 bob{0, 5};
constexpr float edge = 10;           // to the side of the screen
constexpr float farthestTail = 120;  // from the middle of the balloon
}  // namespace

REGISTER(UIBalloon, UIPopup) {
    FIELDS(text, tail, contentPanel, floatingAnimation);
    METHODS(OnTapRelease);
}

void UIBalloon::Setup(const std::string& newTextId, Vector2 newPosition, float newCloseTime, bool closesByItself) {
    textId = newTextId;
    position = newPosition;
    closeTime = newCloseTime;
    autocloses = closesByItself;
}

void UIBalloon::Setup(const std::string& newTextId, Vector2 newPosition, const RectPlace* container, float newCloseTime,
                      bool closesByItself) {
    Setup(newTextId, newPosition, newCloseTime, closesByItself);
    if (container && contentPanel) contentPanel->SetSize(container->Size());
}

void UIBalloon::InvokeShowStart() {
    if (text && !textId.empty()) text->SetKey(textId);
    if (contentPanel) {
        contentPanel->Object().SetPosition({position.x, position.y, 0});
        const Vector2 wanted = contentPanel->AnchoredPosition();
        const float room = std::max(0.0f, (MyRectTransform().Size().x - contentPanel->Size().x) / 2 - edge);
        const Vector2 middle{std::clamp(wanted.x, -room, room), wanted.y};
        if (tail) tail->SetAnchoredPosition({std::clamp(wanted.x - middle.x, -farthestTail, farthestTail), tail->AnchoredPosition().y});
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
    if (!autocloses || !IsShown()) return;
    elapsed += FrameTime::Delta();
    if (elapsed < closeTime) return;
    OnTapRelease();
    autocloses = false;
}

void UIBalloon::OnTapRelease() {
    UIManager::Instance->Hide<UIBalloon>();
}
