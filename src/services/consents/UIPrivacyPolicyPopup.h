#pragma once

#include "engine/canvas/Text.h"
#include "services/consents/ConsentRules.h"
#include "ui/screens/UIObject.h"

/// The first question of all: terms and privacy policy, and with them ads that follow the player, where the law asks for it.
class UIPrivacyPolicyPopup final : public UIPopup {
public:
    Ref<SceneObject> JustPrivacyPolicyRoot, AdConsentRoot;
    Ref<Text> tfTitle, tfDescr1, tfDescr2, tfBtAllow, tfBtnNegative;

    void Setup(Orv_Consents::PrivacyPolicyPopupType type);

    void Signal_OnBtOkRelease() { Answer(true); }
    void Signal_OnBtNegativeRelease() { Answer(false); }
    void Signal_OnOkAndGoToGameRelease();
    void Signal_OnPrivacyPolicyRelease();
    void Signal_OnTermsReleased();
    void Signal_OnTapOutsideRelease() { OnBackButton(); }

    /// A refusal; only the accept button closes the policy alone.
    void OnBackButton() override;
    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    void Answer(bool adConsentIsGiven);
    Orv_Consents::PrivacyPolicyPopupType type = Orv_Consents::PrivacyPolicyPopupType::JustPrivacyPolicy;
};
