#include "content/courses/MonkeyDatabasesDownloadManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/HoleConfigHandler.h"
#include "engine/data/Utf8.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/GameFiles.h"

REGISTER(MonkeyDatabasesDownloadManager, ZOAssetBundlesManager) {}

ZOAssetBundlesManager::Names MonkeyDatabasesDownloadManager::GetBundleNames(int envId, const Holes& holes) const {
    const HoleConfigHandler& configs = *ConfigurationHandlers::Current().HolesConfigs;
    const EnvironmentConfig* land = configs.GetEnvConfig(envId);
    Names names;
    if (!land) return names;
    for (const HoleConfig* hole : configs.GetHoleConfigsByEnvId(envId)) {
        const std::string scene = Utf8::Lower(hole->HoleTemplateName);
        const bool isWanted = holes.empty() || std::ranges::count(holes, hole->ID);
        if (!isWanted || !hole->DownloadBotsAssetBundle || GameFiles::IsBuiltIn("data/shots/" + scene + ".xml")) continue;
        const std::string file = hole->BotsAssetBundleName.empty() ? scene + "_mdb" : Utf8::Lower(hole->BotsAssetBundleName);
        names.push_back(Utf8::Lower(land->SceneName) + "/" + file);
    }
    return names;
}
