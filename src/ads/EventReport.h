#pragma once

#include <string>
#include <utility>
#include <vector>

#include "config/handlers/VideoAdsConfigurationHandler.h"
#include "engine/data/Json.h"

/// What becomes of one ad after the other at one place, step by step: published as "analytics_event" on the global dispatcher, as a Json
/// object. Steps from the first to the end of an ad share a request id.
class EventReport {
public:
    EventReport(Adcenter::PlacementType type, std::string adUnitId) : type(type), adUnitId(std::move(adUnitId)) {}

    // What only the game knows. `placement` is the name of the ad that is asked for.
    void RewardedVideosButtonPress(const std::string& placement);
    void AdOpportunity(const std::string& placement);
    void RewardedVideosRewardAttribution();

    // Of the network
    void StartLoad();
    void LoadSuccess(const std::string& network);
    void LoadFailure(const std::string& reason);
    void Show(const std::string& network, const std::string& placement);
    void ShowFailure(const std::string& network, const std::string& reason);
    void Click(const std::string& network);
    void Reward(const std::string& network);
    void Dismiss(std::string network);

    /// By the name of the adapter class that an ad came through; "UNKNOWN" for others.
    static std::string NetworkOf(const std::string& adapter);

private:
    using Details = std::vector<std::pair<std::string_view, Json>>;
    void Submit(const char* step, const Details& details);
    bool IsInterstitial() const { return type == Adcenter::PlacementType::Interstitial; }

    Adcenter::PlacementType type;
    std::string adUnitId, requestId, shownNetwork;
};
