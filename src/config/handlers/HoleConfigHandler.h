#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "config/BundleDownloadRule.h"
#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

enum class TerrainType;

/// A landscape that holes stand in.
struct EnvironmentConfig {
    int ID = 0;
    std::string SceneName;
    BundleDownloadRule DownloadRule = BundleDownloadRule::Local;
    TerrainType ClubTerrainType{};  // players use their clubs for this terrain
};

struct HoleConfig {
    int ID = 0;
    std::string HoleTemplateName;  // the name of its scene object
    int EnvironemntId = 0;
    int Par = 0;
    int Difficulty = 0;
    bool DownloadBotsAssetBundle = false;
    std::string BotsAssetBundleName;  // empty for the usual name
    int MinShots = 0;
    float CamStartRotation = 0;
};

/// Regular, lucky-shot and shootout holes share their ids; which of them a match plays is the server's choice.
class HoleConfigHandler final : public ConfigHandler {
public:
    void OnConfigFileProcessed() override;

    // Null when there is none.
    const HoleConfig* GetHoleConfig(int holeID) const { return holesConfigByID.Find(holeID); }
    /// Looks for the scene name in lower case.
    const HoleConfig* GetHoleConfigBySceneName(std::string_view sceneName) const;
    /// By a template name in lower case, however the sheet writes it; logs when there is none.
    const HoleConfig* GetConfigForTemplateRegistering(std::string_view lowerCaseName) const;
    const EnvironmentConfig* GetEnvConfig(int envId) const { return envConfigByID.Find(envId); }
    const EnvironmentConfig* GetEnvConfig(std::string_view sceneName) const;

    /// In the order of the sheets: regular, new, lucky-shot, shootout. Empty for an environment without holes.
    const std::vector<const HoleConfig*>& GetHoleConfigsByEnvId(int envId) const;
    /// By environment, then id.
    const std::vector<const HoleConfig*>& GetHoleConfigs() const { return allHoles; }
    const RecordTable<int, EnvironmentConfig>& GetAllEnvs() const { return envConfigByID; }

private:
    RecordTable<int, EnvironmentConfig> envConfigByID;
    RecordTable<int, HoleConfig> holesConfigByID;
    std::unordered_map<int, std::vector<const HoleConfig*>> holesConfigsByEnvID;
    std::vector<const HoleConfig*> allHoles;
};
