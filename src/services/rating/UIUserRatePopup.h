#pragma once

#include <functional>
#include <string>

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Asks for an opinion, and for stars.
class UIUserRatePopup final : public UIPopup {
public:
    Ref<SceneObject> Header;
    Ref<Text> TfTitle, TfDescription, TfYesButtonLabel, TfNoButtonLabel;

    struct Question {
        std::string title, text, yes, no;  // as they are shown; the title may be missing
    };
    /// Answered once, whichever way it closes.
    static void SetupAndShow(const Question& question, std::function<void(bool yes)> answered);

    void Signal_OnYes() { Answer(true); }
    void Signal_OnNo() { Answer(false); }
    void OnBackButton() override { Answer(false); }
    void InvokeHideEnd() override;

private:
    void Answer(bool yes);
    std::function<void(bool)> answered;
};
