#pragma once

#include <functional>
#include <map>

#include "content/DownloadsBaseManager.h"

/// Campaigns and how they look. Whoever asks for a pack gets it as it is, and reads it alone.
class PromoDownloadsManager final : public DownloadsBaseManager<PromoDownloadsManager>, public Corvalen::ZOAssetBundles::IBundleRequestor {
public:
    using Received = std::function<void(const std::shared_ptr<const Pack>&)>;

    /// Isn't answered when there is no such pack; asking again tries anew. `onReceived` is called at once when the pack is here.
    void RequestDownload(const std::string& bundle, Received onReceived);
    /// Calls back when the pack has left memory.
    void RequestUnload(const std::string& bundle, std::function<void(bool)> onUnloaded = {});
    /// What nobody else holds.
    void UnloadAllBundles() { RequestUnloadAllBundles(this); }

    void OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) override;
    void OnRequestedBundleLoadingFailed(const std::string& bundle) override { callbacks.erase(bundle); }

private:
    void OnManifestInitializationCompleted() override { isManifestInitialized = true; }
    Routine AskWhenReady(std::string bundle, Received onReceived);
    void Ask(const std::string& bundle, Received onReceived);
    Routine WaitUntilUnloaded(std::string bundle, std::function<void(bool)> onUnloaded);

    bool isManifestInitialized = false;  // once
    std::map<std::string, std::vector<Received>> callbacks;
};
