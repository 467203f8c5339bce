#include "flow/tutorial/UITutorial.h"

REGISTER(UITutorial, UISharedObject) {
    FIELDS(tfMessage, textAnimation, handAnimation, timedBagPlaceholder, rewardBackPlaceholder, raycastBlockForReward, raycastBlockForMain,
           greyAreaForReward, greyAreaForMain);
}

void UITutorial::OnWake() {
    UISharedObject::OnWake();
    BaseOffset = OffsetType::Popup - 1;  // over the bars, below popups
}

void UITutorial::InvokeShowStart() {
    UISharedObject::InvokeShowStart();
    HideMessage();
    HideHandAnim();
    ToggleRaycastForReward(false);
    ToggleRaycastForMain(false);
}

void UITutorial::DisplayMessage(const std::string& text) {
    textAnimation->SetActive(true);
    tfMessage->SetText(text);
}

void UITutorial::PointAt(const SceneObject& place) {
    handAnimation->SetActive(true);
    handAnimation->SetPosition(place.Position());
}
