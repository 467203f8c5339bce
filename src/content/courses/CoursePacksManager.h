#pragma once

#include <string>
#include <vector>

#include "content/downloads/ZOAssetBundlesManager.h"

/// A category whose packs belong to holes. Everywhere an empty list of holes means all of the land. CourseContent's events tell what came
/// of what was asked for.
class CoursePacksManager : public ZOAssetBundlesManager, public Corvalen::ZOAssetBundles::IBundleRequestor {
public:
    using Holes = std::vector<int>;

    /// What has to come for these holes. Nothing for what was built with the game, or what the configuration doesn't know.
    virtual Names GetBundleNames(int envId, const Holes& holes = {}) const = 0;
    bool HasBundles(int envId, const Holes& holes = {}) const { return !GetBundleNames(envId, holes).empty(); }

    /// Fetches what isn't here, and opens it with `loadInRam`. With high priority it comes before everything else of the category.
    void StartDownloadAssetBundles(int envId, const Holes& holes, bool loadInRam, bool isHighPriority);

    // Of holes that need no packs everything is there.
    bool AreAssetBundlesDownloaded(int envId, const Holes& holes = {}) const;
    bool AreAssetBundlesLoaded(int envId, const Holes& holes = {}) const;
    bool AreAssetBundlesDownloading(int envId, const Holes& holes = {}) const;
    float GetAssetBundlesDownloadProgress(int envId, const Holes& holes = {}) const;  // 0..1
    float GetAssetBundlesLoadProgress(int envId, const Holes& holes = {}) const;

    /// The packs of a land may leave memory; what is fetched stays on the device.
    virtual void Release(int envId);

    /// The server has other packs for these lands: the old ones go, and those that were here are fetched anew.
    void Renew(const std::vector<int>& envIds);
    bool IsRenewing() const;

    void OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) override;
    void OnRequestedBundleLoadingFailed(const std::string& bundle) override;
    void OnDestroy() override;

protected:
    void OnManifestInitializationStarted() override { isAskingServer = true; }
    void OnManifestInitializationCompleted() override;
    void OnManifestInitializationFailed() override;
    void OnNewBundleDownloadFailed(const std::string& bundle) override;
    void OnBundleLoadInRamSucceeded(const std::string& bundle) override;
    void OnBundleUnloadFromRam(const std::string& bundle) override;

private:
    bool isAskingServer = false;
    Names outdated;  // until the server has told what there is now
};
