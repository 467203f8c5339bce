#include "services/consents/ConsentStatus.h"

namespace Orv_Consents {

ConsentStatus ConsentStatus::CreateFallback() {
    return {.TargetedAdsState = ConsentState::Answered,
            .TargetedAdsConsentIsNotRelevantToUser = true,
            .HasAnsweredNegativelyToTargetedAds = true,
            .IsFallback = true};
}

ConsentStatus ConsentStatus::Of(const std::vector<ConsentService::ConsentData>& records) {
    ConsentStatus status;
    for (const ConsentService::ConsentData& record : records) {
        if (record.type == static_cast<int>(ConsentType::PrivacyPolicy)) status.PrivacyPolicyConsentIsGiven = record.consentIsGiven;
        if (record.type != static_cast<int>(ConsentType::TargetedAds)) continue;
        const bool isKnown = record.state > 0 && record.state <= static_cast<int>(ConsentState::Answered);
        status.TargetedAdsState = isKnown ? static_cast<ConsentState>(record.state) : ConsentState::Unavailable;
        status.TargetedAdsConsentIsGiven = record.consentIsGiven;
        status.HasAnsweredNegativelyToTargetedAds = status.TargetedAdsState == ConsentState::Answered && !record.consentIsGiven;
        status.TargetedAdsConsentIsNotRelevantToUser = status.TargetedAdsState == ConsentState::NotRelevant;
    }
    return status;
}

}  // namespace Orv_Consents
