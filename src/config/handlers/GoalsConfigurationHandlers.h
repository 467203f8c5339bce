#pragma once

#include <string>
#include <vector>

#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

// Missions, badges, collections and the piggy bank. Their managers take these over when they wake and after every
// ConfigurationFileProcessed.

namespace ZOMissions {

/// One mission. The three lists belong together: what happens, under which condition it counts, and how.
struct MissionConfigData {
    std::string ID;
    bool isSkippable = false;
    std::string title, descr;  // text keys
    std::vector<std::string> gameEvent, gameEventCondition, gameEventAction;
};

}  // namespace ZOMissions

struct GolfMissionConfigData : ZOMissions::MissionConfigData {
    std::string packageBundle, icon;  // a content pack and a picture in it
};

class GolfMissionsConfigurationHandler final : public ConfigHandler {
public:
    RecordTable<std::string, GolfMissionConfigData> missions;
    int MinLevelForFeature = 3;
    int MaxMissions = 3;

    void OnConfigFileProcessed() override;
};

struct BadgeConfigData {
    int ID = 0;
    std::string Package;
};

class BadgesConfigurationHandler final : public ConfigHandler {
public:
    std::vector<BadgeConfigData> Data;

    void OnConfigFileProcessed() override;
};

/// What a player's collections are worth: each tier has a frame for the avatar and a prize.
struct GolfCollectionTierConfigData {
    int ID = 0;
    int prizeId = 0;
    std::string BundleName;
    std::string Icon;
};

class GolfCollectionsConfigurationHandler final : public ConfigHandler {
public:
    RecordTable<int, GolfCollectionTierConfigData> tiers;
    int MinLevelForFeature = 7;

    void OnConfigFileProcessed() override;
};

class GolfPiggyBankConfigurationHandler final : public ConfigHandler {
public:
    int MinLevelForFeature = 3;

    void OnConfigFileProcessed() override;
};
