#include "ads/InterstitialPlacementConfiguration.h"

#include "engine/storage/Settings.h"
#include "menu/doors/Purchases.h"

namespace {

constexpr const char* matchesKey = "_ppk_vamp";  // since the last one
constexpr const char* sessionsKey = "_ppk_vasc";
constexpr int firstMatches = 2;  // of each session are undisturbed, but for what follows the last of them

void Store(const char* key, int value) {
    Settings::Player().SetInt(key, value);
}

}  // namespace

void InterstitialPlacementConfiguration::OnDataFromSessionStateReceived(const golf::Optional<golf::video_interstitial>& newLimits) {
    limits = newLimits;
    matchesPlayedInThisSession = numberOfVideoAdsSeen = 0;
    interstitialWasShownAfterLastMatch = false;
    sessionsCounter = Settings::Player().GetInt(sessionsKey) + 1;
    Store(sessionsKey, sessionsCounter);
}

void InterstitialPlacementConfiguration::OnMatchPlayed() {
    interstitialWasShownAfterLastMatch = false;
    matchesPlayedInThisSession++;
    Store(matchesKey, Settings::Player().GetInt(matchesKey) + 1);
}

void InterstitialPlacementConfiguration::OnInterstitialShown() {
    interstitialWasShownAfterLastMatch = true;
    numberOfVideoAdsSeen++;
    Store(matchesKey, 0);
}

bool InterstitialPlacementConfiguration::CanShowInterstitial(int moreMatches) const {
    const IPurchases* purchases = RoomAbove<IPurchases>();
    if (!CanBePreloadedInterstitialOnSessionState() || (purchases && purchases->HasPaid())) return false;
    return matchesPlayedInThisSession + moreMatches >= firstMatches &&
           Settings::Player().GetInt(matchesKey) + moreMatches >= limits->match_rate && numberOfVideoAdsSeen < limits->max_per_session;
}
