#pragma once

#include "engine/device/TrackingPermission.h"
#include "services/consents/ConsentParameters.h"
#include "services/consents/ConsentStatus.h"
#include "services/consents/ConsentsPersistence.h"

namespace Orv_Consents {

enum class PrivacyPolicyPopupType { JustPrivacyPolicy, AdsConsentWithRewards, AdsConsentJustInterstitials };
/// What a rewarded video has to wait for.
enum class PopupToTrigger { None, TargetedAds, PreIdfa, AdsCannotBeTriggered };

/// When a player is asked what.
class ConsentRules {
public:
    ConsentRules(const ConsentParameters& parameters, const ConsentStatus& status, ConsentsPersistence& counters)
        : parameters(parameters), status(status), counters(counters) {}

    // At the start
    PrivacyPolicyPopupType DeterminePopupType() const;
    bool IsPrivacyPolicyPopupEnabled() const;
    enum class Launch { AskForPolicy, SkipToIdfa, NothingToAsk };
    Launch DetermineLaunchQuestion() const;

    // Before a rewarded video. Counts the request.
    PopupToTrigger DeterminePopupToTrigger();

    // The device's question about tracking, at the start
    bool ShouldApplyIdfaLogicAtLaunch() const;
    bool IsIdfaEnabledAtLaunch() const;
    bool HasSkippedIdfaEnoughTimes() const;
    bool ShouldAskForIdfaAtLaunch(bool checkPreIdfaConsent) const;
    bool ShouldPrepareForIdfaAtLaunch() const;
    // and before a video
    bool ShouldAskForIdfaAtVideo() const;

private:
    bool IsOutsideGdpr() const { return status.TargetedAdsConsentIsNotRelevantToUser; }
    bool IsTimeToRepeat(int seen, int sessionsSince) const;
    bool IsIdfaEnabledAtVideo() const;
    bool IsIdfaUndetermined() const;
    PopupToTrigger DetermineWithIdfa();

    const ConsentParameters& parameters;
    const ConsentStatus& status;
    ConsentsPersistence& counters;
};

}  // namespace Orv_Consents
