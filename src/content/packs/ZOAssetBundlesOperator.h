#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "content/packs/BundleState.h"
#include "content/packs/PackManifest.h"
#include "content/packs/ZODownloader.h"
#include "engine/objects/Component.h"

namespace Corvalen::ZOAssetBundles {

class Pack;
class ZOAssetBundlesWorker;
using ZODownloader::ErrorReason;

struct LowLevelBundleOperation : ZODownloader::FileOperation {
    std::string category, bundleName;
    LowLevelOperationType type = LowLevelOperationType::BundleDownload;
};

/// Does for all categories what their workers decide: fetches manifests and packs, opens packs, lets them go. Each order is answered by
/// exactly one call of the worker, in a later frame. One in the game.
class ZOAssetBundlesOperator final : public Component {
public:
    static ZOAssetBundlesOperator* Instance();

    int SimultaneousDownloads = 5;
    float UnloadThreshold = 0.25f;                                // seconds between two packs that leave memory
    int ThresholdToRequestSizeBeforeDownloadingBundle = 300'000;  // bytes; with less free space the sizes are asked first
    float firstRetry = 1, longestRetry = 30;                      // seconds until a manifest that didn't come is asked for again
    bool OfflineModeIsEnabled = true;                             // without a server, what an earlier run has left will do

    /// Fetches the manifest of the category, and again until it comes. The path is the category's folder on the server; its last part is
    /// the category's name. A category has one worker.
    void Subscribe(ZOAssetBundlesWorker& worker, const std::string& absolutePath);
    void Unsubscribe(const ZOAssetBundlesWorker& worker);
    /// Asks the server anew what there is; with `cleanInUseBundles`, packs leave memory that have changed, and those that need them.
    void SetupManifest(const std::string& category, bool cleanInUseBundles = false);
    /// The second flag: only when some category works with what an earlier run has left.
    void RefreshAllManifests(bool cleanInUseBundles, bool onlyIfLocalBundlesAreLoadedForOfflineMode);

    bool IsReady(const std::string& category) const;
    /// The manifest is the one of an earlier run: nothing can be fetched by it.
    bool IsOffline(const std::string& category) const;
    const CategoryManifest* GetManifest(const std::string& category) const;

    // With seconds to wait first, as a slow machine would.
    void DownloadBundle(const std::string& category, const std::string& bundle, float emulatedNetworkDelay = 0);
    void LoadBundle(const std::string& category, const std::string& bundle, float emulatedDiskDelay = 0);
    void UnloadBundle(const std::string& category, const std::string& bundle);
    void RemoveBundle(const std::string& category, const std::string& bundle);
    /// At once, without an answer to the worker. False when the pack isn't in memory, or is being worked on.
    bool ForceSafeUnloadBundle(const std::string& category, const std::string& bundle);

    /// In the cache, and as the manifest wants it.
    bool IsInCache(const std::string& category, const std::string& bundle) const;
    std::shared_ptr<const Pack> GetLoaded(const std::string& category, const std::string& bundle) const;

    /// The worker hears that it was aborted, unless it has ended before.
    void Abort(LowLevelOperationType type, const std::string& category, const std::string& bundle);
    bool IsInProgress(LowLevelOperationType type, const std::string& category, const std::string& bundle) const;
    float GetOperationProgress(LowLevelOperationType type, const std::string& category, const std::string& bundle) const;  // 0..1
    // What is paused goes on where it stopped. The first one also holds what is started later.
    void SetPause(bool pause);
    void PauseCategoryOperations(const std::string& category, bool pause);
    void PauseOperation(LowLevelOperationType type, const std::string& category, const std::string& bundle, bool pause);

    void OnWake() override;
    void OnFrame() override;
    void OnFocus(bool focused) override;

private:
    using Operation = std::shared_ptr<LowLevelBundleOperation>;
    using Reason = std::optional<ErrorReason>;

    struct CategoryDataHolder {
        std::string absolutePath;
        ZOAssetBundlesWorker* worker = nullptr;
        std::shared_ptr<const CategoryManifest> Manifest;
        bool isReady = false, isOffline = false, isCacheRead = false;
        bool isAsking = false, isAskedAgain = false;  // the server, what there is
        bool isAnnounced = false;                     // the worker waits for the answer, too
        bool cleanInUseBundles = false;
        double retryAt = 0;  // real time
        float retryDelay = 0;
    };

    Routine WaitForLoadedManifest(std::string category);
    Routine FetchManifest(std::string category, std::shared_ptr<std::shared_ptr<const CategoryManifest>> result);
    Routine WaitForDownloadedBundle(std::string category, std::string bundle, float delay);
    Routine WaitForItsTurn(Operation operation, std::shared_ptr<Reason> result);
    Routine MakeRoom(std::string url, std::shared_ptr<Reason> result);
    Routine Transfer(std::string url, Operation operation, std::shared_ptr<Reason> result);
    Routine Fetch(std::string url, std::string path, Operation operation, std::shared_ptr<Reason> result);
    Routine Open(std::string path, std::shared_ptr<std::shared_ptr<const Pack>> result);
    Routine WaitForLoadedBundle(std::string category, std::string bundle, float delay);
    Routine WaitForUnloadedBundle(std::string category, std::string bundle);

    void RetryManifests();
    void Announce(CategoryDataHolder& data);
    void TakeManifest(const std::string& category, std::shared_ptr<const CategoryManifest> fresh);
    void UnloadChangedInUseBundles(const std::string& category);
    Operation MakeOperation(LowLevelOperationType type, const std::string& category, const std::string& bundle) const;
    Operation Register(LowLevelOperationType type, const std::string& category, const std::string& bundle);
    void Unregister(const Operation& operation);
    Operation GetOperation(LowLevelOperationType type, const std::string& category, const std::string& bundle) const;
    bool IsNextDownload(const Operation& operation) const;
    CategoryDataHolder* Find(const std::string& category);
    const CategoryDataHolder* Find(const std::string& category) const;
    ZOAssetBundlesWorker* WorkerOf(const std::string& category) const;

    std::map<std::string, CategoryDataHolder> categories;
    std::vector<Operation> operations, pendingDownloads;
    std::map<std::pair<std::string, std::string>, std::shared_ptr<const Pack>> bundles;  // in memory, by category and name
    double lastUnloadTime = -1;
    bool isInPause = false;
    bool diskHasRefused = false;  // the next download asks for its size first
};

}  // namespace Corvalen::ZOAssetBundles
