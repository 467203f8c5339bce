#include "services/consents/UIConsentsIdfaPopup.h"

#include "services/consents/GolfConsents.h"
#include "ui/popups/ShopParticles.h"

REGISTER(UIConsentsIdfaPopup, UIPopup) {
    METHODS(Signal_OnAllowRelease, Signal_OnCloseRelease);
}

void UIConsentsIdfaPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShopParticles::Stop();
}

void UIConsentsIdfaPopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    ShopParticles::Play();
    if (GolfConsents* consents = GolfConsents::Instance()) consents->AnimationFinished();
}

void UIConsentsIdfaPopup::Answer(bool agreed) {
    if (!IsAnimating()) GolfConsents::Instance()->PreIdfaConsentChoice(agreed);
}
