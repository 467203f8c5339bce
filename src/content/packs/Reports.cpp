#include <algorithm>

#include "content/packs/ZOAssetBundlesOperator.h"
#include "content/packs/ZOAssetBundlesWorker.h"
#include "engine/data/Log.h"

// What a category makes of the operator's answers.
namespace Corvalen::ZOAssetBundles {

namespace {

int PointsFor(ErrorReason reason) {
    switch (reason) {
        case ErrorReason::NetworkError:
        case ErrorReason::Timeout:
        case ErrorReason::IOException: return CumulativeErrors::SmallErrorPoints;
        case ErrorReason::IsOffline: return CumulativeErrors::MediumErrorPoints;
        case ErrorReason::InternalError:
        case ErrorReason::InsufficientSpace: return CumulativeErrors::BigErrorPoints;
        case ErrorReason::Aborted: return 0;
    }
    return 0;
}

}  // namespace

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
    OnManifestInitializationFailed();
}

// The cache

void ZOAssetBundlesWorker::OnOperatorDownloadCompleted(const std::string& name) {
    AssetBundleState* bundle = EndOperation("Download completed", name);
    if (!bundle) return;
    bundle->storingState = StoringState::InCache;
    bundle->storingErrors = {};
    if (std::exchange(bundle->loadingCompromizedBecauseOfStoring, false)) bundle->loadingErrors = bundle->cacheRefreshErrors = {};
    bundle->usage.reDownloadRequired = false;
    OnNewBundleDownloadSucceeded(name);
}

void ZOAssetBundlesWorker::OnOperatorDownloadFailed(const std::string& name, ErrorReason reason) {
    AssetBundleState* bundle = EndOperation("Download failed", name);
    if (!bundle) return;
    bundle->storingState = StoringState::NotPresent;
    // A full disk is no fault of the pack: it is tried again for ever, with some time in between.
    if (reason != ErrorReason::IOException || !bundle->storingErrors.HasConsecutiveErrors()) bundle->storingErrors.Add(PointsFor(reason));
    AssetBundleState* elected = ongoing.elected;
    if (elected != bundle) elected->storingErrors.Add(CumulativeErrors::SmallErrorPoints);
    if (!bundle->storingErrors.IsCompromised()) return;
    Log::Warning("The content pack {}/{} is given up: reason {}.", category, name, reason);
    GiveUpDownload(*bundle);
    if (elected != bundle) GiveUpDownload(*elected);
}

void ZOAssetBundlesWorker::GiveUpDownload(AssetBundleState& bundle) {
    bundle.storingErrors.Compromise();
    bundle.loadingErrors.Compromise();
    bundle.loadingCompromizedBecauseOfStoring = true;
    OnNewBundleDownloadFailed(bundle.bundleName);
    if (bundle.usage.ShouldBeInRam() && bundle.loadingState != LoadingState::InRam) TellLoadingFailed(bundle);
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
}

void ZOAssetBundlesWorker::OnOperatorClearAssetBundleFailed(const std::string& name) {
    if (AssetBundleState* bundle = EndOperation("Clear bundle failed", name)) bundle->storingState = StoringState::InCache;
}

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
}

void ZOAssetBundlesWorker::OnOperatorLoadAssetBundleFailed(const std::string& name) {
    AssetBundleState* bundle = EndOperation("Load failed", name);
    if (!bundle) return;
    bundle->loadingState = bundle->loadedData ? LoadingState::InRam : LoadingState::NotLoaded;
    const bool wasFetchedOften = bundle->cacheRefreshErrors.HasConsecutiveErrors();
    bundle->loadingErrors.Add(wasFetchedOften ? CumulativeErrors::MediumErrorPoints : CumulativeErrors::SmallErrorPoints);
    if (bundle->loadingErrors.IsCompromised()) return TellLoadingFailed(*bundle);
    if (!bundle->loadingErrors.HasConsecutiveErrors() || wasFetchedOften) return;
    // Perhaps the copy in the cache is damaged.
    bundle->usage.reDownloadRequired = true;
    if (ongoing.elected != bundle) bundle->usage.AddPriorityModifier(ongoing.elected->priority);
    refreshCacheBundle = bundle;
    bundle->cacheRefreshErrors.Add(CumulativeErrors::SmallErrorPoints);
}

void ZOAssetBundlesWorker::OnOperatorLoadAssetBundleAborted(const std::string& name) {
    if (AssetBundleState* bundle = EndOperation("Abort load failed", name)) RegisterUnloaded(*bundle);
}

void ZOAssetBundlesWorker::OnOperatorUnloadAssetBundleCompleted(const std::string& name) {
    if (AssetBundleState* bundle = EndOperation("Unload completed", name)) RegisterUnloaded(*bundle);
}

void ZOAssetBundlesWorker::OnOperatorUnloadAssetBundleAborted(const std::string& name) {
    AssetBundleState* bundle = EndOperation("Abort unload failed", name);
    if (!bundle) return;
    bundle->loadingState = LoadingState::InRam;
    TellLoaded(*bundle);
}

void ZOAssetBundlesWorker::TellLoaded(AssetBundleState& bundle) {
    OnBundleLoadInRamSucceeded(bundle.bundleName);
    const std::vector<IBundleRequestor*> requestors = bundle.usage.useRequests;  // they may withdraw now
    for (IBundleRequestor* requestor : requestors)
        if (std::ranges::find(bundle.usage.useRequests, requestor) != bundle.usage.useRequests.end())
            requestor->OnRequestedBundleLoaded(bundle.bundleName, bundle.loadedData);
}

void ZOAssetBundlesWorker::TellLoadingFailed(AssetBundleState& bundle) {
    OnBundleLoadInRamFailed(bundle.bundleName);
    const std::vector<IBundleRequestor*> requestors = bundle.usage.useRequests;
    for (IBundleRequestor* requestor : requestors)
        if (std::ranges::find(bundle.usage.useRequests, requestor) != bundle.usage.useRequests.end())
            requestor->OnRequestedBundleLoadingFailed(bundle.bundleName);
}

void ZOAssetBundlesWorker::RegisterUnloaded(AssetBundleState& bundle) {
    bundle.loadingState = LoadingState::NotLoaded;
    bundle.loadedData.reset();
    RemoveRamUsageFromDependencies(bundle, true);
}

void ZOAssetBundlesWorker::Release(AssetBundleState& bundle, bool clearPropagatedUsage) {
    if (bundle.usage.ShouldBeInRam()) return;
    ZOAssetBundlesOperator& packs = *ZOAssetBundlesOperator::Instance();
    if (bundle.loadingState == LoadingState::InRam) {
        bundle.loadingState = LoadingState::WaitForUnloading;
        hasSomethingToDo = true;
        OnBundleUnloadFromRam(bundle.bundleName);
    } else if (packs.IsInProgress(LowLevelOperationType::BundleLoad, category, bundle.bundleName)) {
        packs.Abort(LowLevelOperationType::BundleLoad, category, bundle.bundleName);
    } else if (clearPropagatedUsage) {
        RemoveRamUsageFromDependencies(bundle, true);
    }
}

void ZOAssetBundlesWorker::RemoveRamUsageFromDependencies(AssetBundleState& bundle, bool recursive) {
    for (AssetBundleState* needed : bundle.dependencies) {
        const bool wasThere = std::erase(needed->usage.ramDependentBundles, &bundle) > 0;
        if (wasThere && recursive && needed->loadingState == LoadingState::NotLoaded && !needed->usage.ShouldBeInRam())
            RemoveRamUsageFromDependencies(*needed, true);
    }
}

}  // namespace Corvalen::ZOAssetBundles
