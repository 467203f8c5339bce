#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "content/packs/BundleState.h"
#include "content/packs/ZODownloader.h"

namespace Corvalen::ZOAssetBundles {

class ZOAssetBundlesOperator;
using ZODownloader::ErrorReason;

/// When packs that nobody wants any more leave memory.
enum class UnloadingCriteria { Always, OnDemand, Never };

/// Decides for one category what is done next, and leaves it to the operator: one thing at a time, the most urgent pack first, and before
/// it what it needs. Requests only note a wish; the next pass acts on it. Packs that fail are tried again, and given up after many failures
/// until somebody asks for them anew. While nothing is wanted, a frame costs next to nothing.
class ZOAssetBundlesWorker {
public:
    using Names = std::vector<std::string>;

    ZOAssetBundlesWorker() = default;
    ZOAssetBundlesWorker(const ZOAssetBundlesWorker&) {}  // a clone begins with nothing
    ZOAssetBundlesWorker& operator=(const ZOAssetBundlesWorker&) = delete;
    virtual ~ZOAssetBundlesWorker() = default;

    int ImportanceLevel = 0;  // whose packs come first when many categories want something
    UnloadingCriteria unloadingCriteria = UnloadingCriteria::Always;

    /// Begins with a category: its folder on the server. Until then every request is ignored.
    void Initialize(const std::string& absolutePath);
    void Destroy();
    /// One pass; at most one thing is begun.
    void Work();

    // What the game has to do with. Names that the category doesn't know are ignored.
    void DeclareBundle(const std::string& name);
    void DeclareBundles(const Names& names);
    void SetBundlePriority(const std::string& name, PriorityLayer layer, int grade = -1, bool promoteOnly = false);
    void SetBundlesPriority(const Names& names, PriorityLayer layer, int grade = -1, bool promoteOnly = false);
    void SetAllBundlesPriority(PriorityLayer layer, int grade = -1, bool promoteOnly = false);

    /// Fetches it, and again after a failure for good; or no longer wants it, while a copy in the cache stays.
    void SetBundleAsDownloadable(const std::string& name, bool downloadable);
    void SetBundlesAsDownloadable(const Names& names, bool downloadable);
    void SetAllBundlesAsDownloadable(bool downloadable);
    /// The next choice then sees the latest priorities.
    void ResetCurrentDownload();
    void RequestClearBundle(const std::string& name, bool deleteAllDependentBundlesFirst);

    /// Keeps the pack in memory until the requestor withdraws; calls it at once when the pack is there.
    void RequestLoadBundle(const std::string& name, IBundleRequestor* requestor);
    void RequestLoadBundles(const Names& names, IBundleRequestor* requestor);
    void RequestUnloadBundle(const std::string& name, IBundleRequestor* requestor);
    void RequestUnloadBundles(const Names& names, IBundleRequestor* requestor);
    void RequestForcedUnloadBundle(const std::string& name);
    void SetLoadBundleByDefault(const std::string& name, bool shouldBeLoaded);
    void EnableUnloadsOnDemandOnce();
    /// Lets everything go at once that only waits to leave.
    void FreeMemoryImmediate();

    bool BundleExists(const std::string& name) const { return bundles.GetBundle(name); }
    Names GetDeclaredBundles() const;
    Names GetBundleDependencies(const std::string& name) const;
    /// The pack and all that it needs.
    bool IsBundleInCache(const std::string& name) const;
    bool IsBundleInRam(const std::string& name) const;
    bool AreAllBundlesInCache(const Names& names) const;  // false for none at all
    bool AreAllBundlesInRam(const Names& names) const;
    bool IsBundleDownloading(const std::string& name) const;
    std::shared_ptr<const Pack> GetBundleLoadedData(const std::string& name) const;
    float GetDownloadProgress(const std::string& name) const;  // 0..1, exactly 1 when done
    float GetDownloadProgress(const Names& names) const;
    float GetLoadProgress(const std::string& name) const;
    float GetLoadProgress(const Names& names) const;

    bool IsWorking() const { return hasSomethingToDo || ongoing.isRunning || isInitializingManifests; }
    bool IsReady() const { return manifestReady; }
    /// The highest layer in which something is still to be done.
    PriorityLayer GetMaxPriorityLayer() const;
    bool HasCompromisedDownloads() const;
    const std::string& Category() const { return category; }
    const BundleDataHolder& Bundles() const { return bundles; }

protected:
    // What happens; called before the requestors are.
    virtual void OnManifestInitializationStarted() {}
    virtual void OnManifestInitializationCompleted() {}
    /// It is asked for again by itself.
    virtual void OnManifestInitializationFailed() {}
    virtual void OnNewBundleDownloadSucceeded(const std::string& /*bundle*/) {}
    virtual void OnNewBundleDownloadFailed(const std::string& /*bundle*/) {}  // for good
    virtual void OnBundleLoadInRamSucceeded(const std::string& /*bundle*/) {}
    virtual void OnBundleLoadInRamFailed(const std::string& /*bundle*/) {}  // for good
    virtual void OnBundleUnloadFromRam(const std::string& /*bundle*/) {}
    virtual void OnCurrentWorkDone() {}

private:
    friend class ZOAssetBundlesOperator;

    enum class Operation { Download, Load, Unload, Delete, ResolvePendingUnload };
    enum class CandidateEvaluationResult { Found, FoundWithErrors, NotFound, Excluded };
    using Chain = std::vector<AssetBundleState*>;

    // The operator's answers.
    void OnOperatorManifestStarted();
    void OnOperatorManifestCompleted();
    void OnOperatorManifestFailed();
    void OnOperatorDownloadCompleted(const std::string& bundle);
    void OnOperatorDownloadFailed(const std::string& bundle, ErrorReason reason);
    void OnOperatorDownloadAborted(const std::string& bundle);
    void OnOperatorLoadAssetBundleCompleted(const std::string& bundle, const std::shared_ptr<const Pack>& pack);
    void OnOperatorLoadAssetBundleFailed(const std::string& bundle);
    void OnOperatorLoadAssetBundleAborted(const std::string& bundle);
    void OnOperatorUnloadAssetBundleCompleted(const std::string& bundle);
    void OnOperatorUnloadAssetBundleAborted(const std::string& bundle);
    void OnOperatorClearAssetBundleCompleted(const std::string& bundle);
    void OnOperatorClearAssetBundleFailed(const std::string& bundle);
    /// The pack that was worked on; null, and an error in the log, when the answer is about another one.
    AssetBundleState* EndOperation(const char* what, const std::string& bundle);

    // The choice of what is done next.
    CandidateEvaluationResult EvaluateNextOperation(Operation kind, AssetBundleState* given = nullptr);
    AssetBundleState* BestCandidate(Operation kind, const Chain& excluded) const;
    /// Down to the first pack that has to come before the others; null when one stands in the way, which is then `blocking`.
    AssetBundleState* WalkDependencies(Operation kind, AssetBundleState& elected, const Chain& excluded, Chain& chain,
                                       AssetBundleState*& blocking);
    void UndoWalk(Operation kind, const AssetBundleState& elected, AssetBundleState& blocking, const Chain& chain);
    CandidateEvaluationResult BeginOperation(Operation kind, AssetBundleState& elected, AssetBundleState& operational);
    void Execute(Operation kind, AssetBundleState& bundle);
    static bool IsEligible(Operation kind, const AssetBundleState& bundle);
    static bool IsFeasible(Operation kind, const AssetBundleState& bundle);
    static bool IsBetter(Operation kind, const AssetBundleState& bundle, const AssetBundleState& best);

    void Declare(const std::string& name, bool dependencyOnly);
    void RefreshState(AssetBundleState& bundle);
    void ClearErrors(Operation kind, AssetBundleState& bundle);
    void SetAsDownloadable(AssetBundleState& bundle, bool downloadable);
    void GiveUpDownload(AssetBundleState& bundle);
    void TellLoaded(AssetBundleState& bundle);
    void TellLoadingFailed(AssetBundleState& bundle);
    void RegisterUnloaded(AssetBundleState& bundle);
    /// Lets it leave memory, unless somebody wants it there.
    void Release(AssetBundleState& bundle, bool clearPropagatedUsage);
    void RemoveCacheUsageFromDependencies(AssetBundleState& bundle);
    void RemoveRamUsageFromDependencies(AssetBundleState& bundle, bool recursive);
    bool MayUnload() const;
    float Progress(const Names& names, float (ZOAssetBundlesWorker::*of)(const std::string&) const) const;

    std::string category;
    BundleDataHolder bundles;
    bool manifestReady = false, isInitializingManifests = false;
    bool hasSomethingToDo = false;
    bool unloadsAreAskedFor = false;
    struct {
        bool isRunning = false;
        std::optional<Operation> kind;            // also of the last one
        AssetBundleState* elected = nullptr;      // whom it is done for
        AssetBundleState* operational = nullptr;  // that one, or something that it needs
        BundlePriority priority;
    } ongoing;
    AssetBundleState* refreshCacheBundle = nullptr;  // its copy in the cache is deleted next
    double lastOperationWithErrorsDoneAt = -100;
};

}  // namespace Corvalen::ZOAssetBundles
