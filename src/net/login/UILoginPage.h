#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Where the player chooses how to log in.
class UILoginPage final : public UIPage {
public:
    // Devices with an Apple login show other buttons than those without.
    Ref<SceneObject> androidLoginButtonsContainer, iosLoginButtonsContainer, PlayAsGuestButton;

    void OnBtGuestLoginRelease();
    void OnBtFacebookLoginRelease();
    void OnBtAppleLoginRelease();

    void InvokeShowStart() override;
    void OnBackButton() override {}
    void PlayHideSound() override {}
};
