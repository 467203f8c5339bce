#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "content/packs/BundleListeners.h"
#include "content/packs/BundleState.h"
#include "content/packs/CategorySettings.h"
#include "content/packs/ZODownloader.h"

namespace Corvalen::ZOAssetBundles {

class ZOAssetBundlesOperator;
using ZODownloader::ErrorReason;

/// Which packs a question is about: bits that are added up. One that isn't set leaves out the packs to which it applies.
struct BundleStateFilter {
    enum : unsigned { None = 0, InCache = 1, NotInCache = 2, InRam = 4, NotInRam = 8, NotProcessed = NotInCache | NotInRam, All = 15 };
};
struct BundleDeclarationFilter {
    enum : unsigned {
        None = 0,
        Managed = 2,
        Unmanaged = 4,
        Dependency = 8,  // known only because another pack needs it
        Declared = 16,
        ManagedDeclared = Managed | Declared,
        UnmanagedDeclared = Unmanaged | Declared,
        All = 30
    };
};

/// Decides for one category what is done next, and leaves it to the operator: one thing at a time, the most urgent pack first, and before
/// it what it needs. Requests only note a wish; the next pass acts on it. Packs that fail are tried again, and given up after many failures
/// until somebody asks for them anew. While nothing is wanted, a frame costs next to nothing.
class ZOAssetBundlesWorker {
public:
    using Names = std::vector<std::string>;

    ZOAssetBundlesWorker() = default;
    ZOAssetBundlesWorker(const ZOAssetBundlesWorker& other);  // a clone has the same settings, and begins with nothing
    ZOAssetBundlesWorker& operator=(const ZOAssetBundlesWorker&) = delete;
    virtual ~ZOAssetBundlesWorker() = default;

    int ImportanceLevel = 0;  // whose packs come first when many categories want something
    TestEmulationParameters testEmulationParameters;

    /// Begins with a category: its folder on the server. Until then every request is ignored.
    void Initialize(const std::string& absolutePath, const SetupWebOperationCriteria& criteria = {});
    void Destroy();
    /// One pass; at most one thing is begun.
    void Work();
    /// What is under way goes on; nothing new is begun.
    void SetPause(bool value) { pause = value; }
    bool IsPaused() const { return pause; }

    /// Also for the packs that are declared already, as far as nobody wished something else for them.
    void ConfigureDefaultBehaviours(const DefaultBehaviours& behaviours);

    /// `listener` hears of every pack of the category, through each of the interfaces in BundleListeners.h that it has. Once, however often
    /// it is added.
    template <typename T>
    void AddListener(T* listener) {
        listeners.Add(listener);
    }
    template <typename T>
    void RemoveListener(T* listener) {
        listeners.Remove(listener);
    }

    // What the game has to do with. Names that the category doesn't know are ignored everywhere else. Whoever asks for a managed pack makes
    // assets of it, which go when it leaves memory; another one is only handed over, and may be kept.
    void DeclareBundle(const std::string& name, bool managed = true);
    void DeclareBundles(const Names& names, bool managed = true);

    // What is more urgent comes first; a grade below 0 leaves the grade as it is. With `promoteOnly` nothing ever gets less urgent, and
    // `silentDeclare` declares a name that isn't known yet.
    void SetBundlePriority(const std::string& name, PriorityLayer layer, int grade = -1, bool promoteOnly = false,
                           bool silentDeclare = false);
    void SetBundlesPriority(const Names& names, PriorityLayer layer, int grade = -1, bool promoteOnly = false, bool silentDeclare = false);
    void SetAllBundlesPriority(PriorityLayer layer, int grade = -1, bool promoteOnly = false);
    /// Everything that is in neither list becomes less urgent than both.
    void SetBundlePriorityLists(const Names& high, const Names& standard);

    /// Fetches it, and again after a failure for good; or no longer wants it, while a copy in the cache stays.
    void SetBundleAsDownloadable(const std::string& name, bool downloadable);
    void SetBundlesAsDownloadable(const Names& names, bool downloadable);
    void SetAllBundlesAsDownloadable(bool downloadable) { SetBundlesAsDownloadable(GetDeclaredBundles(), downloadable); }
    /// The next choice then sees the latest priorities.
    void ResetCurrentDownload();
    /// Deletes it from the cache, as soon as no pack there needs it; with `clearAllDependentBundle` those go first.
    void RequestClearBundle(const std::string& name, bool clearAllDependentBundle = false);
    void RequestClearBundles(const Names& names, bool clearAllDependentBundle = false);
    void RequestClearAllBundles() { RequestClearBundles(GetDeclaredBundles()); }

    /// Keeps the pack in memory until the requestor withdraws; calls it at once when the pack is there.
    void RequestLoadBundle(const std::string& name, IBundleRequestor* requestor);
    void RequestLoadBundles(const Names& names, IBundleRequestor* requestor);
    void RequestLoadAllBundles(IBundleRequestor* requestor) { RequestLoadBundles(GetDeclaredBundles(), requestor); }
    void RequestUnloadBundle(const std::string& name, IBundleRequestor* requestor);
    void RequestUnloadBundles(const Names& names, IBundleRequestor* requestor);
    void RequestUnloadAllBundles(IBundleRequestor* requestor) { RequestUnloadBundles(GetDeclaredBundles(), requestor); }
    /// Whoever wants it; only a pack in memory that needs it still holds it.
    void RequestForcedUnloadBundle(const std::string& name);
    void RequestForcedUnloadBundles(const Names& names);
    void RequestForcedUnloadAllBundles() { RequestForcedUnloadBundles(GetDeclaredBundles()); }
    /// In memory without a requestor.
    void SetLoadBundleByDefault(const std::string& name, bool shouldBeLoaded);
    void SetLoadBundlesByDefault(const Names& names, bool shouldBeLoaded);
    void SetLoadAllBundlesByDefault(bool shouldBeLoaded) { SetLoadBundlesByDefault(GetDeclaredBundles(), shouldBeLoaded); }

    // For UnloadingCriteria::OnDemand: until it is changed again, or until there is nothing left to do.
    void EnableOnDemandUnloads(bool value);
    void EnableUnloadsOnDemandOnce();
    /// Lets everything go at once that only waits to leave.
    void FreeMemoryImmediate();

    // Names come in the order in which the packs were declared; a pack that another one needs counts, too.
    bool BundleExists(const std::string& name) const { return bundles.GetBundle(name); }
    Names GetDeclaredBundles() const;
    Names GetCachedBundles() const;
    Names GetInRamBundles() const;
    Names GetBundleDependencies(const std::string& name, bool directOnly = false) const;
    Names GetBundlesByPriority(PriorityLayer layer) const;
    /// Sums of BundleStateFilter and BundleDeclarationFilter.
    Names GetFilteredBundles(unsigned states, unsigned declarations, std::optional<PriorityLayer> layer = {}) const;

    /// The pack and all that it needs.
    bool IsBundleInCache(const std::string& name) const;
    bool IsBundleInRam(const std::string& name) const;
    bool AreAllBundlesInCache(const Names& names) const;  // false for none at all
    bool AreAllBundlesInRam(const Names& names) const;
    bool IsBundleDownloading(const std::string& name) const;
    /// Null while it isn't in memory.
    std::shared_ptr<const Pack> GetBundleLoadedData(const std::string& name) const;

    // 0..1, exactly 1 when done; of several packs the mean.
    float GetDownloadProgress(const std::string& name) const;
    float GetDownloadProgress(const Names& names) const;
    float GetDownloadProgress() const { return GetDownloadProgress(GetDeclaredBundles()); }
    float GetLoadProgress(const std::string& name) const;
    float GetLoadProgress(const Names& names) const;
    float GetLoadProgress() const { return GetLoadProgress(GetDeclaredBundles()); }
    float GetUnloadProgress(const std::string& name) const;
    float GetUnloadProgress(const Names& names) const;
    float GetDeleteProgress(const std::string& name) const;
    float GetDeleteProgress(const Names& names) const;

    /// Not while the server can't be reached and nothing is known of it from earlier: then there is nothing to wait for.
    bool IsWorking() const { return isInitializingManifests || (manifestReady && (hasSomethingToDo || ongoing.isRunning)); }
    bool IsReady() const { return manifestReady; }
    /// Of what is being done, or was done last; High while the server is asked what there is, Low when there is nothing to do.
    PriorityLayer GetCurrentPriorityLayer() const;
    /// The highest layer in which something is still to be done.
    PriorityLayer GetMaxPriorityLayer() const;
    // Something was given up.
    bool HasCompromisedDownloads() const;
    bool HasCompromisedLoads() const;

    // For developers.
    void ForceToWork() { hasSomethingToDo = true; }
    /// With false it only works in the frames that CanWork grants.
    void SetDebugCanWork(bool value) { debugCanWork = value; }
    bool GetDebugCanWork() const { return debugCanWork; }
    void CanWork() { debugWorkThisFrame = !debugCanWork; }

    const std::string& Category() const { return category; }
    const BundleDataHolder& Bundles() const { return bundles; }

protected:
    // What happens; called before the requestors are.
    virtual void OnManifestInitializationStarted() {}
    virtual void OnManifestInitializationCompleted() {}
    /// It is asked for again by itself, and this is called again when that fails, too.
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
    /// It had to leave memory, because the server has another one.
    void OnOperatorBundleOutdated(const std::string& bundle);
    /// It had to leave the disk, because something else needed its room.
    void OnOperatorBundleGaveWay(const std::string& bundle);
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

    void Declare(const std::string& name, bool managed, bool dependencyOnly);
    void RefreshState(AssetBundleState& bundle);
    void ClearErrors(Operation kind, AssetBundleState& bundle);
    void GiveUpDownload(AssetBundleState& bundle);
    void GiveSecondChance();
    void TellLoaded(AssetBundleState& bundle);
    void TellLoadingFailed(AssetBundleState& bundle);
    void TellReleased(const AssetBundleState& bundle);
    void RegisterUnloaded(AssetBundleState& bundle);
    /// Lets it leave memory, unless somebody wants it there.
    void Release(AssetBundleState& bundle, bool clearPropagatedUsage);
    void RemoveCacheUsageFromDependencies(AssetBundleState& bundle);
    void RemoveRamUsageFromDependencies(AssetBundleState& bundle, bool recursive);
    bool MayUnload() const;
    Names NamesOf(const std::function<bool(const AssetBundleState&)>& isWanted) const;
    float Progress(const std::string& name, bool isDone, LowLevelOperationType running) const;
    float Mean(const Names& names, float (ZOAssetBundlesWorker::*of)(const std::string&) const) const;

    std::string category;
    BundleDataHolder bundles;
    BundleListeners listeners;
    DefaultBehaviours defaultBehaviours;
    SetupWebOperationCriteria webCriteria;
    int manifestAttempts = 0;
    double beganAt = 0;  // real time
    bool manifestReady = false, isInitializingManifests = false;
    bool hasSomethingToDo = false;
    bool pause = false;
    bool debugCanWork = true, debugWorkThisFrame = false;
    enum class OnDemandUnloads { Forbidden, Once, Allowed } onDemandUnloads = OnDemandUnloads::Forbidden;
    struct {
        bool isRunning = false;
        std::optional<Operation> kind;            // also of the last one
        AssetBundleState* elected = nullptr;      // whom it is done for
        AssetBundleState* operational = nullptr;  // that one, or something that it needs
        BundlePriority priority;
    } ongoing;
    AssetBundleState* refreshCacheBundle = nullptr;  // its copy in the cache is deleted next
    double lastOperationWithErrorsDoneAt = -100;
    double secondChanceAt = 0;  // real time; 0 while nothing is given up
    double lookAtMemoryAt = 0;  // real time; 0 while no pack waits for the memory to run short
};

}  // namespace Corvalen::ZOAssetBundles
