#pragma once

#include "protocol/Codec.h"
#include "protocol/VideoAds.h"

/// How often an ad may come between two matches. The server says how often, the device counts.
class InterstitialPlacementConfiguration {
public:
    /// With every session.
    void OnDataFromSessionStateReceived(const golf::Optional<golf::video_interstitial>& newLimits);
    void OnMatchPlayed();
    void OnNewGameStarted() { interstitialWasShownAfterLastMatch = false; }
    void OnInterstitialShown();

    bool AreEnabled() const { return static_cast<bool>(limits); }
    /// Not in the first sessions of a new player.
    bool CanBePreloadedInterstitialOnSessionState() const { return limits && limits->num_sessions_to_skip < sessionsCounter; }
    /// Now, or after so many more matches. Never for who has paid.
    bool CanShowInterstitial(int moreMatches = 0) const;
    bool InterstitialWasShownAfterLastMatch() const { return interstitialWasShownAfterLastMatch; }

private:
    golf::Optional<golf::video_interstitial> limits;
    int sessionsCounter = 0, matchesPlayedInThisSession = 0, numberOfVideoAdsSeen = 0;
    bool interstitialWasShownAfterLastMatch = false;
};
