#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// One line above all other popups: the usual way to say that something didn't work.
///
///     UIFeedbackMessage::Say("feedback_error");
class UIFeedbackMessage final : public UIPopup {
public:
    Ref<Text> tfFeedback;

    /// Shows the translation of a key.
    static void Say(const std::string& key);

    /// What the next showing says: the translation of a key, or the text itself.
    void Setup(const std::string& feedBackMessage, bool toLocalize);
    /// The same, also for the present showing. The title is not shown.
    void Setup(const std::string& title, const std::string& feedBackMessage, bool toLocalize);

    void Signal_OnClose();

    void OnWake() override;
    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    std::string feedback;
};
