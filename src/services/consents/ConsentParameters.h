#pragma once

#include <string>

class ConsentsConfigurationHandler;

namespace Orv_Consents {

struct GeneralConsentsParameters {
    std::string DevelopmentUrl, ProductionUrl;  // of the consent service; empty for its usual one
    float FetchRequestTimeoutSeconds = 5;
    bool IsGameWithRewardedVideos = true, IsGameWithInterstitials = false;
    bool GameHasJustInterstitials() const { return IsGameWithInterstitials && !IsGameWithRewardedVideos; }
};

struct PrivacyPolicyParameters {
    bool IsEnabled_GdprCountries = false, IsEnabled_NonGdprCountries = false;
    // How often a player is asked again who declined targeted ads; below 0 for no limit
    int RepetitionsMaxTimes = 5, RepetitionsSessionsInterval = 5;
};

struct TargetedAdsParameters {
    bool IsEnabled = true;                // for who looks at the configuration: no question depends on it
    bool DenialTakesToVideo = true;       // a rewarded video runs whatever the answer
    int RepetitionsRequestsInterval = 1;  // videos until the question comes again
};

/// The device's own question about tracking. This game doesn't ask it.
struct IdfaParameters {
    bool PopupAtLaunchIsEnabled_GdprCountries = false, PopupAtVideoRequestIsEnabled_GdprCountries = false;
    bool PopupAtLaunchIsEnabled_NonGdprCountries = false, PopupAtVideoRequestIsEnabled_NonGdprCountries = false;
    int NumSessionsToWaitBeforeShowingAtLaunch = -1;
    bool PreIdfaPopupAtVideoRequestIsEnabled = false, PreIdfaPopupAtLaunchIsEnabled = false;
};

/// What the designers have chosen about consents. Each value may differ between the groups of a test.
struct ConsentParameters {
    GeneralConsentsParameters general;
    PrivacyPolicyParameters privacyPolicy;
    TargetedAdsParameters targetedAds;
    IdfaParameters idfa;

    static ConsentParameters Read(const ConsentsConfigurationHandler& configuration);
};

}  // namespace Orv_Consents
