#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

class Json;

/// The settings of the consent service, as they stand in the configuration: column name to value, which may hold test groups.
/// The service takes them over when it wakes and after every ConfigurationFileProcessed. An empty set leaves it with its defaults.
class ConsentsConfigurationHandler final : public ConfigHandler {
public:
    std::shared_ptr<const Json> idfaParameters, privacyPolicyParameters, targetedAdsParameters, generalParameters;

    void OnConfigFileProcessed() override;
};

/// What a device needs for the videos of the newsfeed.
class NewsfeedConfigHandler final : public ConfigHandler {
public:
    bool isConfigured = false;  // otherwise the newsfeed keeps what it had
    float videoTimeoutSeconds = 2, minimumRam = 0, minimumCpuCores = 0;
    std::string minimumAndroidVersion, minimumIosVersion;

    void OnConfigFileProcessed() override;
};

class CreditsConfigurationHandler final : public ConfigHandler {
public:
    std::string CraditsMain, CraditsSpecialThanks;

    void OnConfigFileProcessed() override;
};

/// The attribution service's own names for the events that the game reports.
class AdjustEventsHandler final : public ConfigHandler {
public:
    struct AdjustEventEntryConfig {
        std::string Id, AndroidToken, IosToken;
    };
    RecordTable<std::string, AdjustEventEntryConfig> entries;

    void OnConfigFileProcessed() override;
    /// Empty when the configuration has none.
    std::string GetAdjustEventToken(std::string_view eventId) const;
};

class GdprConfigHandler final : public ConfigHandler {
public:
    void OnConfigFileProcessed() override;
    bool GetBoolValue(std::string_view key, bool defaultValue) const;
    int GetIntValue(std::string_view key, int defaultValue) const;

private:
    RecordTable<std::string, std::string> gdprDictionary;
};
