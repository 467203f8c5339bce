#include "services/consents/UIPrivacyPolicyPopup.h"

#include "core/platform/PluginsUtils.h"
#include "services/consents/GolfConsents.h"
#include "ui/popups/ShopParticles.h"

REGISTER(UIPrivacyPolicyPopup, UIPopup) {
    Field("JustPrivacyPolicyRoot", &UIPrivacyPolicyPopup::JustPrivacyPolicyRoot);
    Field("AdConsentRoot", &UIPrivacyPolicyPopup::AdConsentRoot);
    Field("tfTitle", &UIPrivacyPolicyPopup::tfTitle);
    Field("tfDescr1", &UIPrivacyPolicyPopup::tfDescr1);
    Field("tfDescr2", &UIPrivacyPolicyPopup::tfDescr2);
    Field("tfBtAllow", &UIPrivacyPolicyPopup::tfBtAllow);
    Field("tfBtnNegative", &UIPrivacyPolicyPopup::tfBtnNegative);
    Method("Signal_OnBtOkRelease", &UIPrivacyPolicyPopup::Signal_OnBtOkRelease);
    Method("Signal_OnBtNegativeRelease", &UIPrivacyPolicyPopup::Signal_OnBtNegativeRelease);
    Method("Signal_OnOkAndGoToGameRelease", &UIPrivacyPolicyPopup::Signal_OnOkAndGoToGameRelease);
    Method("Signal_OnPrivacyPolicyRelease", &UIPrivacyPolicyPopup::Signal_OnPrivacyPolicyRelease);
    Method("Signal_OnTermsReleased", &UIPrivacyPolicyPopup::Signal_OnTermsReleased);
    Method("Signal_OnTapOutsideRelease", &UIPrivacyPolicyPopup::Signal_OnTapOutsideRelease);
}

using Orv_Consents::PrivacyPolicyPopupType;

void UIPrivacyPolicyPopup::Setup(PrivacyPolicyPopupType newType) {
    type = newType;
    const bool asksAboutAds = type != PrivacyPolicyPopupType::JustPrivacyPolicy;
    const bool hasRewards = type == PrivacyPolicyPopupType::AdsConsentWithRewards;
    JustPrivacyPolicyRoot->SetActive(!asksAboutAds);
    AdConsentRoot->SetActive(asksAboutAds);
    tfTitle->SetKey(asksAboutAds ? "target_ads_title_new" : "privacy_policy_startup_title");
    tfDescr1->SetKey("privacy_consent_ad_descr_new");
    tfDescr2->SetKey(hasRewards ? "privacy_policy_startup_text" : "privacy_consent_ad_interstitials_footer");
    tfBtAllow->SetKey(hasRewards ? "options_target_ads_allow" : "privacy_bt_keep");
    tfBtnNegative->SetKey(hasRewards ? "privacy_bt_disagree" : "privacy_bt_revoke");
}

void UIPrivacyPolicyPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShopParticles::Stop();
}

void UIPrivacyPolicyPopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    ShopParticles::Play();
    if (GolfConsents* consents = GolfConsents::Instance()) consents->AnimationFinished();
}

void UIPrivacyPolicyPopup::Answer(bool adConsentIsGiven) {
    if (!IsAnimating()) GolfConsents::Instance()->PrivacyPolicyWithAdConsentResponse(adConsentIsGiven);
}

void UIPrivacyPolicyPopup::Signal_OnOkAndGoToGameRelease() {
    if (!IsAnimating()) GolfConsents::Instance()->PrivacyPolicyOk();
}

void UIPrivacyPolicyPopup::OnBackButton() {
    if (type != PrivacyPolicyPopupType::JustPrivacyPolicy) Answer(false);
}

void UIPrivacyPolicyPopup::Signal_OnPrivacyPolicyRelease() {
    if (!IsAnimating()) GolfConsents::Instance()->OpenLinkToPrivacyPolicy();
}

void UIPrivacyPolicyPopup::Signal_OnTermsReleased() {
    if (!IsAnimating()) PluginsUtils::ShowTermAndConditions();
}
