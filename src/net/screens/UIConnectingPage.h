#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Fills the screen while the game connects, outside a match.
class UIConnectingPage final : public UIPage {
public:
    Ref<Text> tfConnectingLabel;
    Ref<SceneObject> content;

    /// Takes every other screen away. Nothing while there is no screen manager.
    static void ShowConnectingMessage();
    /// For what floats above pages, such as notices: it has to go now.
    static inline Event<> Showing;

    /// The sign that something goes on.
    void SetProgressShown(bool shown);

    void InvokeShowStart() override;
    void OnBackButton() override {}
    void PlayHideSound() override {}
};
