#include "config/handlers/VideoAdsConfigurationHandler.h"

#include <algorithm>
#include <initializer_list>

#include "config/ConfigurationHandlers.h"
#include "config/GolfABTests.h"
#include "config/document/Sheet.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "engine/data/Utf8.h"

using namespace Adcenter;

namespace {

/// The enumeration's values in order, from 1.
template <typename T>
T Named(const ConfigurationRow& row, const char* column, std::initializer_list<const char*> names) {
    const std::string text = row.GetString(column);
    int value = 0;
    for (const char* name : names) {
        value++;
        if (Utf8::EqualIgnoringCase(text, name)) return static_cast<T>(value);
    }
    return T::Unknown;
}

ProviderType ProviderOf(const ConfigurationRow& row) {
    return Named<ProviderType>(row, "provider", {"admob", "ironsource", "mopub"});
}

template <typename Read>
void ForEachRow(const char* sheet, Read read) {
    const int version = VersionMatrix::Current();
    for (const auto& row : ConfigurationParser::GetList(sheet))
        if (IsForThisVersion(*row, Gate::Range, version)) read(*row);
}

}  // namespace

void VideoAdsConfigurationHandler::OnConfigFileProcessed() {
    ReadTimes();
    ReadPlacements();
    ReadAds();
    ReadProviders();
}

void VideoAdsConfigurationHandler::ReadTimes() {
    const auto& general = ConfigurationHandlers::Current().GeneralConfigs;
    RewardTimeoutSeconds = general->GetFloatValue("videoAdsRewardTimeout", RewardTimeoutSeconds);
    RewardedVideosDismissMaxDelaySeconds =
        general->GetFloatValue("rewardedVideosDismissMaxDelaySeconds", RewardedVideosDismissMaxDelaySeconds);
    LoadingTimeoutSeconds = general->GetFloatValue("rewardedVideosLoadingTimeoutSeconds", LoadingTimeoutSeconds);
    InterstitialsPreloadDelaySeconds = general->GetFloatValue("interstitialsPreloadDelaySeconds", InterstitialsPreloadDelaySeconds);
    AggressivePreload = general->GetBoolValue("videoAdsAggressivePreload", AggressivePreload);
}

void VideoAdsConfigurationHandler::ReadPlacements() {
    ForEachRow("videoAdsIds", [&](const ConfigurationRow& row) {
        auto placement = std::make_shared<PlacementConfig>(
            PlacementConfig{row.GetString("id"), Named<PlacementType>(row, "type", {"interstitial", "rewardedvideo"}),
                            row.GetString("unitId"), ProviderOf(row)});
        const bool differs = row.GetABTestValueIfExists("unitIdAbTest") || !row.GetString("unitIdAbTest").empty();
        const char* source = differs ? "unitIdAbTest" : "unitId";
        if (row.Has(source))
            abtestedPlacements.emplace_back(placement, row.GetABTestValue(Name(AbTests::crosspromo_ads), source));
        else
            Log::Warning("Sheet videoAdsIds: {} has no unit id and is left out", placement->Id);
    });
}

void VideoAdsConfigurationHandler::ReadAds() {
    ForEachRow("videoAdsPlacements", [&](const ConfigurationRow& row) {
        AdCenterConfiguration& configuration = ConfigurationFor(row);
        const AdConfig& ad = configuration.AdConfigs.emplace_back(AdConfig{row.GetString("placementId"), row.GetStringArray("ids", ',')});
        for (const std::string& id : ad.PlacementsId) {
            auto& used = configuration.PlacementConfigs;
            if (std::any_of(used.begin(), used.end(), [&](const auto& placement) { return placement->Id == id; })) continue;
            auto known = std::find_if(abtestedPlacements.begin(), abtestedPlacements.end(),
                                      [&](const auto& entry) { return entry.first->Id == id; });
            if (known != abtestedPlacements.end()) used.push_back(known->first);
        }
    });
}

void VideoAdsConfigurationHandler::ReadProviders() {
    ForEachRow("videoAdsProviders", [&](const ConfigurationRow& row) {
        ConfigurationFor(row).ProviderConfigs[ProviderOf(row)][row.GetString("paramKey")] = row.GetString("paramValue");
    });
}

AdCenterConfiguration& VideoAdsConfigurationHandler::ConfigurationFor(const ConfigurationRow& row) {
    const auto environment = Named<EnvironmentType>(row, "environment", {"production", "development"});
    const auto system = Named<OSType>(row, "operatingSystem", {"android", "ios", "editor"});
    for (AdCenterConfiguration& configuration : Configurations)
        if (configuration.Environment == environment && configuration.OperatingSystem == system) return configuration;
    AdCenterConfiguration& made = Configurations.emplace_back();
    made.Environment = environment;
    made.OperatingSystem = system;
    return made;
}

void VideoAdsConfigurationHandler::ResolveUnitIds() {
    for (auto& [placement, value] : abtestedPlacements)
        placement->UnitIdKey = value.GetGroupValue(GolfABTests::GetGroupForAbTest(value.AbTestName), placement->UnitIdKey);
}
