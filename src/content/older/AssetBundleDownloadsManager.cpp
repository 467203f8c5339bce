#include "content/older/AssetBundleDownloadsManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "content/OnBundleStatus.h"
#include "core/platform/DeviceUtils.h"
#include "engine/data/Numbers.h"
#include "engine/device/Device.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"
#include "ui/screens/UIManager.h"

using Packs = AssetBundleDownloadsManager;
using AssetBundles::AssetBundleManager;

REGISTER(Packs::LoadingRules) {
    Field("downloadingCriteria", &Packs::LoadingRules::downloadingCriteria);
    Field("gettingFromCacheCriteria", &Packs::LoadingRules::gettingFromCacheCriteria);
    Field("loadingCriteria", &Packs::LoadingRules::loadingCriteria);
}
REGISTER(Packs::UnloadingRules) {
    Field("criteria", &Packs::UnloadingRules::criteria);
    Field("oldTime", &Packs::UnloadingRules::oldTime);
    Field("fullPercentage", &Packs::UnloadingRules::fullPercentage);
    Field("fullAbsolutePackageNumber", &Packs::UnloadingRules::fullAbsolutePackageNumber);
    Field("ramBudget", &Packs::UnloadingRules::ramBudget);
}
REGISTER(AssetBundleDownloadsManager) {
    Field("manifestName", &Packs::manifestName);
    Field("EnableAssetBundles", &Packs::EnableAssetBundles);
    Field("CanInitializeManager", &Packs::CanInitializeManager);
    Field("SynchDownloadedBundlesIdsWithServer", &Packs::SynchDownloadedBundlesIdsWithServer);
    Field("MaxTimeBeforeServerSynch", &Packs::MaxTimeBeforeServerSynch);
    Field("timeBeforeUnloads", &Packs::timeBeforeUnloads);
    Field("minTimeBetweenUnloads", &Packs::minTimeBetweenUnloads);
    Field("loadRule", &Packs::loadRule);
    Field("unloadRule", &Packs::unloadRule);
}

namespace {

constexpr int mostErrorPoints = 1000, smallError = 1, bigError = 100;
constexpr double initializationTimeout = 25, untilRetry = 1, afterLowMemory = 5;  // seconds
constexpr const char* timeoutKey = "assetBundleTimeout";
constexpr float usualTimeout = 10;  // seconds without progress

double Now() {
    return RealTime::Now();
}
/// Also when there was no such time.
bool HasPassed(double since, double seconds) {
    return since < 0 || Now() - since > seconds;
}

/// "env_12" and "12_env" have the number 12.
int NumericId(const std::string& name) {
    const size_t first = name.find('_'), last = name.rfind('_');
    if (first == std::string::npos) return -1;
    const std::optional<int> atEnd = Numbers::ParseInt(name.substr(last + 1));
    return atEnd ? *atEnd : Numbers::ParseInt(name.substr(0, first)).value_or(-1);
}

AssetBundleManager& Loader() {
    return *AssetBundleManager::GetOrCreate(true);
}

}  // namespace

bool Packs::Pack::IsCompromized() const {
    return errorPoints >= mostErrorPoints;
}

void Packs::OnWake() {
    Manager::OnWake();
    if (manifestName.empty()) manifestName = AssetBundleUtility::GetPlatformName();
    if (!EnableAssetBundles) myState = DownloadManagerState::Idle;
    initializationStartTime = Now();
    Device::LowMemory().Once(this, &Packs::ApplicationOnLowMemory);
}

void Packs::OnDestroy() {
    Device::LowMemory().RemoveAll(this);
    Manager::OnDestroy();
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

template <typename... Parameters, typename... Arguments>
void Packs::Tell(void (IListener::*what)(Parameters...), const Arguments&... arguments) const {
    const std::vector<Ref<IListener>> now = listeners;
    for (size_t i = now.size(); i-- > 0;)
        if (now[i]) ((*now[i]).*what)(arguments...);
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

Packs::Pack* Packs::Find(const std::string& name) const {
    const auto found = std::ranges::find(packs, name, [](const std::shared_ptr<Pack>& pack) { return pack->packageName; });
    return found == packs.end() ? nullptr : found->get();
}

void Packs::DeclareBundles(const Names& names, bool managed) {
    if (!EnableAssetBundles || names.empty()) return;
    if (!std::exchange(isFulfillingRequest, true)) newContentDownloaded = false;
    Tell(&IListener::OnRequestReceived);
    for (const std::string& name : names) {
        if (Pack* known = Find(name)) {
            known->errorPoints = 0;
            continue;
        }
        Pack& pack = *packs.emplace_back(std::make_shared<Pack>());
        pack.packageName = name;
        pack.packageNumericId = NumericId(name);
        pack.managed = managed;
        pack.loadInRam = managed && loadRule.loadingCriteria == GettingCriteria::Always;
        pack.loadFromCache = loadRule.gettingFromCacheCriteria == GettingCriteria::Always;
        pack.download = loadRule.downloadingCriteria == GettingCriteria::Always;
        if (!Loader().IsInitialized(manifestName)) continue;
        pack.isNew = !Loader().IsAssetBundleInCache(manifestName, name);
        if (!pack.isNew) pack.state = State::Cached;
    }
    RecomputeState();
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

void Packs::SetRequestAsDownloadable(const std::string& name, bool value) {
    if (Pack* pack = Find(name)) pack->download = value && loadRule.downloadingCriteria != GettingCriteria::Never;
}
void Packs::SetRequestAsGettableFromCache(const std::string& name, bool value) {
    if (Pack* pack = Find(name)) pack->loadFromCache = value && loadRule.gettingFromCacheCriteria != GettingCriteria::Never;
}

void Packs::SetRequestLoadInRam(const std::string& name, bool wanted) {
    Pack* pack = Find(name);
    if (!pack) return;
    if (wanted) {
        pack->loadInRam |= pack->managed && loadRule.loadingCriteria != GettingCriteria::Never;
        if (pack->state != State::Unloading) return;
        pack->state = State::Loaded;
        pack->lastUsageTime = Now();
        ++pack->timesLoaded;
        Tell(&IListener::OnPackageLoadInRAMEnded, name);
        return;
    }
    const bool isStillDue = loadRule.loadingCriteria == GettingCriteria::Always && pack->timesLoaded == 0;
    if (unloadRule.criteria != UnloadingCriteria::Never && !isStillDue) pack->loadInRam = false;
    if (pack->state != State::Loaded || pack->loadInRam) return;
    pack->state = State::Unloading;
    pack->lastUsageTime = Now();
    Tell(&IListener::OnPackageUnloadFromRAM, name);
    if (HasPassed(lastUnloadTime, minTimeBetweenUnloads)) lastUnloadRequestTime = Now();
}

void Packs::DeleteRequestCache(const std::string& name) {
    Pack* pack = Find(name);
    if (!pack) return;
    pack->download = pack->loadFromCache = false;
    pack->toBeDeleted = pack->state != State::None;
}

void Packs::InvalidateManifest() {
    initializationStartTime = Now();
    Loader().SetAssetBundleManifest(manifestName, nullptr);
}

// What there is

Packs::DownloadManagerState Packs::GetState() const {
    return pause && myState != DownloadManagerState::Idle ? DownloadManagerState::Paused : myState;
}
Packs::State Packs::GetRequestCurrentState(const std::string& name) const {
    const Pack* pack = Find(name);
    return pack ? pack->state : State::None;
}
float Packs::GetPackageDownloadProgress(const std::string& name) const {
    const Pack* pack = Find(name);
    if (!pack || pack->state == State::None || pack->state == State::DownloadError) return 0;
    return pack->state == State::Downloading ? pack->operation->progress : 1;
}
AssetBundles::Bundle Packs::GetUnmanagedAssetBundle(const std::string& name) const {
    const Pack* pack = Find(name);
    return pack && !pack->managed ? pack->assetBundle : nullptr;
}
const PackAssets* Packs::GetRequestLoadedAssets(const std::string& name) const {
    const Pack* pack = Find(name);
    return pack && pack->state == State::Loaded ? pack->assets.get() : nullptr;
}

void Packs::SetState(DownloadManagerState state) {
    const DownloadManagerState old = std::exchange(myState, state);
    if (old != state) OnDownloadStateChanged.Raise(state, old);
}

void Packs::RecomputeState() {
    const auto isMissing = [](const auto& pack) { return pack->state != State::Loaded; };
    const auto isUrgent = [&](const auto& pack) { return isMissing(pack) && pack->intrinsicPriority == PackPriority::Foreground; };
    if (!Loader().IsInitialized(manifestName) || initOp || std::ranges::any_of(packs, isUrgent))
        SetState(DownloadManagerState::MandatoryActivity);
    else
        SetState(std::ranges::any_of(packs, isMissing) ? DownloadManagerState::Background : DownloadManagerState::Idle);
    isFulfillingRequest |= myState != DownloadManagerState::Idle;
}

// What is done, one thing a frame

void Packs::OnFrame() {
    if (!EnableAssetBundles) return;
    if (UIManager* screens = attachedToUIManager ? nullptr : UIManager::Instance.Get()) {
        screens->Pages().PageChanged.Once(this, &Packs::OnPageChanged);
        attachedToUIManager = true;
    }
    if (pause || !IsManifestReady()) return;
    if (std::exchange(firstAfterManifestInitialization, false)) FirstPass();
    if (serverSynchRequestTime >= 0 && HasPassed(serverSynchRequestTime, MaxTimeBeforeServerSynch)) SynchBundleIdsWithServer();
    if (!HasPassed(lastLowMemoryHandling, afterLowMemory)) return;

    static constexpr bool (Packs::*steps[])() = {&Packs::ReadAssets,    &Packs::WatchCache, &Packs::BeginFromCache, &Packs::WatchDownload,
                                                 &Packs::BeginDownload, &Packs::UnloadOne,  &Packs::DeleteOne};
    if (std::ranges::none_of(steps, [this](bool (Packs::*step)()) { return (this->*step)(); })) CloseRequest();
    if (updateListenersImmediately > 0) UpdateListeners();
}

bool Packs::IsManifestReady() {
    if (initOp && initOp->done) initOp = nullptr;
    if (!initOp && Loader().IsInitialized(manifestName)) {
        timeouted = false;
        return true;
    }
    firstAfterManifestInitialization = true;
    mandatoryDownloadPerc = 0;
    if (!timeouted && HasPassed(initializationStartTime, initializationTimeout)) {
        timeouted = true;
        SetState(DownloadManagerState::Background);
    }
    if (!timeouted) SetState(DownloadManagerState::MandatoryActivity);
    if (initOp || !CanInitializeManager || !HasPassed(nextInitTime, untilRetry)) return false;
    nextInitTime = Now();
    if (Device::Network() != Reachability::None) initOp = Loader().Initialize(manifestName);
    return false;
}

void Packs::FirstPass() {
    for (const auto& pack : packs) {
        if (pack->state == State::Unloading) Release(*pack);
        if (pack->state != State::None) continue;
        pack->isNew = !Loader().IsAssetBundleInCache(manifestName, pack->packageName);
        if (!pack->isNew) pack->state = State::Cached;
    }
    SynchBundleIdsWithServer();
}

bool Packs::ReadAssets() {
    const auto isWaiting = [](const auto& pack) { return pack->state == State::Downloaded && pack->managed && pack->loadInRam; };
    const auto found = std::ranges::find_if(packs, isWaiting);
    if (found == packs.end()) return false;
    Pack& pack = **found;
    Tell(&IListener::OnPackageLoadInRAMStarted, pack.packageName);
    pack.assets = std::make_shared<PackAssets>(manifestName + "/" + pack.packageName, pack.assetBundle);
    pack.state = State::Loaded;
    pack.lastUsageTime = Now();
    ++pack.timesLoaded;
    Tell(&IListener::OnPackageLoadInRAMEnded, pack.packageName);
    return true;
}

bool Packs::WatchCache() {
    Pack* pack = packOnLoadingFromCache;
    if (!pack) return false;
    if (!pack->operation->done) return true;
    packOnLoadingFromCache = nullptr;
    pack->assetBundle = std::exchange(pack->operation, nullptr)->assetBundle;
    pack->state = pack->assetBundle ? State::Downloaded : State::None;  // what couldn't be opened has been deleted
    if (pack->assetBundle) Tell(&IListener::OnPackageLoadFromCacheEnded, pack->packageName);
    return true;
}

bool Packs::BeginFromCache() {
    Pack* best = nullptr;
    for (const auto& pack : packs)
        if (pack->state == State::Cached && (pack->loadInRam || pack->loadFromCache) && !pack->IsCompromized() &&
            (!best || pack->intrinsicPriority > best->intrinsicPriority))
            best = pack.get();
    if (!best) return false;
    best->operation = Loader().PreLoadAssetBundle(manifestName, best->packageName);
    if (!best->operation) {
        best->errorPoints += bigError;
        return true;
    }
    best->state = State::LoadingFromCache;
    packOnLoadingFromCache = best;
    Tell(&IListener::OnPackageLoadFromCacheStarted, best->packageName);
    return true;
}

bool Packs::WatchDownload() {
    Pack* pack = packOnDownloading;
    if (!pack) return false;
    const bool isUrgent = pack->intrinsicPriority == PackPriority::Foreground;
    const float progress = pack->operation->progress;
    if (pack->operation->done) {
        EndDownload(*pack, pack->operation->error);
    } else if (progress > downloadTimeoutPercentageRef) {
        downloadTimeoutPercentageRef = progress;
        downloadTimeoutTime = Now() + ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue(timeoutKey, usualTimeout);
        if (isUrgent) ComputeMandatoryPercentage(progress);
    } else if (Now() > downloadTimeoutTime || (!isUrgent && myState == DownloadManagerState::MandatoryActivity)) {
        AbortDownload(*pack);
    }
    return true;
}

void Packs::EndDownload(Pack& pack, std::string error) {
    packOnDownloading = nullptr;
    pack.assetBundle = std::exchange(pack.operation, nullptr)->assetBundle;
    pack.state = error.empty() ? State::Downloaded : State::DownloadError;
    if (error.empty()) {
        newContentDownloaded = true;
        if (pack.intrinsicPriority == PackPriority::Foreground) ComputeMandatoryPercentage(1);
        if (serverSynchRequestTime < 0) serverSynchRequestTime = Now();
    } else {
        pack.errorPoints += smallError;
        retryTime = Now();
    }
    Tell(&IListener::OnPackageDownloadEnded, pack.packageName, error);
}

void Packs::AbortDownload(Pack& pack) {
    Loader().AbortAssetBundleDownload(manifestName, pack.operation->assetBundleName);
    packOnDownloading = nullptr;
    pack.operation = nullptr;
    pack.state = State::None;
}

Packs::Pack* Packs::NextToDownload() const {
    Pack* best = nullptr;
    const auto isFresher = [](const Pack& pack, const Pack& other) {
        return (pack.state == State::None && other.state == State::DownloadError) || (pack.errorPoints == 0 && other.errorPoints > 0);
    };
    for (const auto& pack : packs) {
        if (!pack->download || pack->IsCompromized() || (pack->state != State::None && pack->state != State::DownloadError)) continue;
        const bool isBetter = !best || pack->intrinsicPriority > best->intrinsicPriority ||
                              (pack->intrinsicPriority == best->intrinsicPriority && isFresher(*pack, *best));
        if (isBetter) best = pack.get();
    }
    return best;
}

bool Packs::BeginDownload() {
    Pack* pack = NextToDownload();
    if (!pack) return false;
    if (!HasPassed(retryTime, untilRetry) || Device::Network() == Reachability::None) return true;
    pack->operation = Loader().PreLoadAssetBundle(manifestName, pack->packageName);
    if (!pack->operation) {
        pack->errorPoints += bigError;
        retryTime = Now();
        return true;
    }
    SetState(pack->intrinsicPriority == PackPriority::Foreground ? DownloadManagerState::MandatoryActivity
                                                                 : DownloadManagerState::Background);
    pack->state = State::Downloading;
    packOnDownloading = pack;
    downloadTimeoutPercentageRef = 0;
    downloadTimeoutTime = Now() + 2 * ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue(timeoutKey, usualTimeout);
    Tell(&IListener::OnPackageDownloadStarted, pack->packageName);
    return true;
}

Packs::Pack* Packs::NextToUnload(bool force) const {
    for (const auto& pack : packs)
        if (pack->state == State::Downloaded && (pack->toBeDeleted || (!pack->managed && !pack->loadFromCache))) return pack.get();

    using enum UnloadingCriteria;
    const auto& [criteria, oldTime, fullPercentage, fullNumber, ramBudget] = unloadRule;
    const auto isInMemory = [](const auto& pack) { return pack->state == State::Loaded || pack->state == State::Unloading; };
    const auto inMemory = std::ranges::count_if(packs, isInMemory);
    const bool mustBeFull = criteria == IfFull || criteria == IfFullAndOld, mustBeOld = criteria == IfOld || criteria == IfFullAndOld;
    const bool isRoomLeft = (fullNumber >= 0 && inMemory <= fullNumber) ||
                            (fullPercentage >= 0 && static_cast<float>(inMemory) < fullPercentage * static_cast<float>(packs.size()));
    const bool isMemoryLeft = ramBudget >= 1 && MemoryInfo::GetUsedRam() < ramBudget;
    if (!force && (criteria == Never || (mustBeFull && isRoomLeft) || (criteria == IfExceedMemoryBudget && isMemoryLeft))) return nullptr;

    Pack* oldest = nullptr;
    for (const auto& pack : packs)
        if (pack->state == State::Unloading && (!oldest || pack->lastUsageTime < oldest->lastUsageTime)) oldest = pack.get();
    const bool isTooYoung = oldest && !force && mustBeOld && Now() - oldest->lastUsageTime < static_cast<double>(oldTime);
    return isTooYoung ? nullptr : oldest;
}

bool Packs::UnloadOne() {
    Pack* pack = NextToUnload(false);
    if (!pack) return false;
    if (!HasPassed(lastUnloadRequestTime, timeBeforeUnloads) || !HasPassed(lastUnloadTime, minTimeBetweenUnloads)) return true;
    lastUnloadRequestTime = -1;
    lastUnloadTime = Now();
    Release(*pack);
    return true;
}

void Packs::Release(Pack& pack) {
    pack.assets = nullptr;
    pack.assetBundle = nullptr;
    pack.state = State::Cached;
    Loader().UnloadAssetBundle(manifestName, pack.packageName);
}

bool Packs::DeleteOne() {
    const auto found = std::ranges::find_if(packs, [](const auto& pack) { return pack->toBeDeleted && pack->state == State::Cached; });
    if (found == packs.end()) return false;
    (*found)->toBeDeleted = false;
    if (Loader().ClearCachedVersions(manifestName, (*found)->packageName)) (*found)->state = State::None;
    return true;
}

void Packs::CloseRequest() {
    if (!std::exchange(isFulfillingRequest, false)) return;
    SetState(DownloadManagerState::Idle);
    Tell(&IListener::OnCurrentRequestsCompleted, std::exchange(newContentDownloaded, false));
    listenerUpdateToDoAtFirstPageChange = true;
    if (serverSynchRequestTime >= 0) SynchBundleIdsWithServer();
}

void Packs::ComputeMandatoryPercentage(float progress) {
    float all = 0, loaded = 0;
    for (const auto& pack : packs) {
        if (!pack->isNew || pack->intrinsicPriority != PackPriority::Foreground) continue;
        ++all;
        if (pack->state == State::Loaded) ++loaded;
    }
    mandatoryDownloadPerc = all > 0 ? (progress + loaded) / all : 1;
}

void Packs::SynchBundleIdsWithServer() {
    serverSynchRequestTime = -1;
    if (!SynchDownloadedBundlesIdsWithServer) return;
    std::vector<int> ids;
    for (const auto& pack : packs)
        if (pack->state >= State::Downloaded && pack->packageNumericId >= 0) ids.push_back(pack->packageNumericId);
    if (!ids.empty()) OnBundleStatus::Send(ids);
}

void Packs::ApplicationOnLowMemory() {
    if (!HasPassed(lastLowMemoryHandling, afterLowMemory)) return;
    lastLowMemoryHandling = Now();
    if (unloadRule.criteria == UnloadingCriteria::Never) return;
    while (Pack* pack = NextToUnload(true)) Release(*pack);
}
