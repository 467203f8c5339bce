#include "services/consents/UITargetAdsPopup.h"

#include "services/consents/GolfConsents.h"
#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"

REGISTER(UITargetAdsPopup, UIPopup) {
    Field("btClose", &UITargetAdsPopup::btClose);
    Field("textContainer1", &UITargetAdsPopup::textContainer1);
    Field("textContainer2", &UITargetAdsPopup::textContainer2);
    Field("tfTitle", &UITargetAdsPopup::tfTitle);
    Field("tfBtnNegative", &UITargetAdsPopup::tfBtnNegative);
    Field("tfBtnKeep", &UITargetAdsPopup::tfBtnKeep);
    Method("Signal_OnBtOkRelease", &UITargetAdsPopup::Signal_OnBtOkRelease);
    Method("Signal_OnBtNegativeRelease", &UITargetAdsPopup::Signal_OnBtNegativeRelease);
    Method("Signal_OnPrivacyPolicyRelease", &UITargetAdsPopup::Signal_OnPrivacyPolicyRelease);
    Method("Signal_OnTapOutsideRelease", &UITargetAdsPopup::Signal_OnTapOutsideRelease);
}
REGISTER(UITargetAdsNegativePopup, UIPopup) {
    Method("Signal_OnClose", &UITargetAdsNegativePopup::Signal_OnClose);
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
