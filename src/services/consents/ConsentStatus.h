#pragma once

#include "engine/data/Enumeration.h"
#include "engine/device/ConsentService.h"

namespace Orv_Consents {

/// What the consent service knows of the player.
struct ConsentStatus {
    // The service's own numbers
    enum class ConsentType { PrivacyPolicy, TargetedAds };
    enum class ConsentState { Unavailable, NotRelevant, NotSeen, Answered };

    ConsentState TargetedAdsState = ConsentState::Unavailable;
    bool TargetedAdsConsentIsGiven = false;
    bool TargetedAdsConsentIsNotRelevantToUser = false;  // no law asks for it where the player lives
    bool PrivacyPolicyConsentIsGiven = false;
    bool HasAnsweredNegativelyToTargetedAds = false;
    bool PreIdfaPopupConsentIsGiven = false;  // in the questions that are being asked now
    bool IsFallback = false;                  // the service has told nothing

    static ConsentStatus CreateFallback();
    static ConsentStatus Of(const std::vector<ConsentService::ConsentData>& records);
};

}  // namespace Orv_Consents
