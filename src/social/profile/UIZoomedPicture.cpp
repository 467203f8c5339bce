#include "social/profile/UIZoomedPicture.h"

#include <cmath>

#include "engine/math/Easing.h"
#include "engine/time/Clocks.h"
#include "ui/screens/UIManager.h"

REGISTER(UIZoomedPicture, UIPopup) {
    FIELDS(ZoomedImageContent, ZoomedImage, closeButtonFadeGroup, bgClickableFadeGroup);
    METHODS(Signal_OnZoomCloseRelease);
}

static constexpr float zoomedImageAnimDuration = 0.25f, closeButtonzoomedImageAnimDuration = 0.2f;  // seconds

void UIZoomedPicture::Open(RectPlace& smallPicture, const std::string& userId) {
    auto& popup = *UIManager::Instance->Show<UIZoomedPicture>();
    popup.origin = &smallPicture;
    popup.ZoomedImage->Show(userId);
    popup.moving = popup.Start(popup.Zoom(true));
}

void UIZoomedPicture::Place(float part) {
    if (!origin) return;
    const SceneObject &small = origin->Object(), &middle = *ZoomedImageContent->Object().Parent();
    const Vector3 from = small.Position(), to = middle.Position();
    ZoomedImageContent->Object().SetPosition(
        {std::lerp(from.x, to.x, Easing::EaseInQuad(part, 0, 1, 1)), std::lerp(from.y, to.y, Easing::EaseOutQuad(part, 0, 1, 1)), to.z});
    const float least = origin->Width() * small.Scale().x / (ZoomedImageContent->Width() * middle.Scale().x);
    const float scale = std::lerp(least, 1.0f, Easing::EaseInQuad(part, 0, 1, 1));
    ZoomedImageContent->Object().SetLocalScale({scale, scale, 1});
    bgClickableFadeGroup->SetAlpha(part);
}

Routine UIZoomedPicture::Zoom(bool isOpening) {
    closeButtonFadeGroup->SetAlpha(0);
    for (float passed = 0; passed < zoomedImageAnimDuration; passed += FrameTime::Delta()) {
        const float part = passed / zoomedImageAnimDuration;
        Place(isOpening ? part : 1 - part);
        co_await NextFrame();
    }
    if (!isOpening) {
        UIManager::Instance->Hide(*this);
        co_return;
    }
    Place(1);
    for (float passed = 0; passed < closeButtonzoomedImageAnimDuration; passed += FrameTime::Delta()) {
        closeButtonFadeGroup->SetAlpha(passed / closeButtonzoomedImageAnimDuration);
        co_await NextFrame();
    }
    closeButtonFadeGroup->SetAlpha(1);
}

void UIZoomedPicture::Signal_OnZoomCloseRelease() {
    if (!moving) moving = Start(Zoom(false));
}
