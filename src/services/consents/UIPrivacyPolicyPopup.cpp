#include "services/consents/UIPrivacyPolicyPopup.h"

#include "core/platform/PluginsUtils.h"
#include "services/consents/GolfConsents.h"
#include "ui/popups/ShopParticles.h"

REGISTER(UIPrivacyPolicyPopup, UIPopup) {
    FIELDS(JustPrivacyPolicyRoot, AdConsentRoot, tfTitle, tfDescr1, tfDescr2, tfBtAllow, tfBtnNegative);
    METHODS(Signal_OnBtOkRelease, Signal_OnBtNegativeRelease, Signal_OnOkAndGoToGameRelease, Signal_OnPrivacyPolicyRelease,
            Signal_OnTermsReleased, Signal_OnTapOutsideRelease);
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
