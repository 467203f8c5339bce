#include "content/downloads/ZOAssetBundlesManager.h"

#include <algorithm>

#include "config/ConfigurationManager.h"
#include "content/packs/ZOAssetBundlesCaching.h"
#include "content/packs/ZOAssetBundlesOperator.h"
#include "core/platform/DeviceUtils.h"
#include "engine/data/Log.h"
#include "engine/device/Device.h"
#include "engine/objects/TypeInfo.h"

using Corvalen::ZOAssetBundles::DefaultBehaviours;
using Corvalen::ZOAssetBundles::RAMHandlingCriteria;
using Corvalen::ZOAssetBundles::TestEmulationParameters;
using Corvalen::ZOAssetBundles::ZOAssetBundlesOperator;

REGISTER(RAMHandlingCriteria) {
    FIELDS(unloadingCriteria, memoryBudget);
}
REGISTER(DefaultBehaviours) {
    FIELDS(autoDownload, autoLoad, ramHandlingCriteria);
}
REGISTER(TestEmulationParameters) {
    FIELDS(enableTestEmulation, networkDelayPerPackage, diskDelayPerBundle);
}
REGISTER(ZOAssetBundlesManager) {
    FIELDS(identifierName, categoryPath, ImportanceLevel);
    Field("defaultBehaviours", &ZOAssetBundlesManager::ConfigureDefaultBehaviours);
    FIELDS(testEmulationParameters);
}

namespace {

constexpr Corvalen::ZOAssetBundles::SetupWebOperationCriteria patience{60, 10};

/// Knows when all of some packs are in memory, or given up.
class CallbackRequestor final : public Tracked, public Corvalen::ZOAssetBundles::IBundleRequestor {
public:
    explicit CallbackRequestor(ZOAssetBundlesManager::Names names) : requestedBundles(std::move(names)) {}
    bool IsDone() const { return requestedBundles.empty(); }

    void OnRequestedBundleLoaded(const std::string& bundle,
                                 const std::shared_ptr<const Corvalen::ZOAssetBundles::Pack>& /*pack*/) override {
        std::erase(requestedBundles, bundle);
    }
    void OnRequestedBundleLoadingFailed(const std::string& bundle) override { std::erase(requestedBundles, bundle); }

private:
    ZOAssetBundlesManager::Names requestedBundles;
};

ZOAssetBundlesControl::Managers& AllManagers() {
    static ZOAssetBundlesControl::Managers managers;
    return managers;
}
bool pauseState = false;

}  // namespace

void ZOAssetBundlesManager::OnWake() {
    ZOAssetBundlesControl::RegisterManager(*this);
    Device::LowMemory().Once(this, &ZOAssetBundlesManager::ApplicationOnLowMemory);
    Setup(categoryPath);
}

void ZOAssetBundlesManager::Setup(const std::string& path, const SetupWebOperationCriteria& criteria) {
    if (!path.empty() && Category().empty()) Initialize(path, criteria);
}

void ZOAssetBundlesManager::Begin() {
    if (const ConfigurationManager* configuration = ConfigurationManager::Instance())
        Setup(configuration->GetAssetBundlePath() + AssetBundleUtility::GetBundleManagerSuffix(identifierName), patience);
}

void ZOAssetBundlesManager::OnFrame() {
    Work();
}

void ZOAssetBundlesManager::OnDestroy() {
    ZOAssetBundlesControl::UnregisterManager(*this);
    Destroy();
}

Routine ZOAssetBundlesManager::RequestAndWaitForLoadBundle(std::string name, IBundleRequestor* requestor, bool canTriggerDownloadIfNeeded) {
    return RequestAndWaitForLoadBundles({std::move(name)}, requestor, canTriggerDownloadIfNeeded);
}

Routine ZOAssetBundlesManager::RequestAndWaitForLoadBundles(Names names, IBundleRequestor* requestor, bool canTriggerDownloadIfNeeded) {
    std::erase_if(names, [this](const std::string& name) { return !BundleExists(name); });
    const auto waiting = std::make_shared<CallbackRequestor>(names);
    for (const std::string& name : names) {
        if (canTriggerDownloadIfNeeded) SetBundleAsDownloadable(name, true);
        RequestLoadBundle(name, requestor);
        RequestLoadBundle(name, waiting.get());
    }
    while (!waiting->IsDone()) co_await NextFrame();
    RequestUnloadBundles(names, waiting.get());
}

const ZOAssetBundlesControl::Managers& ZOAssetBundlesControl::GetAllManagers() {
    return AllManagers();
}
ZOAssetBundlesManager* ZOAssetBundlesControl::GetManager(const std::string& identifierName) {
    for (const Ref<ZOAssetBundlesManager>& manager : AllManagers())
        if (!identifierName.empty() && manager->identifierName == identifierName) return manager.Get();
    return nullptr;
}
ZOAssetBundlesControl::Managers ZOAssetBundlesControl::GetManagerByCategory(const std::string& category) {
    Managers found;
    for (const Ref<ZOAssetBundlesManager>& manager : AllManagers())
        if (!category.empty() && manager->Category() == category) found.push_back(manager);
    return found;
}

void ZOAssetBundlesControl::RegisterManager(ZOAssetBundlesManager& manager) {
    std::erase_if(AllManagers(), [&](const auto& one) { return !one || one == &manager; });
    AllManagers().emplace_back(&manager);
    manager.SetPause(pauseState);
}
void ZOAssetBundlesControl::UnregisterManager(ZOAssetBundlesManager& manager) {
    std::erase_if(AllManagers(), [&](const auto& one) { return !one || one == &manager; });
}

void ZOAssetBundlesControl::PauseAllAssetBundleManagers(bool pause) {
    pauseState = pause;
    if (ZOAssetBundlesOperator* packs = ZOAssetBundlesOperator::Instance()) packs->SetPause(pause);
    for (const Ref<ZOAssetBundlesManager>& manager : AllManagers()) manager->SetPause(pause);
}

void ZOAssetBundlesControl::SynchRemoteAssetBundles(bool cleanInUseBundles, bool onlyIfLocalBundlesAreLoadedForOfflineMode) {
    if (ZOAssetBundlesOperator* packs = ZOAssetBundlesOperator::Instance())
        packs->RefreshAllManifests(cleanInUseBundles, onlyIfLocalBundlesAreLoadedForOfflineMode);
}
void ZOAssetBundlesControl::SynchRemoteAssetBundlesForCategory(const std::string& category, bool cleanInUseBundles) {
    if (ZOAssetBundlesOperator* packs = ZOAssetBundlesOperator::Instance()) packs->SetupManifest(category, cleanInUseBundles);
}

void ZOAssetBundlesControl::EnableOfflineMode() {
    if (ZOAssetBundlesOperator* packs = ZOAssetBundlesOperator::Instance()) packs->OfflineModeIsEnabled = true;
}
void ZOAssetBundlesControl::DisableOfflineMode() {
    if (ZOAssetBundlesOperator* packs = ZOAssetBundlesOperator::Instance()) packs->OfflineModeIsEnabled = false;
}

bool ZOAssetBundlesControl::ClearCache() {
    const bool isCleared = Corvalen::ZOAssetBundles::ZOAssetBundlesCaching::ClearCache();
    if (!isCleared) Log::Warning("ZOAssetBundle: can't clear cache because is in use, please retry at application startup!");
    return isCleared;
}
