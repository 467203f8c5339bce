/*
 * Loads missions, badges and collection tiers from their sheets, and the levels from which
 * missions, collections and the piggy bank open from the general settings. Those levels are read
 * through ConfigurationHandlers::Current(), so the general handler must be built before the
 * mission, collection and piggy bank handlers. Missions are put together in two passes, a main
 * sheet and then a sheet of additional bindings.
 */
#include "config/handlers/GoalsConfigurationHandlers.h"

#include "config/ConfigurationHandlers.h"
#include "config/document/Sheet.h"
#include "config/handlers/GeneralConfigHandler.h"

namespace {

// The fallback counts when the key is missing or its value can't be read as an int.
int GeneralValue(const char* key, int fallback) {
    return ConfigurationHandlers::Current().GeneralConfigs->GetIntValue(key, fallback);
}

// Appends to all three lists at once, which keeps them equally long: entry i of each describes the
// same binding. Adding to just one would pair events with the wrong conditions.
void AddBinding(const ConfigurationRow& row, GolfMissionConfigData& mission) {
    mission.gameEvent.push_back(row.GetString("gameEvent"));
    mission.gameEventCondition.push_back(row.GetString("gameEventCondition"));
    mission.gameEventAction.push_back(row.GetString("action"));
}

Sheet<GolfMissionConfigData> GolfMissionSheet() {
    return Sheet<GolfMissionConfigData>("dailyMissions", Gate::Range)
        .Column("missionId", &GolfMissionConfigData::ID)
        .Column("title", &GolfMissionConfigData::title)
        .Column("descr", &GolfMissionConfigData::descr)
        .Column("skippable", &GolfMissionConfigData::isSkippable)
        .Column("iconId", &GolfMissionConfigData::icon)
        .Column("package", &GolfMissionConfigData::packageBundle)
        .Also(AddBinding);
}

Sheet<BadgeConfigData> BadgeSheet() {
    return Sheet<BadgeConfigData>("badges", Gate::Range).Column("id", &BadgeConfigData::ID).Column("package", &BadgeConfigData::Package);
}

Sheet<GolfCollectionTierConfigData> GolfCollectionTierSheet() {
    // The icon has no column: tier 4 gets "frame_4". The step that builds it relies on the id
    // having been read already.
    return Sheet<GolfCollectionTierConfigData>("collectionsTiers", Gate::Range)
        .Column("id", &GolfCollectionTierConfigData::ID)
        .Column("prizeId", &GolfCollectionTierConfigData::prizeId)
        .Column("bundleName", &GolfCollectionTierConfigData::BundleName)
        .Also([](const ConfigurationRow&, GolfCollectionTierConfigData& tier) { tier.Icon = "frame_" + std::to_string(tier.ID); });
}

}  // namespace

void GolfMissionsConfigurationHandler::OnConfigFileProcessed() {
    missions = GolfMissionSheet().ReadTable(&GolfMissionConfigData::ID);
    // The main table must be complete by now, because these rows only extend missions found in it
    // and are skipped when the id is unknown. A mission with two additional rows ends up with
    // three bindings, its own first.
    for (const auto& row : ConfigurationParser::GetList("dailyMissionsAdditional"))
        if (GolfMissionConfigData* mission = missions.Find(row->GetString("missionId"))) AddBinding(*row, *mission);
    MinLevelForFeature = GeneralValue("missionsMinLevel", 3);
    MaxMissions = GeneralValue("maxMissions", 3);
}

void BadgesConfigurationHandler::OnConfigFileProcessed() {
    Data = BadgeSheet().Read();
}

void GolfCollectionsConfigurationHandler::OnConfigFileProcessed() {
    tiers = GolfCollectionTierSheet().ReadTable(&GolfCollectionTierConfigData::ID);
    // Until this runs, and when the setting is absent, the level is 7, so the fallback here and
    // the initial value in the header should be changed together.
    MinLevelForFeature = GeneralValue("collectionsMinLevel", 7);
}

void GolfPiggyBankConfigurationHandler::OnConfigFileProcessed() {
    MinLevelForFeature = GeneralValue("piggyBankMinLevel", 3);
}
