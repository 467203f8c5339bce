#pragma once

#include <functional>

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Tells the player something, with one button to go on.
///
///     UIManager::Instance->Show<UIFeedbackPopup>()->Setup("banned_title", "banned_text", "menu_continue");
class UIFeedbackPopup final : public UIPopup {
public:
    Ref<Text> TfTitle, TfDescription, TfContinueLabel;
    Ref<SceneObject> btClose;

    /// Keys of the texts. The callback runs after the popup has gone, at every showing until the next Setup.
    /// Without animation the popup is there at once.
    void Setup(const std::string& titleTag, const std::string& descriptionTag, const std::string& buttonTag,
               std::function<void()> continueCallback = {}, bool bShowBtClose = false, bool enableAnimation = true);
    /// Texts that are in the player's language already; they are shown character for character.
    void SetupTexts(const std::string& title, const std::string& description, const std::string& button);

    void Signal_OnContinue();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    NotCloned<std::function<void()>> onContinueCallback;
    bool showAnimation = true;
};
