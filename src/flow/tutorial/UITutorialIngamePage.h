#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Hints over the practice hole.
class UITutorialIngamePage final : public UIPage {
public:
    Ref<Text> tfMessage, tfTapToContinue;
    Ref<SceneObject> textAnimation, handAnimation;  // there while they show something

    void DisplayMessage(const std::string& text);
    void HideMessage() { textAnimation->SetActive(false); }
    void DisplayTapToContinue();
    void DisplayHandAnim();
    void HideHandAnim() { handAnimation->SetActive(false); }

    void InvokeShowStart() override;
    void OnBackButton() override;
    void PlayShowSound() override {}
};
