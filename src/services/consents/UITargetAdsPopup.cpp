#include "services/consents/UITargetAdsPopup.h"

#include "services/consents/GolfConsents.h"
#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"

REGISTER(UITargetAdsPopup, UIPopup) {
    FIELDS(btClose, textContainer1, textContainer2, tfTitle, tfBtnNegative, tfBtnKeep);
    METHODS(Signal_OnBtOkRelease, Signal_OnBtNegativeRelease, Signal_OnPrivacyPolicyRelease, Signal_OnTapOutsideRelease);
}
REGISTER(UITargetAdsNegativePopup, UIPopup) {
    METHODS(Signal_OnClose);
}

void UITargetAdsPopup::Setup(bool isRevoking) {
    askingForRevoke = isRevoking;
    btClose->SetActive(!isRevoking);
    textContainer1->SetActive(!isRevoking);
    textContainer2->SetActive(isRevoking);
    tfTitle->SetKey(isRevoking ? "target_ads_title_new" : "target_ads_title");
    tfBtnKeep->SetKey(isRevoking ? "target_ads_revoke_keep" : "target_ads_bt_agree");
    tfBtnNegative->SetKey(isRevoking ? "target_ads_revoke" : "target_ads_bt_disagree");
}

void UITargetAdsPopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    if (GolfConsents* consents = GolfConsents::Instance()) consents->AnimationFinished();
}

void UITargetAdsPopup::Answer(bool adConsentIsGiven) {
    if (!IsAnimating()) GolfConsents::Instance()->TargetedAdsConsentChoice(adConsentIsGiven);
}

void UITargetAdsPopup::Signal_OnPrivacyPolicyRelease() {
    if (!IsAnimating()) GolfConsents::Instance()->OpenLinkToPrivacyPolicy();
}

void UITargetAdsNegativePopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShopParticles::Stop();
}

void UITargetAdsNegativePopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    ShopParticles::Play();
}

void UITargetAdsNegativePopup::Signal_OnClose() {
    if (!IsAnimating()) UIManager::Instance->Hide(*this);
}
