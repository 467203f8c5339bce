#pragma once

#include <string>
#include <vector>

#include "content/older/AssetBundlePacks.h"

class UIObject;

/// The older way to have content packs: one manifest, and one thing done at a time. It stands still until somebody calls
/// ResumeAssetBundles. The game's own packs go through ZOAssetBundlesManager.
///
/// A manager of one's own derives from it and takes part in the steps of its packs.
class AssetBundleDownloadsManager : public Manager<AssetBundleDownloadsManager> {
public:
    using Names = std::vector<std::string>;
    using State = AssetBundlePackState::State;
    using PackPriority = AssetBundlePackState::PackPriority;

    enum class DownloadManagerState { Paused, Idle, Background, MandatoryActivity };
    enum class GettingCriteria { Always, Never, OnDemand };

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

    DownloadManagerState GetState() const {
        return pause && myState != DownloadManagerState::Idle ? DownloadManagerState::Paused : myState;
    }
    float GetMandatoryPercentage() const;  // 0..1 of what is new and urgent
    bool GetMandatoryNewDownloadsToDo() const;
    bool HasTimeouted() const { return timeouted; }  // the manifest doesn't come; the manager goes on trying
    bool GetMightHaveSomethingToDo() const { return mightHaveSomethingToDo; }
    bool IsAssetBundleManagerInitialized() const;
    bool HasAssetBundles() const { return packs.size() > 0; }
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
    static AssetBundles::AssetBundleManager& Loader();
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

    void ChangeStateFor(const Pack& next);
    void EndDownload(Pack& pack);
    void Release(Pack& pack);
    void CloseRequest();
    void TellCompleted();
    void SynchBundleIdsWithServer();
    void OnPageChanged(UIObject* page);
    void UpdateListeners();
    void ApplicationOnLowMemory();

    inline static bool pause = true;
    AssetBundlePacks packs;
    std::vector<Ref<IListener>> listeners;  // by priority, the lowest first
    DownloadManagerState myState = DownloadManagerState::MandatoryActivity;
    AssetBundles::AssetBundleManager::Operation initOp;
    std::vector<Pack*> pendingFinalizeLoadingCallbacks;        // back in memory before they had left it
    PackPriority lastPackPriority = PackPriority::NotDefined;  // of what was loaded last
    bool isDownloadingPackWithConsecutiveErrors = false, mightHaveSomethingToDo = true;
    bool firstAfterManifestInitialization = true, timeouted = false, isFulfillingRequest = false, newContentDownloaded = false;
    bool attachedToUIManager = false, listenerUpdateToDoAtFirstPageChange = false;
    int updateListenersImmediately = 0;
    float ramCheckTimer = 0;                 // seconds, while there is nothing to do
    float downloadTimeoutPercentageRef = 0;  // the download's progress when it last made some
    // Real time; below 0 there is none.
    double initializationStartTime = -1, nextInitTime = -1, retryTime = -1, downloadTimeoutTime = -1, serverSynchRequestTime = -1;
    double lastUnloadTime = -1, lastUnloadRequestTime = -1, lastLowMemoryHandling = -1;
};
VALUE_NAMES(AssetBundleDownloadsManager::DownloadManagerState, Paused, Idle, Background, MandatoryActivity)
VALUE_NAMES(AssetBundleDownloadsManager::GettingCriteria, Always, Never, OnDemand)

/// Designer assets that belong together, such as those of one pack.
class AssetsData final : public Asset {
public:
    std::vector<Ref<Asset>> resources;
};
