#include "content/courses/EnvAndHolesDownloadManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/handlers/HoleConfigHandler.h"
#include "content/CourseContent.h"
#include "content/courses/MonkeyDatabasesDownloadManager.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/data/TextParts.h"
#include "engine/data/Utf8.h"
#include "engine/device/Device.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/GameFiles.h"
#include "net/GameStatus.h"
#include "net/link/BaseCallbackHandler.h"
#include "protocol/Message.h"
#include "protocol/Settings.h"

REGISTER(EnvAndHolesDownloadManager, ZOAssetBundlesManager) {}

namespace {

constexpr const char* sharedByAll = "shared";

const HoleConfigHandler& Configs() {
    return *ConfigurationHandlers::Current().HolesConfigs;
}

/// A land of packs; null for one that was built with the game, or that nobody knows.
const EnvironmentConfig* ExternalLand(int envId) {
    const EnvironmentConfig* land = Configs().GetEnvConfig(envId);
    return land && land->DownloadRule != BundleDownloadRule::Local ? land : nullptr;
}

std::vector<std::string> SharedBundles(const EnvironmentConfig& land) {
    const std::string scene = Utf8::Lower(land.SceneName);
    return {sharedByAll, scene + "/" + scene + "_shared"};
}

bool IsInMenus() {
    const GameStatus* game = GameStatus::Instance();
    return game && game->SessionStateArrived && game->CurrentGameState() == GameStateTypes::Menu;
}

class OnBundlesChanged final : public BaseCallbackHandler {
public:
    OnBundlesChanged() { RegisterEvent<golf::req::bundle_changed>(&OnBundlesChanged::Received); }

private:
    void Received(const golf::bundle_changed& told) {
        if (auto* lands = EnvAndHolesDownloadManager::Get()) lands->OnBundlesChangedForEnvs(told.bundle_list);
    }
};
CALLBACK_HANDLER(OnBundlesChanged)

}  // namespace

ZOAssetBundlesManager::Names EnvAndHolesDownloadManager::GetBundleNames(int envId, const Holes& holes) const {
    const EnvironmentConfig* land = ExternalLand(envId);
    Names names;
    if (!land) return names;
    const std::string scene = Utf8::Lower(land->SceneName);
    if (!GameFiles::IsBuiltIn("scenes/" + scene + ".xml")) names.push_back(scene + "/" + scene);
    for (const HoleConfig* hole : Configs().GetHoleConfigsByEnvId(envId)) {
        const std::string name = Utf8::Lower(hole->HoleTemplateName);
        const bool isWanted = holes.empty() || std::ranges::count(holes, hole->ID);
        if (isWanted && !GameFiles::IsBuiltIn("courses/" + name + ".xml")) names.push_back(scene + "/" + name);
    }
    return names;
}

// What comes by itself

void EnvAndHolesDownloadManager::OnStart() {
    DownloadsBaseManager::OnStart();
    ConfigurationManager* configuration = ConfigurationManager::Instance();
    if (!configuration) return;
    configuration->ConfigurationFileProcessed.Once(this, &EnvAndHolesDownloadManager::OnConfigurationFileProcessed);
    OnConfigurationFileProcessed();  // the first one was there before this scene
}

void EnvAndHolesDownloadManager::OnConfigurationFileProcessed() {
    const bool isOnWifi = Device::Network() == Reachability::LocalNetwork;
    for (const EnvironmentConfig& land : Configs().GetAllEnvs()) {
        const bool isFetched = land.DownloadRule == BundleDownloadRule::ExternalAutoDownloadAlways ||
                               (land.DownloadRule == BundleDownloadRule::ExternalAutoDownloadWifi && isOnWifi);
        if (!isFetched) continue;
        const Names names = GetBundleNames(land.ID);
        declaredBundles.insert(names.begin(), names.end());
    }
    if (!declaredBundles.empty()) Start(FetchDeclaredInMenus());
}

/// Nothing competes with a first match.
Routine EnvAndHolesDownloadManager::FetchDeclaredInMenus() {
    while (!IsInMenus()) co_await NextFrame();
    const Names names(declaredBundles.begin(), declaredBundles.end());
    DeclareBundles(names);
    SetBundlesAsDownloadable(names, true);
}

// What somebody waits for

void EnvAndHolesDownloadManager::PrioritizeLuckyShotHole(int envId, int hole) {
    const Names names = GetBundleNames(envId, {hole});
    if (names.empty()) return;
    Log::Error("SetBundlePriorityLists {}", names.front());
    SetBundlePriorityLists(names, {});
}

Routine EnvAndHolesDownloadManager::LoadSharedAssetBundlesSequentially(int envId) {
    const EnvironmentConfig* land = ExternalLand(envId);
    if (!land) co_return;
    for (const std::string& bundle : SharedBundles(*land)) {
        Routine load = RequestAndWaitForLoadBundle(bundle, this, true);
        co_await load;
    }
}

void EnvAndHolesDownloadManager::UnloadSharedBundles(int envId) {
    if (const EnvironmentConfig* land = ExternalLand(envId)) RequestUnloadBundles(SharedBundles(*land), this);
}

// What changes

void EnvAndHolesDownloadManager::OnBundlesChangedForEnvs(const std::string& commaSeparatedIds) {
    cachedCommaSeparatedEnvIDs = commaSeparatedIds;
    _flagOnBundlesesChangedForEnvs = true;
}

void EnvAndHolesDownloadManager::OnBundlesChanged() {
    MonkeyDatabasesDownloadManager* shots = MonkeyDatabasesDownloadManager::Get();
    if (cachedCommaSeparatedEnvIDs.empty()) {
        _flagOnBundlesesChangedForEnvs = IsRenewing() || (shots && shots->IsRenewing());
        return;
    }
    std::vector<int> lands;
    const std::string ids = std::exchange(cachedCommaSeparatedEnvIDs, {});
    for (std::string_view word : TextParts::All(ids, ','))
        if (const std::optional<int> id = Numbers::ParseInt(word); id && Configs().GetEnvConfig(*id)) lands.push_back(*id);
    Renew(lands);
    if (shots) shots->Renew(lands);
    CourseContent::HolesAreOutdated.Raise();
}
