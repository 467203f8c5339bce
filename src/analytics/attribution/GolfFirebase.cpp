/*
 * Switches the platform's analytics on and off with the player's consent and tells it of launches
 * and sessions. A new session and a change of consent both run through OnConsentChanged, which
 * either stops collection or initializes the platform and logs what is still to be told. A session
 * that begins without consent stays marked until consent comes.
 */
#include "analytics/attribution/GolfFirebase.h"

#include "analytics/GolfHalvern.h"
#include "config/player/PlayerData.h"
#include "engine/data/Log.h"
#include "engine/device/Measurement.h"
#include "services/ServicesEnvironments.h"

REGISTER(GolfFirebase) {}

void GolfFirebase::OnStart() {
    GolfHalvern::Instance()->ConsentChanged.Add(this, &GolfFirebase::OnConsentChanged);
}

void GolfFirebase::OnSessionStateReceived() {
    hasSessionToTell = true;
    OnConsentChanged();
}

void GolfFirebase::OnConsentChanged() {
    if (!ServicesEnvironments::IsLive(ServicesEnvironments::Service::Firebase)) return;  // what developers do counts nowhere
    PlatformAnalytics& platform = Services::Get<PlatformAnalytics>();
    if (GolfHalvern::PlayersConsent() != Corvalen::Halvern::Consent::Everything) {
        if (isInitialized) platform.SetCollection(false);
        return;
    }
    Initialize();
    // Clearing the mark here keeps a session from being logged twice when consent is withdrawn and
    // given again.
    if (!std::exchange(hasSessionToTell, false)) return;
    platform.SetUserId(PlayerData::Instance()->Id());
    static const std::string launch = "app_open", session = "game_server_connection";
    if (std::exchange(appHasBeenJustLaunched, false)) platform.LogEvent(launch);
    platform.LogEvent(session);
}

void GolfFirebase::Initialize() {
    constexpr int sessionTimeout = 30 * 60;  // seconds
    if (isInitialized) return Services::Get<PlatformAnalytics>().SetCollection(true);
    // Set before the check answers, so that further calls don't begin a second check.
    isInitialized = true;
    Services::Get<PlatformAnalytics>().CheckDependencies([self = Ref<GolfFirebase>(this)](const std::string& status) {
        if (status != "Available") return Log::Error("Could not resolve all Firebase dependencies: {}", status);
        // The answer may come later, when this object is gone or the player has changed his mind;
        // collection then stays as it is.
        if (!self || GolfHalvern::PlayersConsent() != Corvalen::Halvern::Consent::Everything) return;
        Services::Get<PlatformAnalytics>().SetCollection(true);
        Services::Get<PlatformAnalytics>().SetSessionTimeout(sessionTimeout);
    });
}
