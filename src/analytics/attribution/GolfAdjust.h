#pragma once

#include <string>

#include "core/scene/Manager.h"
#include "engine/device/Measurement.h"

/// Learns which advertisement brought the player here, and counts milestones for it. Only for players who don't mind ads that follow them.
class GolfAdjust final : public Manager<GolfAdjust> {
public:
    /// The last one; empty before it comes.
    const AttributionService::AttributionData& AdjustAttribution() const { return attribution; }
    Event<> AttributionReceived;

    /// By an id of the sheet "adjustEvents"; one that has no token there isn't counted.
    void TrackEvent(const std::string& eventId);
    void OnTutorialCompleted();
    void OnMatchPlayed();

    void OnStart() override;

private:
    void OnConsentChanged();
    void OnLevelUpdate(int level);
    void OnPlayWithFriendChallengeSent();
    void OnConnectedToFacebook();
    void OnAdWatched(const std::string& ad, const std::string& result);
    void TrackOnce(const char* settingsKey, const char* eventId);
    bool MayTrack() const;

    AttributionService::AttributionData attribution;
    bool isStarted = false;
};
