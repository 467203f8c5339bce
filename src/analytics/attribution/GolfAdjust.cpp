/*
 * Starts the attribution service once the player has agreed to everything, and reports milestones
 * to it. Events of other managers arrive at the handlers, which check what has been counted
 * already and pass an event id to TrackEvent. That turns the id into a token of the current
 * configuration and sends it if MayTrack allows. What has been counted is kept in the player
 * settings, so it outlasts a run.
 */
#include "analytics/attribution/GolfAdjust.h"

#include <algorithm>
#include <array>

#include "ads/GolfVideoAds.h"
#include "analytics/Deployment.h"
#include "analytics/GolfHalvern.h"
#include "config/ConfigurationHandlers.h"
#include "config/handlers/PlatformServicesHandlers.h"
#include "config/player/PlayerData.h"
#include "engine/storage/Settings.h"
#include "net/login/IdSources.h"
#include "promotions/PromotionReports.h"
#include "social/rooms/FriendsChallenges.h"

REGISTER(GolfAdjust) {}

namespace {

constexpr std::array trackableLevels{2, 3, 5, 10, 20};
constexpr std::array trackablePlayedMatches{10, 20, 50, 100, 500, 1000};

/// On this device, for good: each milestone counts once.
void Remember(const char* settingsKey, int value) {
    Settings::Player().SetInt(settingsKey, value);
}

}  // namespace

// The instances are used unchecked, so these managers have to exist before this one starts.
void GolfAdjust::OnStart() {
    GolfHalvern::Instance()->ConsentChanged.Add(this, &GolfAdjust::OnConsentChanged);
    PlayerData::Instance()->LevelReported.Add(this, &GolfAdjust::OnLevelUpdate);
    FriendsChallenges::Instance()->Challenged.Add(this, &GolfAdjust::OnPlayWithFriendChallengeSent);
    GolfVideoAds::GetOrCreate(true)->OnVideoAdsWatched.Add(this, &GolfAdjust::OnAdWatched);
    PromotionReports::AttributionEvent.Add(this, &GolfAdjust::TrackEvent);
    GolfZoLoginFlow::IdSources::Facebook::SignedIn.Add(this, &GolfAdjust::OnConnectedToFacebook);
}

bool GolfAdjust::MayTrack() const {
    return isStarted && GolfHalvern::PlayersConsent() == Corvalen::Halvern::Consent::Everything;
}

void GolfAdjust::OnConsentChanged() {
    const bool isAllowed = GolfHalvern::PlayersConsent() == Corvalen::Halvern::Consent::Everything;
    AttributionService& service = Services::Get<AttributionService>();
    // The service is started at most once; later changes of consent only switch it on or off.
    // Without a deployment nothing is marked as started, so the next change tries again.
    if (isStarted) return service.SetEnabled(isAllowed);
    const std::optional<Deployment> deployment = Deployment::Find();
    if (!isAllowed || !deployment) return;
    // Set before Start, because the callback asks MayTrack and would drop an attribution that came
    // at once. It asks again since consent may have been withdrawn in the meantime, and the Ref
    // tells whether this object still exists.
    isStarted = true;
    service.Start(deployment->attribution, [self = Ref<GolfAdjust>(this)](const AttributionService::AttributionData& found) {
        if (!self || !self->MayTrack()) return;
        self->attribution = found;
        self->AttributionReceived.Raise();
    });
}

void GolfAdjust::TrackEvent(const std::string& eventId) {
    const std::string token = ConfigurationHandlers::Current().adjustEventsHandler->GetAdjustEventToken(eventId);
    if (MayTrack() && !token.empty()) Services::Get<AttributionService>().Track(token);
}

// Milestones

void GolfAdjust::TrackOnce(const char* settingsKey, const char* eventId) {
    // Consent is checked before anything is remembered, so a milestone met without consent isn't
    // used up and can still be told the next time it occurs.
    if (!MayTrack() || Settings::Player().GetInt(settingsKey) == 1) return;
    Remember(settingsKey, 1);
    TrackEvent(eventId);
}

void GolfAdjust::OnTutorialCompleted() {
    TrackOnce("ppk_adj_has_sent_tutorial", "tutorial_completed");
}

void GolfAdjust::OnPlayWithFriendChallengeSent() {
    TrackOnce("ppk_adj_has_sent_challenge", "sent_first_friend_challenge");
}

void GolfAdjust::OnConnectedToFacebook() {
    TrackOnce("ppk_adj_has_sent_fb_login", "connected_to_facebook");
}

void GolfAdjust::OnLevelUpdate(int level) {
    constexpr const char* lastLevel = "ppk_adj_last_level";
    // With 3 remembered, level 5 is told and remembered; a second report of 5, or a later one of
    // 3, does nothing. Level 6 is no milestone and leaves the setting alone.
    if (!MayTrack() || Settings::Player().GetInt(lastLevel) >= level || std::ranges::find(trackableLevels, level) == trackableLevels.end())
        return;
    Remember(lastLevel, level);
    TrackEvent("reached_level_" + std::to_string(level));
}

void GolfAdjust::OnMatchPlayed() {
    constexpr const char* playedMatches = "ppk_adj_num_played_matches";
    // Matches are counted without consent too, as only TrackEvent asks for it. A stored 9 becomes
    // 10 and yields "played_matches_10".
    const int count = Settings::Player().GetInt(playedMatches) + 1;
    Remember(playedMatches, count);
    if (std::ranges::find(trackablePlayedMatches, count) != trackablePlayedMatches.end())
        TrackEvent("played_matches_" + std::to_string(count));
}

void GolfAdjust::OnAdWatched(const std::string& ad, const std::string& result) {
    // Unlike the milestones, each ad watched to success is reported.
    if (result == "success") TrackEvent(ad == GolfVideoAds::interstitialAdId ? "interstitial" : "video_ads");
}
