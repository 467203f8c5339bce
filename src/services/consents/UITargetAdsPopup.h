#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Asks about ads that follow the player: before a rewarded video, or when he is about to take his consent back on the options page.
class UITargetAdsPopup final : public UIPopup {
public:
    Ref<SceneObject> btClose, textContainer1, textContainer2;
    Ref<Text> tfTitle, tfBtnNegative, tfBtnKeep;

    void Setup(bool askingForRevoke);

    void Signal_OnBtOkRelease() { Answer(true); }
    void Signal_OnBtNegativeRelease() { Answer(false); }
    void Signal_OnPrivacyPolicyRelease();
    /// Nothing changes.
    void Signal_OnTapOutsideRelease() { Answer(askingForRevoke); }

    void InvokeHideEnd() override;

private:
    void Answer(bool adConsentIsGiven);
    bool askingForRevoke = false;
};

/// The player said no, and the game shows such videos to nobody else.
class UITargetAdsNegativePopup final : public UIPopup {
public:
    void Signal_OnClose();
    void InvokeShowStart() override;
    void InvokeHideEnd() override;
};
