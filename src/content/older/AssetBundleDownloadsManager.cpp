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
    Field("fakePause", &Packs::fakePause);
    Field("EnableAssetBundles", &Packs::EnableAssetBundles);
    Field("CanInitializeManager", &Packs::CanInitializeManager);
    Field("SynchDownloadedBundlesIdsWithServer", &Packs::SynchDownloadedBundlesIdsWithServer);
    Field("MaxTimeBeforeServerSynch", &Packs::MaxTimeBeforeServerSynch);
    Field("timeBeforeUnloads", &Packs::timeBeforeUnloads);
    Field("minTimeBetweenUnloads", &Packs::minTimeBetweenUnloads);
    Field("loadRule", &Packs::loadRule);
    Field("unloadRule", &Packs::unloadRule);
}
REGISTER(AssetsData) {
    Field("resources", &AssetsData::resources);
}

namespace {

constexpr int forbidden = 403;                                                    // the server's answer
constexpr double initializationTimeout = 25, untilRetry = 1, afterLowMemory = 5;  // seconds
constexpr float betweenRamChecks = 5;                                             // seconds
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

void Packs::AssetBundlePackState::SetCustomErrorPointsCriteria(int most, int small, int big) {
    maxConsecutiveErrorsPoints = most;
    smallErrorPoints = small;
    bigErrorPoints = big;
}
bool Packs::AssetBundlePackState::IsCompromized() const {
    return maxConsecutiveErrorsPoints >= 1 && consecutiveErrorsCounter >= maxConsecutiveErrorsPoints;
}
Packs::PackPriority Packs::AssetBundlePackState::GetPackPriority() const {
    if (state == State::Loaded) return PackPriority::NotDefined;
    return state == State::LoadingFromCache || state == State::Loading ? PackPriority::Foreground : intrinsicPriority;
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

Packs::Pack* Packs::Find(const std::string& name) const {
    const auto found = std::ranges::find(packs, name, [](const std::shared_ptr<Pack>& pack) { return pack->packageName; });
    return found == packs.end() ? nullptr : found->get();
}

void Packs::DeclareBundles(const Names& names, bool managed) {
    if (!EnableAssetBundles || names.empty()) return;
    BeginRequest();
    Tell(&IListener::OnRequestReceived);
    for (const std::string& name : names) {
        if (Pack* known = Find(name)) {
            known->consecutiveErrorsCounter = 0;
            continue;
        }
        Pack& pack = *packs.emplace_back(std::make_shared<Pack>());
        pack.packageName = name;
        pack.packageNumericId = NumericId(name);
        pack.managed = managed;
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
        if (Pack* pack = Find(name)) pack->download = value && loadRule.downloadingCriteria != GettingCriteria::Never;
}
void Packs::SetRequestsAsGettableFromCache(const Names& names, bool value) {
    mightHaveSomethingToDo = true;
    for (const std::string& name : names)
        if (Pack* pack = Find(name)) pack->loadFromCache = value && loadRule.gettingFromCacheCriteria != GettingCriteria::Never;
}

bool Packs::Want(Pack& pack, bool inRam) {
    mightHaveSomethingToDo = true;
    if (inRam) {
        pack.loadInRam |= pack.managed && loadRule.loadingCriteria != GettingCriteria::Never;
        if (pack.state != State::Unloading) return false;
        pack.state = State::Loaded;
        pack.lastUsageTime = Now();
        ++pack.timesLoaded;
        pendingFinalizeLoadingCallbacks.push_back(&pack);
        return false;
    }
    const bool isStillDue = loadRule.loadingCriteria == GettingCriteria::Always && pack.timesLoaded == 0;
    if (unloadRule.criteria != UnloadingCriteria::Never && !isStillDue) pack.loadInRam = false;
    if (pack.state != State::Loaded || pack.loadInRam) return false;
    pack.state = State::Unloading;
    pack.lastUsageTime = Now();
    if (std::erase(pendingFinalizeLoadingCallbacks, &pack) == 0) Tell(&IListener::OnPackageUnloadFromRAM, pack.packageName);
    return true;
}
void Packs::StampUnloadRequest() {
    if (HasPassed(lastUnloadTime, minTimeBetweenUnloads)) lastUnloadRequestTime = Now();
}
void Packs::SetRequestsLoadInRam(const Names& names, bool wanted) {
    for (const std::string& name : names)
        if (Pack* pack = Find(name); pack && Want(*pack, wanted)) StampUnloadRequest();
}
void Packs::SetAllRequestsLoadInRam(bool wanted) {
    SetRequestsLoadInRam(GetAllAssetBundleNames(), wanted);
}

void Packs::DeleteRequestsCache(const Names& names) {
    mightHaveSomethingToDo = true;
    for (const std::string& name : names) {
        Pack* pack = Find(name);
        if (!pack) continue;
        pack->download = pack->loadFromCache = false;
        pack->toBeDeleted = pack->state != State::None;
    }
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
static bool IsMissing(const Packs::AssetBundlePackState& pack) {
    return pack.state < Packs::State::Downloaded;
}
bool Packs::GetHasDownloadsToDo() const {
    return std::ranges::any_of(packs, [](const auto& pack) { return IsMissing(*pack); });
}
bool Packs::GetHasLoadingToDo(bool countDownloads) const {
    return std::ranges::any_of(packs, [=](const auto& pack) {
        return IsMissing(*pack) ? countDownloads : pack->state != State::Loaded && pack->state != State::Unloading;
    });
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
    const auto isToDo = [](const auto& pack) { return pack->GetPackPriority() != PackPriority::NotDefined; };
    const auto isUrgent = [](const auto& pack) { return pack->GetPackPriority() == PackPriority::Foreground; };
    mightHaveSomethingToDo = true;
    if (!Loader().IsInitialized(manifestName) || initOp || std::ranges::any_of(packs, isUrgent))
        SetState(DownloadManagerState::MandatoryActivity);
    else
        SetState(std::ranges::any_of(packs, isToDo) ? DownloadManagerState::Background : DownloadManagerState::Idle);
    isFulfillingRequest |= myState != DownloadManagerState::Idle;
}

// What is done, one thing a frame

void Packs::OnFrame() {
    if (!EnableAssetBundles || IsResting()) return;
    if (UIManager* screens = attachedToUIManager ? nullptr : UIManager::Instance.Get()) {
        screens->Pages().PageChanged.Once(this, &Packs::OnPageChanged);
        attachedToUIManager = true;
    }
    if (pause || fakePause || !IsManifestReady()) return;
    if (std::exchange(firstAfterManifestInitialization, false)) FirstPass();
    if (serverSynchRequestTime >= 0 && HasPassed(serverSynchRequestTime, MaxTimeBeforeServerSynch)) SynchBundleIdsWithServer();
    if (!HasPassed(lastLowMemoryHandling, afterLowMemory)) return;

    static constexpr bool (Packs::*steps[])() = {&Packs::TellLoaded,    &Packs::FinishLoading,  &Packs::BeginLoading,
                                                 &Packs::WatchCache,    &Packs::BeginFromCache, &Packs::WatchDownload,
                                                 &Packs::BeginDownload, &Packs::UnloadOne,      &Packs::DeleteOne};
    if (std::ranges::none_of(steps, [this](bool (Packs::*step)()) { return (this->*step)(); })) CloseRequest();
    if (updateListenersImmediately > 0) UpdateListeners();
}

/// With nothing to do it only looks now and then whether there is too much in memory.
bool Packs::IsResting() {
    if (mightHaveSomethingToDo) return false;
    ramCheckTimer -= FrameTime::Delta();
    if (ramCheckTimer > 0) return true;
    ramCheckTimer = betweenRamChecks;
    mightHaveSomethingToDo = unloadRule.criteria == UnloadingCriteria::IfExceedMemoryBudget && NextToUnload(false);
    return false;
}

bool Packs::IsManifestReady() {
    if (initOp && initOp->done) initOp = nullptr;
    if (!initOp && Loader().IsInitialized(manifestName)) {
        timeouted = false;
        return true;
    }
    firstAfterManifestInitialization = true;
    mandatoryDownloadPerc = 0;
    mandatoryNewDownloadsToDo = false;
    if (!timeouted && HasPassed(initializationStartTime, initializationTimeout)) {
        timeouted = true;
        OnTimeouted();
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
        if (pack->isNew) continue;
        pack->state = State::Cached;
        FinalizePackageCacheHitAtInitialization(*pack);
    }
    OnManifestInitialized();
    SynchBundleIdsWithServer();
}

bool Packs::TellLoaded() {
    if (pendingFinalizeLoadingCallbacks.empty()) return false;
    for (Pack* pack : std::exchange(pendingFinalizeLoadingCallbacks, {})) FinalizeLoading(*pack);
    return true;
}

bool Packs::FinishLoading() {
    Pack* pack = std::exchange(packOnLoading, nullptr);
    if (!pack) return false;
    pack->assets = std::make_shared<PackAssets>(manifestName + "/" + pack->packageName, pack->assetBundle);
    pack->state = State::Loaded;
    pack->lastUsageTime = Now();
    ++pack->timesLoaded;
    FinalizeLoading(*pack);
    lastPackPriority = pack->intrinsicPriority;
    return true;
}

/// One that is open waits while a more urgent one after it has still to be fetched.
Packs::Pack* Packs::NextToLoad() const {
    Pack* next = nullptr;
    PackPriority best = PackPriority::NotDefined;
    for (const auto& pack : packs) {
        const bool isOpen = pack->state == State::Downloaded && pack->managed && pack->loadInRam;
        const bool isAwaited =
            (pack->state == State::None || pack->state == State::Downloading) && pack->download && !pack->IsCompromized();
        if (!isOpen && !(isAwaited && (!next || pack->intrinsicPriority > best))) continue;
        next = isOpen ? pack.get() : nullptr;
        best = pack->intrinsicPriority;
    }
    return next;
}

bool Packs::BeginLoading() {
    Pack* pack = NextToLoad();
    if (!pack) return false;
    SetState(pack->intrinsicPriority == PackPriority::Foreground ? DownloadManagerState::MandatoryActivity
                                                                 : DownloadManagerState::Background);
    pack->state = State::Loading;
    packOnLoading = pack;
    InitializeLoading(*pack);
    return true;
}

bool Packs::WatchCache() {
    Pack* pack = packOnLoadingFromCache;
    if (!pack) return false;
    if (!pack->operation->done) return true;
    packOnLoadingFromCache = nullptr;
    pack->assetBundle = std::exchange(pack->operation, nullptr)->assetBundle;
    pack->state = pack->assetBundle ? State::Downloaded : State::None;  // what couldn't be opened has been deleted
    if (!pack->assetBundle) return true;
    FinalizeLoadFromCache(*pack);
    if (!pack->managed) OnUnmanagedBundleReady(*pack);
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
        best->AddBigError();
        return true;
    }
    best->state = State::LoadingFromCache;
    packOnLoadingFromCache = best;
    InitializeLoadFromCache(*best);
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
    const AssetBundleManager::Operation ended = std::exchange(pack.operation, nullptr);
    pack.assetBundle = ended->assetBundle;
    if (error.empty()) {
        pack.state = State::Downloaded;
        newContentDownloaded = true;
        if (pack.intrinsicPriority == PackPriority::Foreground) ComputeMandatoryPercentage(1);
        if (serverSynchRequestTime < 0) serverSynchRequestTime = Now();
        FinalizeDownloadSuccess(pack);
        if (!pack.managed) OnUnmanagedBundleReady(pack);
        return;
    }
    pack.state = State::DownloadError;
    ended->status == forbidden ? pack.AddBigError() : pack.AddSmallError();
    retryTime = Now();
    FinalizeDownloadError(pack, error);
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
        return (pack.state == State::None && other.state == State::DownloadError) ||
               (!pack.HasConsecutiveErrors() && other.HasConsecutiveErrors());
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
    if (pack->intrinsicPriority == PackPriority::Foreground) {
        SetState(DownloadManagerState::MandatoryActivity);
    } else {
        const bool isNextStep =
            myState == DownloadManagerState::MandatoryActivity ||
            (lastPackPriority == PackPriority::BackgroundPrimary && pack->intrinsicPriority == PackPriority::BackgroundSecondary) ||
            (!isDownloadingPackWithConsecutiveErrors && pack->HasConsecutiveErrors());
        if (isNextStep) {
            isDownloadingPackWithConsecutiveErrors = pack->HasConsecutiveErrors();
            TellCompleted();
        }
        SetState(DownloadManagerState::Background);
    }
    pack->operation = Loader().PreLoadAssetBundle(manifestName, pack->packageName);
    if (!pack->operation) {
        pack->AddBigError();
        retryTime = Now();
        return true;
    }
    pack->state = State::Downloading;
    packOnDownloading = pack;
    downloadTimeoutPercentageRef = 0;
    downloadTimeoutTime = Now() + 2 * ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue(timeoutKey, usualTimeout);
    InitializeDownload(*pack);
    return true;
}

Packs::Pack* Packs::NextToUnload(bool force) const {
    for (const auto& pack : packs)
        if (pack->state == State::Downloaded && (pack->toBeDeleted || (!pack->managed && !pack->loadFromCache))) return pack.get();

    using enum UnloadingCriteria;
    const auto& [criteria, oldTime, fullPercentage, fullNumber, ramBudget] = unloadRule;
    const auto isInMemory = [](const auto& pack) { return pack->state >= State::Loading; };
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
    if (std::exchange(isFulfillingRequest, false)) {
        SetState(DownloadManagerState::Idle);
        TellCompleted();
        if (serverSynchRequestTime >= 0) SynchBundleIdsWithServer();
    }
    if (myState != DownloadManagerState::Idle || !std::exchange(mightHaveSomethingToDo, false)) return;
    ramCheckTimer = betweenRamChecks;
}

/// What was urgent, or most so, is there.
void Packs::TellCompleted() {
    listenerUpdateToDoAtFirstPageChange = true;
    Tell(&IListener::OnCurrentRequestsCompleted, std::exchange(newContentDownloaded, false));
}

void Packs::ComputeMandatoryPercentage(float progress) {
    float all = 0, loaded = 0;
    mandatoryNewDownloadsToDo = false;
    for (const auto& pack : packs) {
        if (!pack->isNew || pack->intrinsicPriority != PackPriority::Foreground) continue;
        ++all;
        if (pack->state == State::Loaded) ++loaded;
        mandatoryNewDownloadsToDo |= IsMissing(*pack);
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
