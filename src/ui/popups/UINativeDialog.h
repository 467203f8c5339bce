#pragma once

#include <deque>

#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "engine/device/OutsideApps.h"
#include "ui/screens/UIObject.h"

/// The system's dialogue, drawn by the game itself, so that it looks like the game and the game goes on behind it.
/// Lies above everything; several questions come one after the other.
class UINativeDialog final : public UISharedObject {
public:
    Ref<Text> tfTitle, tfMessage;
    Ref<SceneObject> Header;
    Ref<Button> btAnswer;     // copied for each answer
    Ref<SceneObject> Column;  // for more than two

    using Answered = std::function<void(std::string button)>;
    /// A presenter for NativeDialog.
    static void Present(const NativeDialog::Question& question, Answered answered);

    bool OwnsBackKey() const override { return true; }
    /// As if the main answer had been pressed, which is the one that changes nothing.
    void OnBackButton() override;
    void OnWake() override;
    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    struct Asked {
        NativeDialog::Question question;
        Answered answered;
    };

    void AddAnswer(const std::string& text, const std::string& look);
    void Choose(const std::string& text);

    NotCloned<std::deque<Asked>> waiting;  // the first one is being shown
    std::vector<Ref<Button>> answers;
};
