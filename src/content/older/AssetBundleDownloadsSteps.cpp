#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "content/OnBundleStatus.h"
#include "content/older/AssetBundleDownloadsManager.h"
#include "engine/device/Device.h"
#include "engine/time/Clocks.h"
#include "ui/screens/UIManager.h"

using Packs = AssetBundleDownloadsManager;
using AssetBundles::AssetBundleManager;

// What the manager does in each frame: one thing.

namespace {

constexpr int forbidden = 403;                                                    // the server's answer
constexpr double initializationTimeout = 25, untilRetry = 1, afterLowMemory = 5;  // seconds
constexpr float betweenRamChecks = 5;                                             // seconds

double Now() {
    return RealTime::Now();
}
/// Also when there was no such time.
bool HasPassed(double since, double seconds) {
    return since < 0 || Now() - since > seconds;
}
/// How long a download may go without progress.
double Patience() {
    constexpr float usual = 10;  // seconds
    return double{ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue("assetBundleTimeout", usual)};
}

}  // namespace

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

/// Leaving the memory can wait a moment: often the same packs are wanted again.
void Packs::StampUnloadRequest() {
    if (HasPassed(lastUnloadTime, minTimeBetweenUnloads)) lastUnloadRequestTime = Now();
}

/// With nothing to do it only looks now and then whether there is too much in memory.
bool Packs::IsResting() {
    if (mightHaveSomethingToDo) return false;
    ramCheckTimer -= FrameTime::Delta();
    if (ramCheckTimer > 0) return true;
    ramCheckTimer = betweenRamChecks;
    mightHaveSomethingToDo = unloadRule.criteria == UnloadingRules::UnloadingCriteria::IfExceedMemoryBudget &&
                             packs.GetNextPackToUnloadFromRAM(unloadRule, false);
    return false;
}

bool Packs::IsManifestReady() {
    if (initOp && initOp->done) initOp = nullptr;
    if (!initOp && Loader().IsInitialized(manifestName)) {
        timeouted = false;
        return true;
    }
    firstAfterManifestInitialization = true;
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
    Pack* pack = packs.InState(State::Loading);
    if (!pack) return false;
    pack->assets = std::make_shared<PackAssets>(manifestName + "/" + pack->packageName, pack->assetBundle);
    pack->SetLoaded();
    lastPackPriority = pack->intrinsicPriority;
    FinalizeLoading(*pack);
    return true;
}

bool Packs::BeginLoading() {
    Pack* pack = packs.GetNextPackToLoadInRAM();
    if (!pack) return false;
    const bool isUrgent = pack->intrinsicPriority == PackPriority::Foreground;
    SetState(isUrgent ? DownloadManagerState::MandatoryActivity : DownloadManagerState::Background);
    pack->state = State::Loading;
    InitializeLoading(*pack);
    return true;
}

bool Packs::WatchCache() {
    Pack* pack = packs.InState(State::LoadingFromCache);
    if (!pack) return false;
    if (!pack->operation->done) return true;
    pack->assetBundle = std::exchange(pack->operation, nullptr)->assetBundle;
    pack->state = pack->assetBundle ? State::Downloaded : State::None;  // what couldn't be opened has been deleted
    if (!pack->assetBundle) return true;
    FinalizeLoadFromCache(*pack);
    if (!pack->managed) OnUnmanagedBundleReady(*pack);
    return true;
}

bool Packs::BeginFromCache() {
    Pack* pack = packs.GetNextPackToGetFromCache();
    if (!pack) return false;
    pack->operation = Loader().PreLoadAssetBundle(manifestName, pack->packageName);
    if (!pack->operation) {
        pack->AddBigError();
        return true;
    }
    pack->state = State::LoadingFromCache;
    InitializeLoadFromCache(*pack);
    return true;
}

bool Packs::WatchDownload() {
    Pack* pack = packs.InState(State::Downloading);
    if (!pack) return false;
    if (pack->operation->done) {
        EndDownload(*pack);
        return true;
    }
    if (const float progress = pack->operation->progress; progress > downloadTimeoutPercentageRef) {
        downloadTimeoutPercentageRef = progress;
        downloadTimeoutTime = Now() + Patience();
    }
    const bool isInTheWay = pack->intrinsicPriority != PackPriority::Foreground && myState == DownloadManagerState::MandatoryActivity;
    if (isInTheWay || Now() > downloadTimeoutTime) {
        Loader().AbortAssetBundleDownload(manifestName, std::exchange(pack->operation, nullptr)->assetBundleName);
        pack->state = State::None;
    }
    return true;
}

void Packs::EndDownload(Pack& pack) {
    const AssetBundleManager::Operation ended = std::exchange(pack.operation, nullptr);
    if (!ended->error.empty()) {
        pack.state = State::DownloadError;
        ended->status == forbidden ? pack.AddBigError() : pack.AddSmallError();
        retryTime = Now();
        return FinalizeDownloadError(pack, ended->error);
    }
    pack.assetBundle = ended->assetBundle;
    pack.state = State::Downloaded;
    newContentDownloaded = true;
    if (serverSynchRequestTime < 0) serverSynchRequestTime = Now();
    FinalizeDownloadSuccess(pack);
    if (!pack.managed) OnUnmanagedBundleReady(pack);
}

bool Packs::BeginDownload() {
    Pack* pack = packs.GetNextPackToDownloadFromNet();
    if (!pack) return false;
    if (!HasPassed(retryTime, untilRetry) || Device::Network() == Reachability::None) return true;
    ChangeStateFor(*pack);
    pack->operation = Loader().PreLoadAssetBundle(manifestName, pack->packageName);
    if (!pack->operation) {
        pack->AddBigError();
        retryTime = Now();
        return true;
    }
    pack->state = State::Downloading;
    downloadTimeoutPercentageRef = 0;
    downloadTimeoutTime = Now() + 2 * Patience();
    InitializeDownload(*pack);
    return true;
}

/// What is urgent comes first, then the rest by its priority, and last what failed before: after each part listeners hear.
void Packs::ChangeStateFor(const Pack& next) {
    if (next.intrinsicPriority == PackPriority::Foreground) return SetState(DownloadManagerState::MandatoryActivity);
    const bool isNextPart =
        myState == DownloadManagerState::MandatoryActivity ||
        (lastPackPriority == PackPriority::BackgroundPrimary && next.intrinsicPriority == PackPriority::BackgroundSecondary) ||
        (!isDownloadingPackWithConsecutiveErrors && next.HasConsecutiveErrors());
    if (isNextPart) {
        isDownloadingPackWithConsecutiveErrors = next.HasConsecutiveErrors();
        TellCompleted();
    }
    SetState(DownloadManagerState::Background);
}

bool Packs::UnloadOne() {
    Pack* pack = packs.GetNextPackToUnloadFromRAM(unloadRule, false);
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
    Pack* pack = packs.GetNextPackToDelete();
    if (!pack) return false;
    pack->toBeDeleted = false;
    if (Loader().ClearCachedVersions(manifestName, pack->packageName)) pack->state = State::None;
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

void Packs::TellCompleted() {
    listenerUpdateToDoAtFirstPageChange = true;
    Tell(&IListener::OnCurrentRequestsCompleted, std::exchange(newContentDownloaded, false));
}

void Packs::SynchBundleIdsWithServer() {
    serverSynchRequestTime = -1;
    if (!SynchDownloadedBundlesIdsWithServer) return;
    std::vector<int> ids;
    for (const auto& pack : packs)
        if (!pack->IsMissing() && pack->packageNumericId >= 0) ids.push_back(pack->packageNumericId);
    if (!ids.empty()) OnBundleStatus::Send(ids);
}

void Packs::ApplicationOnLowMemory() {
    if (!HasPassed(lastLowMemoryHandling, afterLowMemory)) return;
    lastLowMemoryHandling = Now();
    if (unloadRule.criteria == UnloadingRules::UnloadingCriteria::Never) return;
    while (Pack* pack = packs.GetNextPackToUnloadFromRAM(unloadRule, true)) Release(*pack);
}
