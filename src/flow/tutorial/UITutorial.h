#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// A hand and a few words over other pages, while the rest of them can't be touched.
class UITutorial final : public UISharedObject {
public:
    Ref<Text> tfMessage;
    Ref<SceneObject> textAnimation, handAnimation;
    Ref<SceneObject> timedBagPlaceholder, rewardBackPlaceholder;  // where the hand points
    Ref<SceneObject> raycastBlockForReward, raycastBlockForMain;  // take the touches
    Ref<SceneObject> greyAreaForReward, greyAreaForMain;

    void DisplayMessage(const std::string& text);
    void HideMessage() { textAnimation->SetActive(false); }
    void DisplayHandAnimForTimedBox() { PointAt(*timedBagPlaceholder); }
    void DisplayHandAnimForReward() { PointAt(*rewardBackPlaceholder); }
    void HideHandAnim() { handAnimation->SetActive(false); }
    void ToggleRaycastForReward(bool on) { raycastBlockForReward->SetActive(on); }
    void ToggleRaycastForMain(bool on) { raycastBlockForMain->SetActive(on); }
    void ToggleGrayAreaForReward(bool on) { greyAreaForReward->SetActive(on); }
    void ToggleGrayAreaForMain(bool on) { greyAreaForMain->SetActive(on); }

    void InvokeShowStart() override;
    void OnWake() override;

private:
    void PointAt(const SceneObject& place);
};
