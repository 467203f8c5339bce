#pragma once

#include "protocol/Codec.h"
#include "protocol/VideoAds.h"

/// How often an ad may come between two matches. The server says how often, the device counts.
class InterstitialLimits {
public:
    /// With every session.
    void StartSession(const golf::Optional<golf::video_interstitial>& newLimits);
    void OnMatchPlayed();
    void OnNewGameStarted() { wasShownAfterLastMatch = false; }
    void OnInterstitialShown();

    bool AreEnabled() const { return static_cast<bool>(limits); }
    /// The player is still new: none in this session.
    bool AreSkipped() const { return !limits || limits->num_sessions_to_skip >= sessions; }
    /// Now, or after so many more matches. Never for who has paid.
    bool CanShowInterstitial(int moreMatches = 0) const;
    bool WasShownAfterLastMatch() const { return wasShownAfterLastMatch; }

private:
    golf::Optional<golf::video_interstitial> limits;
    int sessions = 0, matchesInSession = 0, shownInSession = 0;
    bool wasShownAfterLastMatch = false;
};
