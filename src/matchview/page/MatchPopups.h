#pragma once

#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "ui/screens/UIObject.h"

/// A popup over a running match. The match goes on below it; only the finger is kept off the course.
class MatchPopup : public UIPopup {
public:
    void InvokeShowStart() override;
    void InvokeHideEnd() override;

protected:
    virtual const char* Step() const = 0;  // its name in the chronicle of the screens
    /// In place of this one.
    void ReplaceBy(const char* screenClass);
};

/// The way out of a match, and to its options.
class UIPausePopup final : public MatchPopup {
public:
    void Signal_OnBtOptionsRelease();
    void Signal_OnBtQuitRelease();
    void Signal_OnBackRelease();

protected:
    const char* Step() const override { return "PausePopup"; }
};

class UIOptionsInGamePopup final : public MatchPopup {
public:
    Ref<Toggle> audioToggle;

    void Signal_OnBackRelease();
    void Signal_OnAudioSwitch(bool isOn);

    void InvokeShowStart() override;

protected:
    const char* Step() const override { return "OptionsPopup"; }
};

/// Asks once more before the player leaves the match.
class UIQuitPopupInGame final : public MatchPopup {
public:
    static inline Event<> GameAborted;  // the player has left a match that goes on
    Ref<Text> tfDescription;

    void InvokeShowStart() override;
    void Signal_OnBtContinueRelease();
    void Signal_OnBtQuitRelease();

protected:
    const char* Step() const override { return "QuitPopup"; }

private:
    /// Who has played it to the end stays for the result.
    static bool MayLeave();
};
