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
class AssetBundleDownloadsManager final : public Manager<AssetBundleDownloadsManager> {
public:
    using Names = std::vector<std::string>;

    enum class PackPriority { NotDefined, BackgroundSecondary, BackgroundPrimary, Foreground };
    enum class DownloadManagerState { Paused, Idle, Background, MandatoryActivity };
    enum class GettingCriteria { Always, Never, OnDemand };
    enum class UnloadingCriteria { Always, IfOld, IfFull, IfFullAndOld, IfExceedMemoryBudget, Never };
    /// Downloaded: open, but not read. Unloading: nobody wants it in memory, where it still is.
    enum class State { None, Downloading, DownloadError, Downloaded, Cached, LoadingFromCache, Loaded, Unloading };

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
    bool EnableAssetBundles = true, CanInitializeManager = true, SynchDownloadedBundlesIdsWithServer = true;
    float MaxTimeBeforeServerSynch = 2;                         // seconds
    float timeBeforeUnloads = 2, minTimeBetweenUnloads = 0.3f;  // seconds
    LoadingRules loadRule;
    UnloadingRules unloadRule;

    Event<DownloadManagerState, DownloadManagerState> OnDownloadStateChanged;  // new and old one

    void Subscribe(IListener* listener);
    void Unsubscribe(const IListener* listener);

    /// An unmanaged pack is only opened, see GetUnmanagedAssetBundle. Asking again lets one that had failed too often try anew.
    void DeclareBundles(const Names& names, bool managed);
    void SetRequestsPriority(const Names& foreground, const Names& backgroundPrimary, bool promoteOnly);
    void SetRequestAsDownloadable(const std::string& name, bool value);
    void SetRequestAsGettableFromCache(const std::string& name, bool value);
    void SetRequestLoadInRam(const std::string& name, bool wanted);
    void DeleteRequestCache(const std::string& name);
    /// The server is asked again what there is.
    void InvalidateManifest();

    static void PauseAssetBundles() { pause = true; }
    static void ResumeAssetBundles() { pause = false; }
    static bool AreAssetBundlesPaused() { return pause; }
    /// While somebody wants it, listeners may change what is shown at any time, not only between two pages.
    void SetUpdateListenersImmediately(bool value);

    DownloadManagerState GetState() const;
    float GetMandatoryPercentage() const { return mandatoryDownloadPerc; }  // 0..1 of what is new and urgent
    bool HasTimeouted() const { return timeouted; }
    State GetRequestCurrentState(const std::string& name) const;
    bool GetIsRequestInCache(const std::string& name) const { return GetRequestCurrentState(name) >= State::Downloaded; }
    bool GetIsRequestInRam(const std::string& name) const { return GetRequestCurrentState(name) == State::Loaded; }
    float GetPackageDownloadProgress(const std::string& name) const;  // 0..1
    AssetBundles::Bundle GetUnmanagedAssetBundle(const std::string& name) const;
    /// Null while a managed pack isn't in memory.
    const PackAssets* GetRequestLoadedAssets(const std::string& name) const;

    void OnWake() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    struct Pack {
        std::string packageName;
        int packageNumericId = -1;  // for the server
        bool managed = true;
        bool isNew = false;  // it wasn't on this device when the game started
        State state = State::None;
        PackPriority intrinsicPriority = PackPriority::Foreground;
        bool loadInRam = false, loadFromCache = false, download = false, toBeDeleted = false;
        int timesLoaded = 0, errorPoints = 0;
        double lastUsageTime = 0;
        AssetBundles::AssetBundleManager::Operation operation;
        AssetBundles::Bundle assetBundle;
        std::shared_ptr<PackAssets> assets;

        bool IsCompromized() const;
    };

    template <typename... Parameters, typename... Arguments>
    void Tell(void (IListener::*what)(Parameters...), const Arguments&... arguments) const;
    Pack* Find(const std::string& name) const;
    void SetState(DownloadManagerState state);
    void RecomputeState();

    bool IsManifestReady();
    void FirstPass();
    // Each does one thing and says whether there was one.
    bool ReadAssets();
    bool WatchCache();
    bool BeginFromCache();
    bool WatchDownload();
    bool BeginDownload();
    bool UnloadOne();
    bool DeleteOne();
    void CloseRequest();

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
    Pack *packOnLoadingFromCache = nullptr, *packOnDownloading = nullptr;
    bool firstAfterManifestInitialization = true, timeouted = false, isFulfillingRequest = false, newContentDownloaded = false;
    bool attachedToUIManager = false, listenerUpdateToDoAtFirstPageChange = false;
    int updateListenersImmediately = 0;
    float mandatoryDownloadPerc = 0, downloadTimeoutPercentageRef = 0;
    // Real time; below 0 there is none.
    double initializationStartTime = -1, nextInitTime = -1, retryTime = -1, downloadTimeoutTime = -1, serverSynchRequestTime = -1;
    double lastUnloadTime = -1, lastUnloadRequestTime = -1, lastLowMemoryHandling = -1;
};

VALUE_NAMES(AssetBundleDownloadsManager::DownloadManagerState, Paused, Idle, Background, MandatoryActivity)
VALUE_NAMES(AssetBundleDownloadsManager::State, None, Downloading, DownloadError, Downloaded, Cached, LoadingFromCache, Loaded, Unloading)
VALUE_NAMES(AssetBundleDownloadsManager::GettingCriteria, Always, Never, OnDemand)
VALUE_NAMES(AssetBundleDownloadsManager::UnloadingCriteria, Always, IfOld, IfFull, IfFullAndOld, IfExceedMemoryBudget, Never)
