#include "content/older/AssetBundleDownloadsManager.h"

#include <algorithm>

#include "core/platform/DeviceUtils.h"
#include "engine/device/Device.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"

using Packs = AssetBundleDownloadsManager;
using AssetBundles::AssetBundleManager;

REGISTER(Packs::LoadingRules) {
    FIELDS(downloadingCriteria, gettingFromCacheCriteria, loadingCriteria);
}
REGISTER(UnloadingRules) {
    FIELDS(criteria, oldTime, fullPercentage, fullAbsolutePackageNumber, ramBudget);
}
REGISTER(AssetBundleDownloadsManager) {
    FIELDS(manifestName, fakePause, EnableAssetBundles, CanInitializeManager, SynchDownloadedBundlesIdsWithServer, MaxTimeBeforeServerSynch,
           timeBeforeUnloads, minTimeBetweenUnloads, loadRule, unloadRule);
}
REGISTER(AssetsData) {
    FIELDS(resources);
}

AssetBundleManager& Packs::Loader() {
    return *AssetBundleManager::GetOrCreate(true);
}
std::string Packs::GetManifestName() const {
    return manifestName.empty() ? std::string(AssetBundleUtility::GetPlatformName()) : manifestName;
}
bool Packs::IsAssetBundleManagerInitialized() const {
    return Loader().IsInitialized(manifestName);
}

void Packs::OnWake() {
    Manager::OnWake();
    manifestName = GetManifestName();
    if (!EnableAssetBundles) myState = DownloadManagerState::Idle;
    initializationStartTime = RealTime::Now();
    Device::LowMemory().Once(this, &Packs::ApplicationOnLowMemory);
}

// Who listens

void Packs::Subscribe(IListener* listener) {
    Unsubscribe(listener);
    const auto isAfter = [listener](const Ref<IListener>& one) { return one->GetPriority() > listener->GetPriority(); };
    listeners.insert(std::ranges::find_if(listeners, isAfter), Ref<IListener>(listener));
}
void Packs::Unsubscribe(const IListener* listener) {
    std::erase_if(listeners, [listener](const Ref<IListener>& one) { return !one || one == listener; });
}

bool Packs::IsSubscribed(const IListener* listener) const {
    return std::ranges::any_of(listeners, [listener](const Ref<IListener>& one) { return one == listener; });
}

void Packs::SetUpdateListenersImmediately(bool value) {
    updateListenersImmediately = std::max(updateListenersImmediately + (value ? 1 : -1), 0);
}
void Packs::OnPageChanged(UIObject* /*page*/) {
    UpdateListeners();
}
void Packs::UpdateListeners() {
    if (std::exchange(listenerUpdateToDoAtFirstPageChange, false)) Tell(&IListener::OnUpdateContentAllowed);
}

// What is wanted

void Packs::DeclareBundles(const Names& names, bool managed) {
    if (!EnableAssetBundles || names.empty()) return;
    BeginRequest();
    Tell(&IListener::OnRequestReceived);
    for (const std::string& name : names) {
        if (Pack* known = packs.Find(name)) {
            known->consecutiveErrorsCounter = 0;
            continue;
        }
        Pack& pack = packs.Add(name, managed);
        pack.loadInRam = managed && loadRule.loadingCriteria == GettingCriteria::Always;
        pack.loadFromCache = loadRule.gettingFromCacheCriteria == GettingCriteria::Always;
        pack.download = loadRule.downloadingCriteria == GettingCriteria::Always;
        NewAssetBundlePackStateCreated(pack);
        if (!Loader().IsInitialized(manifestName)) continue;
        pack.isNew = !Loader().IsAssetBundleInCache(manifestName, name);
        if (!pack.isNew) pack.state = State::Cached;
    }
    RecomputeState();
}

void Packs::BeginRequest() {
    mightHaveSomethingToDo = true;
    if (std::exchange(isFulfillingRequest, true)) return;
    SetState(DownloadManagerState::MandatoryActivity);
    newContentDownloaded = isDownloadingPackWithConsecutiveErrors = false;
    lastPackPriority = PackPriority::NotDefined;
}

void Packs::SetNoNewRequests() {
    if (EnableAssetBundles) BeginRequest();
}

void Packs::SetRequestsPriority(const Names& foreground, const Names& backgroundPrimary, bool promoteOnly) {
    const auto contains = [](const Names& names, const std::string& name) { return std::ranges::find(names, name) != names.end(); };
    for (const auto& pack : packs) {
        const PackPriority wanted = contains(foreground, pack->packageName)          ? PackPriority::Foreground
                                    : contains(backgroundPrimary, pack->packageName) ? PackPriority::BackgroundPrimary
                                                                                     : PackPriority::BackgroundSecondary;
        pack->intrinsicPriority = promoteOnly ? std::max(pack->intrinsicPriority, wanted) : wanted;
    }
    RecomputeState();
}

void Packs::SetRequestsAsDownloadable(const Names& names, bool value) {
    mightHaveSomethingToDo = true;
    for (const std::string& name : names)
        if (Pack* pack = packs.Find(name)) pack->download = value && loadRule.downloadingCriteria != GettingCriteria::Never;
}
void Packs::SetRequestsAsGettableFromCache(const Names& names, bool value) {
    mightHaveSomethingToDo = true;
    for (const std::string& name : names)
        if (Pack* pack = packs.Find(name)) pack->loadFromCache = value && loadRule.gettingFromCacheCriteria != GettingCriteria::Never;
}

bool Packs::Want(Pack& pack, bool inRam) {
    mightHaveSomethingToDo = true;
    if (inRam) {
        pack.loadInRam |= pack.managed && loadRule.loadingCriteria != GettingCriteria::Never;
        if (pack.state != State::Unloading) return false;
        pack.SetLoaded();
        pendingFinalizeLoadingCallbacks.push_back(&pack);
        return false;
    }
    const bool isStillDue = loadRule.loadingCriteria == GettingCriteria::Always && pack.timesLoaded == 0;
    if (unloadRule.criteria != UnloadingRules::UnloadingCriteria::Never && !isStillDue) pack.loadInRam = false;
    if (pack.state != State::Loaded || pack.loadInRam) return false;
    pack.state = State::Unloading;
    pack.lastUsageTime = RealTime::Now();
    if (std::erase(pendingFinalizeLoadingCallbacks, &pack) == 0) Tell(&IListener::OnPackageUnloadFromRAM, pack.packageName);
    return true;
}
void Packs::SetRequestsLoadInRam(const Names& names, bool wanted) {
    for (const std::string& name : names)
        if (Pack* pack = packs.Find(name); pack && Want(*pack, wanted)) StampUnloadRequest();
}
void Packs::SetAllRequestsLoadInRam(bool wanted) {
    SetRequestsLoadInRam(GetAllAssetBundleNames(), wanted);
}

void Packs::DeleteRequestsCache(const Names& names) {
    mightHaveSomethingToDo = true;
    for (const std::string& name : names) {
        Pack* pack = packs.Find(name);
        if (!pack) continue;
        pack->download = pack->loadFromCache = false;
        pack->toBeDeleted = pack->state != State::None;
    }
}

void Packs::InvalidateManifest() {
    initializationStartTime = RealTime::Now();
    Loader().SetAssetBundleManifest(manifestName, nullptr);
}

// What there is

float Packs::GetMandatoryPercentage() const {
    if (!IsAssetBundleManagerInitialized()) return 0;
    float count = 0, progress = 0;
    for (const auto& pack : packs) {
        if (!pack->IsMandatory()) continue;
        ++count;
        progress += pack->Progress();
    }
    return count > 0 ? progress / count : 1;
}
bool Packs::GetMandatoryNewDownloadsToDo() const {
    return std::ranges::any_of(packs, [](const auto& pack) { return pack->IsMandatory() && pack->IsMissing(); });
}
Packs::State Packs::GetRequestCurrentState(const std::string& name) const {
    const Pack* pack = packs.Find(name);
    return pack ? pack->state : State::None;
}
Packs::Names Packs::GetAllAssetBundleNames() const {
    Names names;
    for (const auto& pack : packs) names.push_back(pack->packageName);
    return names;
}
bool Packs::GetAreRequestsInRam(const Names& names) const {
    return std::ranges::all_of(names, [this](const std::string& name) { return GetIsRequestInRam(name); });
}
bool Packs::GetIsPackDownLoaded(const std::string& name, bool checkCached) const {
    const State state = GetRequestCurrentState(name);
    const bool isOpen = state == State::Downloaded || state == State::Loading || state == State::Loaded;
    return isOpen || (checkCached && (state == State::Cached || state == State::LoadingFromCache));
}
bool Packs::GetHasDownloadsToDo() const {
    return std::ranges::any_of(packs, [](const auto& pack) { return pack->IsMissing(); });
}
bool Packs::GetHasLoadingToDo(bool countDownloads) const {
    return std::ranges::any_of(packs, [=](const auto& pack) { return pack->IsMissing() ? countDownloads : pack->state < State::Loaded; });
}
float Packs::GetPackageDownloadProgress(const std::string& name) const {
    const Pack* pack = packs.Find(name);
    return pack ? pack->Progress() : 0;
}
AssetBundles::Bundle Packs::GetUnmanagedAssetBundle(const std::string& name) const {
    const Pack* pack = packs.Find(name);
    return pack && !pack->managed ? pack->assetBundle : nullptr;
}
const PackAssets* Packs::GetRequestLoadedAssets(const std::string& name) const {
    const Pack* pack = packs.Find(name);
    return pack && pack->state == State::Loaded ? pack->assets.get() : nullptr;
}
