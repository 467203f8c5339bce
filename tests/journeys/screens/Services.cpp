#include "ads/UIPracticeAd.h"
#include "config/texts/LocalizationManager.h"
#include "journeys/screens/MenuScreens.h"
#include "services/UIUpgradeGamePopup.h"
#include "services/consents/UIPrivacyPolicyPopup.h"
#include "services/consents/UITargetAdsPopup.h"
#include "services/rating/UIUserRatePopup.h"
#include "ui/screens/UIManager.h"

static void ShowPrivacy(Orv_Consents::PrivacyPolicyPopupType type) {
    UIManager::Instance->Get<UIPrivacyPolicyPopup>()->Setup(type);
    UIManager::Instance->Show<UIPrivacyPolicyPopup>();
}
static void ShowTargetedAds(bool isRevoking) {
    UIManager::Instance->Get<UITargetAdsPopup>()->Setup(isRevoking);
    UIManager::Instance->Show<UITargetAdsPopup>();
}

static const MenuScreens services = {
    {"UIPrivacyPolicyPopup", [] { ShowPrivacy(Orv_Consents::PrivacyPolicyPopupType::AdsConsentWithRewards); }},
    {"UIPrivacyPolicyPopup_alone", [] { ShowPrivacy(Orv_Consents::PrivacyPolicyPopupType::JustPrivacyPolicy); }},
    {"UITargetAdsPopup", [] { ShowTargetedAds(false); }},
    {"UITargetAdsPopup_revoke", [] { ShowTargetedAds(true); }},
    {"UITargetAdsNegativePopup", [] { UIManager::Instance->Show<UITargetAdsNegativePopup>(); }},
    {"UIConsentsIdfaPopup", [] { UIManager::Instance->Show("UIConsentsIdfaPopup"); }},
    {"UIAdBreakPopup", [] { UIManager::Instance->Show("UIAdBreakPopup"); }},
    {"UIUserRatePopup",
     [] {
         const auto say = [](const char* key) { return LocalizationManager::GetLocaleString(key); };
         UIUserRatePopup::SetupAndShow({say("rateit_descr"), say("rateit_invite"), say("rateit_ok"), say("rateit_later")}, [](bool) {});
     }},
    {"UIPracticeNews", [] { UIManager::Instance->Show("UIPracticeNews"); }},
    {"UIPracticeAd", [] { UIPracticeAd::Present({.kind = AdKind::RewardedVideo}, [](bool) {}); }},
    {"UIOptionsPage", [] { UIManager::Instance->Show("UIOptionsPage"); }},
    {"UILanguagePanel", [] { UIManager::Instance->Show("UILanguagePanel"); }},
    {"UICredits", [] { UIManager::Instance->Show("UICredits"); }},
    {"UIWhatsNewPopup", [] { UIManager::Instance->Show("UIWhatsNewPopup"); }},
    {"UIUpgradeGamePopup", [] { UIManager::Instance->Show<UIUpgradeGamePopup>()->SetupPopup(true); }},
};
