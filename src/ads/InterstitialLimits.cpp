#include "ads/InterstitialLimits.h"

#include "engine/storage/Settings.h"
#include "menu/doors/Purchases.h"

namespace {

constexpr const char* matchesKey = "_ppk_vamp";  // since the last one
constexpr const char* sessionsKey = "_ppk_vasc";
constexpr int firstMatches = 2;  // of each session are undisturbed, but for what follows the last of them

void Store(const char* key, int value) {
    Settings::Player().SetInt(key, value);
    Settings::Player().Save();
}

}  // namespace

void InterstitialLimits::StartSession(const golf::Optional<golf::video_interstitial>& newLimits) {
    limits = newLimits;
    matchesInSession = shownInSession = 0;
    wasShownAfterLastMatch = false;
    sessions = Settings::Player().GetInt(sessionsKey) + 1;
    Store(sessionsKey, sessions);
}

void InterstitialLimits::OnMatchPlayed() {
    wasShownAfterLastMatch = false;
    matchesInSession++;
    Store(matchesKey, Settings::Player().GetInt(matchesKey) + 1);
}

void InterstitialLimits::OnInterstitialShown() {
    wasShownAfterLastMatch = true;
    shownInSession++;
    Store(matchesKey, 0);
}

bool InterstitialLimits::CanShowInterstitial(int moreMatches) const {
    const IPurchases* purchases = RoomAbove<IPurchases>();
    if (AreSkipped() || (purchases && purchases->HasPaid())) return false;
    return matchesInSession + moreMatches >= firstMatches &&
           Settings::Player().GetInt(matchesKey) + moreMatches >= limits->match_rate && shownInSession < limits->max_per_session;
}
