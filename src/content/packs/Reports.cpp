/*
 * Takes in what the operator reports and turns it into the states of a category's packs. A report
 * on the running operation goes through EndOperation first, which checks that it fits, frees the
 * worker and gives Work a reason to look again. Then the pack's state changes, its errors are
 * counted or cleared, and listeners and requestors are told where it matters to them. The elected
 * pack stays in ongoing after the end, and several handlers still read it there. Reports of a pack
 * that gave way or is outdated leave ongoing alone.
 */
#include <algorithm>

#include "content/packs/Pack.h"
#include "content/packs/ZOAssetBundlesOperator.h"
#include "content/packs/ZOAssetBundlesWorker.h"
#include "engine/data/Log.h"
#include "engine/time/Clocks.h"

// What a category makes of the operator's answers.
namespace Corvalen::ZOAssetBundles {

namespace {

constexpr double untilSecondChance = 120;  // seconds

int PointsFor(ErrorReason reason) {
    switch (reason) {
        case ErrorReason::NetworkError:
        case ErrorReason::Timeout:
        case ErrorReason::IOException: return CumulativeErrors::SmallErrorPoints;
        case ErrorReason::Damaged:  // thrice is no accident, and each time costs the whole pack
        case ErrorReason::IsOffline: return CumulativeErrors::MediumErrorPoints;
        case ErrorReason::InternalError:
        case ErrorReason::InsufficientSpace: return CumulativeErrors::BigErrorPoints;
        case ErrorReason::Aborted: return 0;
    }
    return 0;
}

}  // namespace

// The operational pack is read only while an operation runs, so a report that doesn't fit ends
// here with null and changes nothing; the caller must return then. On a match the caller still has
// to set the pack's new state.
AssetBundleState* ZOAssetBundlesWorker::EndOperation(const char* what, const std::string& bundle) {
    if (!ongoing.isRunning || ongoing.operational->bundleName != bundle) {
        Log::Error(
            "{} for {} -> {} - no match between operator's work and worker \"operationalCandidate\", please contact library owners...",
            what, category, bundle);
        return nullptr;
    }
    ongoing.isRunning = false;
    hasSomethingToDo = true;
    return ongoing.operational;
}

// The manifest

void ZOAssetBundlesWorker::OnOperatorManifestStarted() {
    manifestReady = false;
    isInitializingManifests = true;
    for (const auto& bundle : bundles.GetAllBundles()) bundle->stateComputed = false;
    OnManifestInitializationStarted();
}

void ZOAssetBundlesWorker::OnOperatorManifestCompleted() {
    manifestReady = true;
    isInitializingManifests = false;
    for (size_t i = 0; i < bundles.GetAllBundles().size(); ++i) RefreshState(*bundles.GetAllBundles()[i]);  // which may add more
    hasSomethingToDo = true;
    OnManifestInitializationCompleted();
}

void ZOAssetBundlesWorker::OnOperatorManifestFailed() {
    isInitializingManifests = false;
    // Counted from 0 with maxAttempts at 3, two failures within the time pass silently and the
    // third is reported; a failure after timeoutInSeconds is reported at once.
    const bool isStillPatient =
        ++manifestAttempts < webCriteria.maxAttempts && RealTime::Now() - beganAt <= static_cast<double>(webCriteria.timeoutInSeconds);
    if (!isStillPatient) OnManifestInitializationFailed();
}

// The cache

void ZOAssetBundlesWorker::OnOperatorDownloadCompleted(const std::string& name) {
    AssetBundleState* bundle = EndOperation("Download completed", name);
    if (!bundle) return;
    bundle->storingState = StoringState::InCache;
    bundle->storingErrors = {};
    // Loading errors that stem from the missing file are dropped, or IsEligible could go on
    // refusing the load.
    if (std::exchange(bundle->loadingCompromizedBecauseOfStoring, false)) bundle->loadingErrors = bundle->cacheRefreshErrors = {};
    bundle->usage.reDownloadRequired = false;
    OnNewBundleDownloadSucceeded(name);
    listeners.Tell(&IBundleCacheStateListener::OnBundleDownloaded, name);
}

void ZOAssetBundlesWorker::OnOperatorDownloadFailed(const std::string& name, ErrorReason reason) {
    AssetBundleState* bundle = EndOperation("Download failed", name);
    if (!bundle) return;
    bundle->storingState = StoringState::NotPresent;
    // A full disk is no fault of the pack: it is tried again for ever, with some time in between.
    if (reason != ErrorReason::IOException || !bundle->storingErrors.HasConsecutiveErrors()) bundle->storingErrors.Add(PointsFor(reason));
    AssetBundleState* elected = ongoing.elected;
    // The elected pack is the one that was wanted, and this one may be just a dependency on the
    // way to it; the wanted one then bears a small share of the failure.
    if (elected != bundle) elected->storingErrors.Add(CumulativeErrors::SmallErrorPoints);
    if (!bundle->storingErrors.IsCompromised()) return;
    Log::Warning("The content pack {}/{} is given up: {}.", category, name, Name(reason));
    GiveUpDownload(*bundle);
    if (elected != bundle) GiveUpDownload(*elected);
}

// Each pack given up moves the one timer to 120 seconds from now: after failures at 0 and 100
// seconds, both get their second chance at 220. A pack that is wanted in memory is reported as a
// loading failure too, since no load can begin that would report it.
void ZOAssetBundlesWorker::GiveUpDownload(AssetBundleState& bundle) {
    bundle.CompromiseStoring();
    secondChanceAt = RealTime::Now() + untilSecondChance;
    OnNewBundleDownloadFailed(bundle.bundleName);
    listeners.Tell(&IBundleCacheStateListener::OnBundleDownloadFailed, bundle.bundleName);
    if (bundle.usage.ShouldBeInRam() && bundle.loadingState != LoadingState::InRam) TellLoadingFailed(bundle);
}

void ZOAssetBundlesWorker::GiveSecondChance() {
    secondChanceAt = 0;
    // This flag tells a pack that gave way from one whose download failed; both are compromised.
    for (const auto& bundle : bundles.GetAllBundles())
        if (bundle->storingErrors.IsCompromised() && !bundle->gaveWay) ClearErrors(Operation::Download, *bundle);
    hasSomethingToDo = true;
}

void ZOAssetBundlesWorker::OnOperatorDownloadAborted(const std::string& name) {
    AssetBundleState* bundle = EndOperation("Abort download failed", name);
    if (!bundle) return;
    bundle->storingState = StoringState::NotPresent;
    RemoveCacheUsageFromDependencies(*bundle);
    if (ongoing.elected != bundle) RemoveCacheUsageFromDependencies(*ongoing.elected);
}

void ZOAssetBundlesWorker::OnOperatorClearAssetBundleCompleted(const std::string& name) {
    AssetBundleState* bundle = EndOperation("Clear bundle completed", name);
    if (!bundle) return;
    bundle->storingState = StoringState::NotPresent;
    RemoveCacheUsageFromDependencies(*bundle);
    listeners.Tell(&IBundleCacheStateListener::OnBundleCleared, name);
}

void ZOAssetBundlesWorker::OnOperatorClearAssetBundleFailed(const std::string& name) {
    AssetBundleState* bundle = EndOperation("Clear bundle failed", name);
    if (!bundle) return;
    bundle->storingState = StoringState::InCache;
    listeners.Tell(&IBundleCacheStateListener::OnBundleClearFailed, name);
}

void ZOAssetBundlesWorker::OnOperatorBundleGaveWay(const std::string& name) {
    AssetBundleState* bundle = bundles.GetBundle(name);
    if (!bundle || bundle->storingState != StoringState::InCache) return;
    bundle->storingState = StoringState::NotPresent;
    bundle->CompromiseStoring();  // or it would come back at once, and push out the next one
    bundle->gaveWay = true;
}

// When A and B both need C and A goes, C stays for B; when B goes too, the list is empty and C, if
// it is nothing but a dependency, is to be deleted.
void ZOAssetBundlesWorker::RemoveCacheUsageFromDependencies(AssetBundleState& bundle) {
    for (AssetBundleState* needed : bundle.dependencies) {
        std::erase(needed->usage.cacheDependentBundles, &bundle);
        if (needed->dependencyOnly && needed->usage.cacheDependentBundles.empty()) needed->usage.SetShouldBeDeleted(true);
    }
}

// Memory

void ZOAssetBundlesWorker::OnOperatorLoadAssetBundleCompleted(const std::string& name, const std::shared_ptr<const Pack>& pack) {
    AssetBundleState* bundle = EndOperation("Load completed", name);
    if (!bundle) return;
    bundle->loadingState = LoadingState::InRam;
    bundle->loadingErrors = bundle->cacheRefreshErrors = {};
    bundle->loadedData = pack;
    TellLoaded(*bundle);
    Work();  // the next pack needn't wait for a frame: a course has some
}

void ZOAssetBundlesWorker::OnOperatorLoadAssetBundleFailed(const std::string& name) {
    AssetBundleState* bundle = EndOperation("Load failed", name);
    if (!bundle) return;
    // A pack that was waiting to be unloaded still has its data when it is loaded anew, so a
    // failure just leaves it in memory.
    bundle->loadingState = bundle->loadedData ? LoadingState::InRam : LoadingState::NotLoaded;
    const bool wasFetchedOften = bundle->cacheRefreshErrors.HasConsecutiveErrors();
    bundle->loadingErrors.Add(wasFetchedOften ? CumulativeErrors::MediumErrorPoints : CumulativeErrors::SmallErrorPoints);
    if (bundle->loadingErrors.IsCompromised()) return TellLoadingFailed(*bundle);
    // Either the load is simply tried again, or fresh copies have failed to help, and then only
    // the load's own errors go on counting, in bigger steps.
    if (!bundle->loadingErrors.HasConsecutiveErrors() || wasFetchedOften) return;
    // Perhaps the copy in the cache is damaged.
    bundle->usage.reDownloadRequired = true;
    if (ongoing.elected != bundle) bundle->usage.AddPriorityModifier(ongoing.elected->priority);
    // Work takes this up before the usual operations and deletes the copy, so that a download can
    // bring a new one.
    refreshCacheBundle = bundle;
    bundle->cacheRefreshErrors.Add(CumulativeErrors::SmallErrorPoints);
}

void ZOAssetBundlesWorker::OnOperatorLoadAssetBundleAborted(const std::string& name) {
    if (AssetBundleState* bundle = EndOperation("Abort load failed", name)) RegisterUnloaded(*bundle);
}

// Listeners heard of the release when Release set WaitForUnloading, so only the data goes now.
void ZOAssetBundlesWorker::OnOperatorUnloadAssetBundleCompleted(const std::string& name) {
    if (AssetBundleState* bundle = EndOperation("Unload completed", name)) RegisterUnloaded(*bundle);
}

// The release was announced before the unload began, so the pack has to be announced as loaded
// again; its data was kept till now.
void ZOAssetBundlesWorker::OnOperatorUnloadAssetBundleAborted(const std::string& name) {
    AssetBundleState* bundle = EndOperation("Abort unload failed", name);
    if (!bundle) return;
    bundle->loadingState = LoadingState::InRam;
    TellLoaded(*bundle);
}

void ZOAssetBundlesWorker::OnOperatorBundleOutdated(const std::string& name) {
    AssetBundleState* bundle = bundles.GetBundle(name);
    if (!bundle || !bundle->loadedData) return;
    // In the other states with data the release has been announced already.
    if (bundle->loadingState == LoadingState::InRam) TellReleased(*bundle);
    RegisterUnloaded(*bundle);
}

void ZOAssetBundlesWorker::TellLoaded(AssetBundleState& bundle) {
    const std::string& name = bundle.bundleName;
    // A shared hold of its own, so that the data outlives a release from within one of the calls
    // below.
    const std::shared_ptr<const Pack> pack = bundle.loadedData;
    OnBundleLoadInRamSucceeded(name);
    const std::vector<Ref<IBundleRequestor>> requestors = bundle.usage.useRequests;  // they may withdraw now
    // A requestor may be gone, or may have withdrawn during an earlier call; both are passed over.
    for (const Ref<IBundleRequestor>& requestor : requestors)
        if (requestor && bundle.usage.HasRequestor(requestor.Get())) requestor->OnRequestedBundleLoaded(name, pack);
    if (!bundle.managed)
        listeners.Tell(&ILoadUnmanagedBundleListener::OnUnmanagedBundleLoaded, name, pack);
    else if (const std::vector<std::string> scenes = pack->ScenePaths(); !scenes.empty())
        listeners.Tell(&ILoadSceneBundleListener::OnSceneBundleLoaded, name, scenes);
    else
        listeners.Tell(&ILoadManagedContentBundleListener::OnManagedContentBundleLoaded, name, pack);
}

void ZOAssetBundlesWorker::TellLoadingFailed(AssetBundleState& bundle) {
    const std::string& name = bundle.bundleName;
    OnBundleLoadInRamFailed(name);
    const std::vector<Ref<IBundleRequestor>> requestors = bundle.usage.useRequests;
    for (const Ref<IBundleRequestor>& requestor : requestors)
        if (requestor && bundle.usage.HasRequestor(requestor.Get())) requestor->OnRequestedBundleLoadingFailed(name);
    listeners.Tell(&ILoadBundleErrorListener::OnBundleLoadingError, name);
}

void ZOAssetBundlesWorker::TellReleased(const AssetBundleState& bundle) {
    OnBundleUnloadFromRam(bundle.bundleName);
    listeners.Tell(&IUnloadBundleListener::OnBundleUnloaded, bundle.bundleName);
}

// Drops the worker's hold on the data; others who still share the pack keep it alive. The marks on
// its dependencies go as well, so that these no longer count as needed by it.
void ZOAssetBundlesWorker::RegisterUnloaded(AssetBundleState& bundle) {
    bundle.loadingState = LoadingState::NotLoaded;
    bundle.loadedData.reset();
    RemoveRamUsageFromDependencies(bundle, true);
}

// Unloading has two steps: here a loaded pack is only marked and announced as released, and its
// data stays until ResolvePendingUnload. A load under way is aborted instead. In other states only
// the marks on dependencies are cleared, if that is asked for.
void ZOAssetBundlesWorker::Release(AssetBundleState& bundle, bool clearPropagatedUsage) {
    if (bundle.usage.ShouldBeInRam()) return;
    ZOAssetBundlesOperator& packs = *ZOAssetBundlesOperator::Instance();
    if (bundle.loadingState == LoadingState::InRam) {
        bundle.loadingState = LoadingState::WaitForUnloading;
        hasSomethingToDo = true;
        TellReleased(bundle);
    } else if (packs.IsInProgress(LowLevelOperationType::BundleLoad, category, bundle.bundleName)) {
        packs.Abort(LowLevelOperationType::BundleLoad, category, bundle.bundleName);
    } else if (clearPropagatedUsage) {
        RemoveRamUsageFromDependencies(bundle, true);
    }
}

// Recursion goes on only through packs that are neither loaded nor wanted; a loaded one keeps its
// marks until RegisterUnloaded. With A needing B and B needing C, dropping A clears its mark on B
// and, if B is not loaded or wanted otherwise, B's mark on C. Packs that need each other come to
// an end, as wasThere is false once a mark is erased.
void ZOAssetBundlesWorker::RemoveRamUsageFromDependencies(AssetBundleState& bundle, bool recursive) {
    for (AssetBundleState* needed : bundle.dependencies) {
        const bool wasThere = std::erase(needed->usage.ramDependentBundles, &bundle) > 0;
        if (wasThere && recursive && needed->loadingState == LoadingState::NotLoaded && !needed->usage.ShouldBeInRam())
            RemoveRamUsageFromDependencies(*needed, true);
    }
}

}  // namespace Corvalen::ZOAssetBundles
