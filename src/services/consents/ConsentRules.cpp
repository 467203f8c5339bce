#include "services/consents/ConsentRules.h"

namespace Orv_Consents {

using Count = ConsentsPersistence;

PrivacyPolicyPopupType ConsentRules::DeterminePopupType() const {
    if (!parameters.general.IsGameWithInterstitials || IsOutsideGdpr()) return PrivacyPolicyPopupType::JustPrivacyPolicy;
    return parameters.general.GameHasJustInterstitials() ? PrivacyPolicyPopupType::AdsConsentJustInterstitials
                                                         : PrivacyPolicyPopupType::AdsConsentWithRewards;
}

bool ConsentRules::IsPrivacyPolicyPopupEnabled() const {
    return IsOutsideGdpr() ? parameters.privacyPolicy.IsEnabled_NonGdprCountries : parameters.privacyPolicy.IsEnabled_GdprCountries;
}

ConsentRules::Launch ConsentRules::DetermineLaunchQuestion() const {
    if (!IsPrivacyPolicyPopupEnabled()) return Launch::SkipToIdfa;
    if (DeterminePopupType() == PrivacyPolicyPopupType::JustPrivacyPolicy)
        return status.PrivacyPolicyConsentIsGiven ? Launch::SkipToIdfa : Launch::AskForPolicy;
    if (status.TargetedAdsState == ConsentStatus::ConsentState::NotSeen) return Launch::AskForPolicy;
    if (!status.HasAnsweredNegativelyToTargetedAds) return Launch::NothingToAsk;
    const PrivacyPolicyParameters& policy = parameters.privacyPolicy;
    const bool neverRepeats = policy.RepetitionsMaxTimes == 0 || policy.RepetitionsSessionsInterval == 0;
    const bool asksAgain = !neverRepeats && IsTimeToRepeat(counters[Count::PolicySeen], counters[Count::SessionsSincePolicy]);
    return asksAgain ? Launch::AskForPolicy : Launch::SkipToIdfa;
}

bool ConsentRules::IsTimeToRepeat(int seen, int sessionsSince) const {
    const int most = parameters.privacyPolicy.RepetitionsMaxTimes, interval = parameters.privacyPolicy.RepetitionsSessionsInterval;
    if (seen == 0) return true;
    if (most == 0 || interval == 0) return false;
    return (most < 0 || seen < most) && (interval < 0 || sessionsSince >= interval);
}

PopupToTrigger ConsentRules::DeterminePopupToTrigger() {
    if (IsIdfaEnabledAtVideo() && IsIdfaUndetermined()) return DetermineWithIdfa();
    if (IsOutsideGdpr() || status.TargetedAdsConsentIsGiven) return PopupToTrigger::None;
    counters.CountUp(Count::VideosSinceChoice);
    const bool wasAskedLately = counters[Count::VideosSinceChoice] < parameters.targetedAds.RepetitionsRequestsInterval;
    if (counters[Count::NeverSeenTargetedAds] || !wasAskedLately) return PopupToTrigger::TargetedAds;
    return parameters.targetedAds.DenialTakesToVideo ? PopupToTrigger::None : PopupToTrigger::AdsCannotBeTriggered;
}

// The device's question about tracking

bool ConsentRules::IsIdfaUndetermined() const {
    return Services::Get<TrackingPermission>().GetAuthorizationStatus() == IdfaAuthorizationStatus::NotDetermined;
}

bool ConsentRules::IsIdfaEnabledAtLaunch() const {
    return Services::Get<TrackingPermission>().IsNeeded() && (IsOutsideGdpr() ? parameters.idfa.PopupAtLaunchIsEnabled_NonGdprCountries
                                                                              : parameters.idfa.PopupAtLaunchIsEnabled_GdprCountries);
}

bool ConsentRules::IsIdfaEnabledAtVideo() const {
    return Services::Get<TrackingPermission>().IsNeeded() &&
           (IsOutsideGdpr() ? parameters.idfa.PopupAtVideoRequestIsEnabled_NonGdprCountries
                            : parameters.idfa.PopupAtVideoRequestIsEnabled_GdprCountries);
}

bool ConsentRules::HasSkippedIdfaEnoughTimes() const {
    const int enough = parameters.idfa.NumSessionsToWaitBeforeShowingAtLaunch;
    return enough >= 0 && counters[Count::IdfaSkipped] >= enough;
}

bool ConsentRules::ShouldApplyIdfaLogicAtLaunch() const {
    return IsIdfaEnabledAtLaunch() && IsIdfaUndetermined() && parameters.general.IsGameWithInterstitials && !IsOutsideGdpr() &&
           status.TargetedAdsConsentIsGiven;
}

bool ConsentRules::ShouldAskForIdfaAtLaunch(bool checkPreIdfaConsent) const {
    if (!parameters.general.IsGameWithInterstitials || IsOutsideGdpr()) return true;
    return checkPreIdfaConsent ? status.PreIdfaPopupConsentIsGiven : status.TargetedAdsConsentIsGiven;
}

bool ConsentRules::ShouldPrepareForIdfaAtLaunch() const {
    return IsTimeToRepeat(counters[Count::PreIdfaSeen], counters[Count::SessionsSincePreIdfa]);
}

bool ConsentRules::ShouldAskForIdfaAtVideo() const {
    if (!IsIdfaEnabledAtVideo()) return false;
    if (!IsOutsideGdpr()) return status.TargetedAdsConsentIsGiven;
    return !parameters.idfa.PreIdfaPopupAtVideoRequestIsEnabled || status.PreIdfaPopupConsentIsGiven;
}

PopupToTrigger ConsentRules::DetermineWithIdfa() {
    counters.CountUp(Count::IdfaVideos);
    if (counters[Count::NeverTriedIdfaVideo] || counters[Count::IdfaVideos] >= parameters.targetedAds.RepetitionsRequestsInterval) {
        counters.Set(Count::NeverTriedIdfaVideo, 0);
        counters.Set(Count::IdfaVideos, 0);
        return IsOutsideGdpr() ? PopupToTrigger::PreIdfa : PopupToTrigger::TargetedAds;
    }
    const bool goesOn = IsOutsideGdpr() || status.TargetedAdsConsentIsGiven || parameters.targetedAds.DenialTakesToVideo;
    return goesOn ? PopupToTrigger::None : PopupToTrigger::AdsCannotBeTriggered;
}

}  // namespace Orv_Consents
