#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "config/document/ConfigurationABTestValue.h"
#include "config/handlers/ConfigHandler.h"

namespace Adcenter {

// What a text that names none of them reads as is Unknown.
enum class EnvironmentType { Unknown, Production, Development };
enum class OSType { Unknown, Android, iOS, Editor };
enum class ProviderType { Unknown, Admob, IronSource, MoPub };
enum class PlacementType { Unknown, Interstitial, RewardedVideo };

/// One ad unit of one network.
struct PlacementConfig {
    std::string Id;
    PlacementType Type = PlacementType::Unknown;
    std::string UnitIdKey;
    ProviderType Provider = ProviderType::Unknown;
};

/// One ad of the game, and the placements that may fill it.
struct AdConfig {
    std::string Id;
    std::vector<std::string> PlacementsId;
};

/// Everything about ads for one kind of build on one system.
struct AdCenterConfiguration {
    EnvironmentType Environment = EnvironmentType::Unknown;
    OSType OperatingSystem = OSType::Unknown;
    std::vector<std::shared_ptr<PlacementConfig>> PlacementConfigs;
    std::vector<AdConfig> AdConfigs;
    std::map<ProviderType, std::map<std::string, std::string>> ProviderConfigs;
};

}  // namespace Adcenter

class VideoAdsConfigurationHandler final : public ConfigHandler {
public:
    float RewardTimeoutSeconds = 20;
    float RewardedVideosDismissMaxDelaySeconds = 0.6f;
    float LoadingTimeoutSeconds = 5;
    float InterstitialsPreloadDelaySeconds = 0.6f;
    bool AggressivePreload = true;

    /// In order of first appearance. Placements are shared between them.
    std::vector<Adcenter::AdCenterConfiguration> Configurations;
    /// What each placement's unit id is chosen from once the player's test groups are known.
    std::vector<std::pair<std::shared_ptr<Adcenter::PlacementConfig>, ConfigurationABTestValue>> abtestedPlacements;

    void OnConfigFileProcessed() override;
    /// Gives every placement the unit id of the player's group.
    void ResolveUnitIds();

private:
    Adcenter::AdCenterConfiguration& ConfigurationFor(const class ConfigurationRow& row);
    void ReadTimes();
    void ReadPlacements();
    void ReadAds();
    void ReadProviders();
};
