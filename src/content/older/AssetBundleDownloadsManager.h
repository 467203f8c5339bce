#pragma once

#include <memory>
#include <string>
#include <vector>

#include "content/downloads/PackAssets.h"
#include "content/older/AssetBundleManager.h"
#include "engine/data/Enumeration.h"

class UIObject;

/// The older way to have content packs: one manifest, and one thing done at a time. It stands still until somebody calls
/// ResumeAssetBundles. The game's own packs go through ZOAssetBundlesManager.
///
/// A manager of one's own derives from it and takes part in the steps of its packs.
class AssetBundleDownloadsManager : public Manager<AssetBundleDownloadsManager> {
public:
    using Names = std::vector<std::string>;

    enum class PackPriority { NotDefined, BackgroundSecondary, BackgroundPrimary, Foreground };
    enum class DownloadManagerState { Paused, Idle, Background, MandatoryActivity };
    enum class GettingCriteria { Always, Never, OnDemand };
    enum class UnloadingCriteria { Always, IfOld, IfFull, IfFullAndOld, IfExceedMemoryBudget, Never };
    /// Downloaded: open, but not read. Unloading: nobody wants it in memory, where it still is.
    enum class State { None, Downloading, DownloadError, Downloaded, Cached, LoadingFromCache, Loading, Loaded, Unloading };

    /// A pack that was declared.
    struct AssetBundlePackState {
        std::string packageName;
        int packageNumericId = -1;  // for the server
        bool managed = true;
        bool isNew = false;  // it wasn't on this device when the game started
        State state = State::None;
        PackPriority intrinsicPriority = PackPriority::Foreground;
        bool loadInRam = false, loadFromCache = false, download = false, toBeDeleted = false;
        int timesLoaded = 0;
        int consecutiveErrorsCounter = 0;  // in points; with the most of them the pack is left alone until it is declared again
        int maxConsecutiveErrorsPoints = 1000, smallErrorPoints = 1, bigErrorPoints = 100;
        double lastUsageTime = 0;
        AssetBundles::AssetBundleManager::Operation operation;
        AssetBundles::Bundle assetBundle;
        std::shared_ptr<PackAssets> assets;

        /// With `most` below 1 it is never left alone.
        void SetCustomErrorPointsCriteria(int most, int small, int big);
        void AddSmallError() { consecutiveErrorsCounter += smallErrorPoints; }
        void AddBigError() { consecutiveErrorsCounter += bigErrorPoints; }
        bool HasConsecutiveErrors() const { return consecutiveErrorsCounter > 0; }
        bool IsCompromized() const;
        /// What is being read comes first, what is there last.
        PackPriority GetPackPriority() const;
    };

    /// Those with a higher priority hear first.
    class IListener {
    public:
        virtual ~IListener() = default;
        virtual int GetPriority() const { return 0; }
        virtual void OnRequestReceived() {}
        virtual void OnPackageDownloadStarted(const std::string& /*pack*/) {}
        virtual void OnPackageDownloadEnded(const std::string& /*pack*/, const std::string& /*error*/) {}  // empty when all is well
        virtual void OnPackageLoadFromCacheStarted(const std::string& /*pack*/) {}
        virtual void OnPackageLoadFromCacheEnded(const std::string& /*pack*/) {}
        virtual void OnPackageLoadInRAMStarted(const std::string& /*pack*/) {}
        virtual void OnPackageLoadInRAMEnded(const std::string& /*pack*/) {}
        virtual void OnPackageUnloadFromRAM(const std::string& /*pack*/) {}
        virtual void OnCurrentRequestsCompleted(bool /*newContentDownloaded*/) {}
        /// The player is between two pages: what is shown may change now.
        virtual void OnUpdateContentAllowed() {}
    };

    /// Always: for every new pack. OnDemand: when it is asked for.
    struct LoadingRules {
        GettingCriteria downloadingCriteria = GettingCriteria::Always, gettingFromCacheCriteria = GettingCriteria::Always,
                        loadingCriteria = GettingCriteria::Always;
    };
    /// Below 0 a limit counts as not set.
    struct UnloadingRules {
        UnloadingCriteria criteria = UnloadingCriteria::Always;
        float oldTime = -1;         // seconds without use
        float fullPercentage = -1;  // 0..1 of all packs
        int fullAbsolutePackageNumber = -1;
        int ramBudget = -1;  // megabytes
    };

    std::string manifestName;  // empty: that of the platform
    bool fakePause = false;    // of this one alone
    bool EnableAssetBundles = true, CanInitializeManager = true, SynchDownloadedBundlesIdsWithServer = true;
    float MaxTimeBeforeServerSynch = 2;                         // seconds
    float timeBeforeUnloads = 2, minTimeBetweenUnloads = 0.3f;  // seconds
    LoadingRules loadRule;
    UnloadingRules unloadRule;

    Event<DownloadManagerState, DownloadManagerState> OnDownloadStateChanged;  // new and old one

    void Subscribe(IListener* listener);
    void Unsubscribe(const IListener* listener);
    bool IsSubscribed(const IListener* listener) const;

    /// An unmanaged pack is only opened, see GetUnmanagedAssetBundle. Asking again lets one that had failed too often try anew.
    void DeclareBundles(const Names& names, bool managed);
    /// Listeners hear, as after a request, once everything that was declared before is there.
    void SetNoNewRequests();
    void SetRequestsPriority(const Names& foreground, const Names& backgroundPrimary, bool promoteOnly);
    void SetRequestAsDownloadable(const std::string& name, bool value) { SetRequestsAsDownloadable({name}, value); }
    void SetRequestAsGettableFromCache(const std::string& name, bool value) { SetRequestsAsGettableFromCache({name}, value); }
    void SetRequestLoadInRam(const std::string& name, bool wanted) { SetRequestsLoadInRam({name}, wanted); }
    void DeleteRequestCache(const std::string& name) { DeleteRequestsCache({name}); }
    void SetRequestsAsDownloadable(const Names& names, bool value);
    void SetRequestsAsGettableFromCache(const Names& names, bool value);
    void SetRequestsLoadInRam(const Names& names, bool wanted);
    void SetAllRequestsLoadInRam(bool wanted);
    void DeleteRequestsCache(const Names& names);
    /// The server is asked again what there is.
    void InvalidateManifest();

    static void PauseAssetBundles() { pause = true; }
    static void ResumeAssetBundles() { pause = false; }
    static bool AreAssetBundlesPaused() { return pause; }
    /// While somebody wants it, listeners may change what is shown at any time, not only between two pages.
    void SetUpdateListenersImmediately(bool value);
    void DisableAllUpdateListenersImmediately() { updateListenersImmediately = 0; }
    /// Now, if anything is new.
    void UpdateListenersImmediately() { UpdateListeners(); }
    void OnConnectionAcquired() { RecomputeState(); }

    DownloadManagerState GetState() const;
    float GetMandatoryPercentage() const { return mandatoryDownloadPerc; }  // 0..1 of what is new and urgent
    bool GetMandatoryNewDownloadsToDo() const { return mandatoryNewDownloadsToDo; }
    bool HasTimeouted() const { return timeouted; }
    bool GetMightHaveSomethingToDo() const { return mightHaveSomethingToDo; }
    bool IsAssetBundleManagerInitialized() const;
    bool HasAssetBundles() const { return !packs.empty(); }
    int GetAssetBundlePacksCount() const { return static_cast<int>(packs.size()); }
    Names GetAllAssetBundleNames() const;
    State GetRequestCurrentState(const std::string& name) const;
    bool GetIsRequestInCache(const std::string& name) const { return GetRequestCurrentState(name) >= State::Downloaded; }
    bool GetIsRequestInRam(const std::string& name) const { return GetRequestCurrentState(name) == State::Loaded; }
    bool GetAreRequestsInRam(const Names& names) const;
    bool GetIsRequestDownloading(const std::string& name) const { return GetRequestCurrentState(name) == State::Downloading; }
    /// Open or in memory, or with `checkCached` on this device at all.
    bool GetIsPackDownLoaded(const std::string& name, bool checkCached) const;
    bool GetHasDownloadsToDo() const;
    bool GetHasLoadingToDo(bool countDownloads) const;
    float GetPackageDownloadProgress(const std::string& name) const;  // 0..1
    AssetBundles::Bundle GetUnmanagedAssetBundle(const std::string& name) const;
    /// Null while a managed pack isn't in memory.
    const PackAssets* GetRequestLoadedAssets(const std::string& name) const;

    void OnWake() override;
    void OnFrame() override;
    void OnDestroy() override;

protected:
    using Pack = AssetBundlePackState;

    // Steps for managers of one's own. Those of packs tell the listeners, so call the base.
    virtual std::string GetManifestName() const;
    virtual void OnManifestInitialized() {}
    virtual void OnTimeouted() {}
    virtual void NewAssetBundlePackStateCreated(Pack& /*pack*/) {}
    virtual void FinalizePackageCacheHitAtInitialization(Pack& /*pack*/) {}
    virtual void OnUnmanagedBundleReady(Pack& /*pack*/) {}
    virtual void InitializeDownload(Pack& pack) { Tell(&IListener::OnPackageDownloadStarted, pack.packageName); }
    virtual void FinalizeDownloadSuccess(Pack& pack) { Tell(&IListener::OnPackageDownloadEnded, pack.packageName, std::string()); }
    virtual void FinalizeDownloadError(Pack& pack, const std::string& error) {
        Tell(&IListener::OnPackageDownloadEnded, pack.packageName, error);
    }
    virtual void InitializeLoadFromCache(Pack& pack) { Tell(&IListener::OnPackageLoadFromCacheStarted, pack.packageName); }
    virtual void FinalizeLoadFromCache(Pack& pack) { Tell(&IListener::OnPackageLoadFromCacheEnded, pack.packageName); }
    virtual void InitializeLoading(Pack& pack) { Tell(&IListener::OnPackageLoadInRAMStarted, pack.packageName); }
    virtual void FinalizeLoading(Pack& pack) { Tell(&IListener::OnPackageLoadInRAMEnded, pack.packageName); }

private:
    template <typename... Parameters, typename... Arguments>
    void Tell(void (IListener::*what)(Parameters...), const Arguments&... arguments) const {
        const std::vector<Ref<IListener>> now = listeners;
        for (size_t i = now.size(); i-- > 0;)
            if (now[i]) ((*now[i]).*what)(arguments...);
    }
    Pack* Find(const std::string& name) const;
    void SetState(DownloadManagerState state);
    void RecomputeState();
    void BeginRequest();
    /// True when it may leave the memory from now on.
    bool Want(Pack& pack, bool inRam);
    void StampUnloadRequest();

    bool IsResting();
    bool IsManifestReady();
    void FirstPass();
    // Each does one thing and says whether there was one.
    bool TellLoaded();
    bool FinishLoading();
    bool BeginLoading();
    bool WatchCache();
    bool BeginFromCache();
    bool WatchDownload();
    bool BeginDownload();
    bool UnloadOne();
    bool DeleteOne();
    void CloseRequest();
    void TellCompleted();

    Pack* NextToLoad() const;
    Pack* NextToDownload() const;
    Pack* NextToUnload(bool force) const;
    void EndDownload(Pack& pack, std::string error);
    void AbortDownload(Pack& pack);
    void Release(Pack& pack);
    void ComputeMandatoryPercentage(float progress);
    void SynchBundleIdsWithServer();
    void OnPageChanged(UIObject* page);
    void UpdateListeners();
    void ApplicationOnLowMemory();

    inline static bool pause = true;
    std::vector<std::shared_ptr<Pack>> packs;
    std::vector<Ref<IListener>> listeners;  // by priority, the lowest first
    DownloadManagerState myState = DownloadManagerState::MandatoryActivity;
    AssetBundles::AssetBundleManager::Operation initOp;
    Pack *packOnLoading = nullptr, *packOnLoadingFromCache = nullptr, *packOnDownloading = nullptr;
    std::vector<Pack*> pendingFinalizeLoadingCallbacks;        // back in memory before they had left it
    PackPriority lastPackPriority = PackPriority::NotDefined;  // of what was loaded last
    bool isDownloadingPackWithConsecutiveErrors = false, mandatoryNewDownloadsToDo = false, mightHaveSomethingToDo = true;
    float ramCheckTimer = 0;  // seconds, while there is nothing to do
    bool firstAfterManifestInitialization = true, timeouted = false, isFulfillingRequest = false, newContentDownloaded = false;
    bool attachedToUIManager = false, listenerUpdateToDoAtFirstPageChange = false;
    int updateListenersImmediately = 0;
    float mandatoryDownloadPerc = 0, downloadTimeoutPercentageRef = 0;
    // Real time; below 0 there is none.
    double initializationStartTime = -1, nextInitTime = -1, retryTime = -1, downloadTimeoutTime = -1, serverSynchRequestTime = -1;
    double lastUnloadTime = -1, lastUnloadRequestTime = -1, lastLowMemoryHandling = -1;
};

VALUE_NAMES(AssetBundleDownloadsManager::DownloadManagerState, Paused, Idle, Background, MandatoryActivity)
VALUE_NAMES(AssetBundleDownloadsManager::State, None, Downloading, DownloadError, Downloaded, Cached, LoadingFromCache, Loading, Loaded,
            Unloading)
VALUE_NAMES(AssetBundleDownloadsManager::GettingCriteria, Always, Never, OnDemand)
VALUE_NAMES(AssetBundleDownloadsManager::UnloadingCriteria, Always, IfOld, IfFull, IfFullAndOld, IfExceedMemoryBudget, Never)

/// Designer assets that belong together, such as those of one pack.
class AssetsData final : public Asset {
public:
    std::vector<Ref<Asset>> resources;
};
