#pragma once

#include "ui/screens/UIObject.h"

/// Says why, before the device asks whether the game may recognise the player in other apps.
class UIConsentsIdfaPopup final : public UIPopup {
public:
    void Signal_OnAllowRelease() { Answer(true); }
    void Signal_OnCloseRelease() { Answer(false); }

    void OnBackButton() override { Answer(false); }
    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    void Answer(bool agreed);
};
