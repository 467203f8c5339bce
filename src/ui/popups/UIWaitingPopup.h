#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// One line while the game waits for an answer. The back key is dead meanwhile.
class UIWaitingPopup final : public UIPopup {
public:
    Ref<Text> tfFeedback;

    /// The line of the next showing, and of the present one.
    void Setup(const std::string& message);

    void InvokeShowStart() override;
    bool OwnsBackKey() const override { return true; }
    void OnBackButton() override {}
    void PlayShowSound() override {}
    void PlayHideSound() override {}

private:
    std::string message;
};

/// Keeps all touches off, without showing anything: while a window of the platform is up, or an answer is due at once.
class UIInputBlockingPopup final : public UIPopup {
public:
    void OnBackButton() override {}
    void PlayShowSound() override {}
};
