#pragma once

#include <functional>
#include <optional>

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Asks a question with two answers:
///
///     UIFeedbackButtonsPopup::SetupAndShow("quit_description", "quit_match", "menu_cancel", [this] { Quit(); }, {}, false, "quit_title");
class UIFeedbackButtonsPopup final : public UIPopup {
public:
    using Callback = std::function<void()>;
    static inline Ref<UIFeedbackButtonsPopup> reference;  // once it was opened

    Ref<Text> TfDescription, TfYesButtonLabel, TfNoButtonLabel, tfTitle;
    Ref<SceneObject> Header;

    /// Keys of the texts. Without a title the description moves up into its room. The back key is the no button, or the yes button when
    /// asked.
    static void SetupAndShow(const std::string& descriptionTag, const std::string& yesBtnTag, const std::string& noBtnTag,
                             Callback yesCallback, Callback noCallback = {}, bool useYesOnBackButton = false,
                             const std::string& titleTag = {});

    void Signal_OnYes() { Answer(*yesCallback); }
    void Signal_OnNo() { Answer(*noCallback); }

    void OnBackButton() override;

private:
    /// By value: the answer may open the next question.
    void Answer(Callback callback);

    NotCloned<Callback> yesCallback, noCallback;
    bool useYesOnBackButton = false;
};
