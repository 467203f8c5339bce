/*
 * Reads the environment and hole sheets into two tables keyed by id, then builds two lists of
 * pointers over the holes: one per environment and one sorted for the whole game. Lookups by id go
 * straight to a table, while lookups by name walk it row by row. The pointer lists and the
 * pointers handed to callers refer to records inside the tables, so they hold only as long as
 * those records stay in place. Until OnConfigFileProcessed has run, lookups find nothing.
 */
#include "config/handlers/HoleConfigHandler.h"

#include <algorithm>
#include <tuple>

#include "config/TerrainType.h"
#include "config/document/Sheet.h"
#include "engine/data/Utf8.h"

namespace {

Sheet<HoleConfig> HoleSheets() {
    // The order of these names matters: GetHoleConfigsByEnvId promises its holes in this order.
    return Sheet<HoleConfig>(std::vector<std::string>{"holes", "newHoles", "luckyShotHoles", "newLuckyShotHoles", "shootoutHoles"},
                             Gate::Least)
        .Column("id", &HoleConfig::ID)
        .Column("holeTemplateName", &HoleConfig::HoleTemplateName)
        .Column("envID", &HoleConfig::EnvironemntId)
        .Column("par", &HoleConfig::Par)
        .Column("difficulty", &HoleConfig::Difficulty)
        .Column("downloadBotsAssetBundle", &HoleConfig::DownloadBotsAssetBundle)
        .Column("botsAssetBundleName", &HoleConfig::BotsAssetBundleName)
        .Column("minShots", &HoleConfig::MinShots)
        .Column("camStartRotation", &HoleConfig::CamStartRotation);
}

Sheet<EnvironmentConfig> EnvironmentSheet() {
    return Sheet<EnvironmentConfig>("envs", Gate::Least)
        .Column("id", &EnvironmentConfig::ID)
        .Column("sceneName", &EnvironmentConfig::SceneName)
        .Column("bundle", &EnvironmentConfig::DownloadRule, BundleDownloadRule::Local)
        .Column("clubTerrainType", &EnvironmentConfig::ClubTerrainType);
}

}  // namespace

void HoleConfigHandler::OnConfigFileProcessed() {
    envConfigByID = EnvironmentSheet().ReadTable(&EnvironmentConfig::ID);
    // The rows of "shootoutHoles" are then walked once more just for their ids, so the flag is
    // forced on whatever the column says. The null test skips an id that has no record in the
    // table.
    holesConfigByID = HoleSheets().ReadTable(&HoleConfig::ID);

    // Bots can't do without their records where one shot decides.
    for (const auto& row : ConfigurationParser::GetList("shootoutHoles"))
        if (HoleConfig* hole = holesConfigByID.Find(row->GetInt("id"))) hole->DownloadBotsAssetBundle = true;

    // Pointers are taken only now, when the table is complete; adding records after this could
    // leave them dangling.
    for (const HoleConfig& hole : holesConfigByID) {
        holesConfigsByEnvID[hole.EnvironemntId].push_back(&hole);
        allHoles.push_back(&hole);
    }
    // Compares the environment first and the id second: the pairs (2, 5), (1, 9), (1, 3) end up as
    // (1, 3), (1, 9), (2, 5).
    std::stable_sort(allHoles.begin(), allHoles.end(), [](const HoleConfig* a, const HoleConfig* b) {
        return std::tie(a->EnvironemntId, a->ID) < std::tie(b->EnvironemntId, b->ID);
    });
}

const HoleConfig* HoleConfigHandler::GetHoleConfigBySceneName(std::string_view sceneName) const {
    // Only the argument is lowered, the stored name is compared as it stands: "Lake" finds a hole
    // stored as "lake".
    const std::string lower = Utf8::Lower(sceneName);
    for (const HoleConfig& hole : holesConfigByID)
        if (hole.HoleTemplateName == lower) return &hole;
    return nullptr;
}

// The reverse of GetHoleConfigBySceneName: here the stored name is lowered and the argument is
// taken as it is, so a caller that passes capitals gets null and an error in the log.
const HoleConfig* HoleConfigHandler::GetConfigForTemplateRegistering(std::string_view lowerCaseName) const {
    for (const HoleConfig& hole : holesConfigByID)
        if (Utf8::Lower(hole.HoleTemplateName) == lowerCaseName) return &hole;
    Log::Error("{} has not be found", lowerCaseName);
    return nullptr;
}

// Compares the names exactly, capitals included.
const EnvironmentConfig* HoleConfigHandler::GetEnvConfig(std::string_view sceneName) const {
    for (const EnvironmentConfig& environment : envConfigByID)
        if (environment.SceneName == sceneName) return &environment;
    return nullptr;
}

const std::vector<const HoleConfig*>& HoleConfigHandler::GetHoleConfigsByEnvId(int envId) const {
    // Lives as long as the program, so that a reference to it can be returned for an environment
    // without holes. Using find rather than the index operator also keeps the lookup from adding
    // an entry.
    static const std::vector<const HoleConfig*> none;
    auto found = holesConfigsByEnvID.find(envId);
    return found == holesConfigsByEnvID.end() ? none : found->second;
}
