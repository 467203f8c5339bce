#pragma once

#include <functional>
#include <map>

#include "content/DownloadsBaseManager.h"

/// Campaigns and how they look. Whoever asks for a pack gets it as it is, and reads it alone.
class PromoDownloadsManager final : public DownloadsBaseManager<PromoDownloadsManager>, public Corvalen::ZOAssetBundles::IBundleRequestor {
public:
    using Received = std::function<void(const std::shared_ptr<const Pack>&)>;  // null when it can't be had; asking again tries anew

    /// Calls back once, at once when the pack is here.
    void RequestDownload(const std::string& bundle, Received onReceived);
    /// Calls back when the pack has left memory.
    void RequestUnload(const std::string& bundle, std::function<void(bool)> onUnloaded = {});
    /// What nobody else holds.
    void UnloadAllBundles() { RequestUnloadAllBundles(this); }

    void OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) override { Answer(bundle, pack); }
    void OnRequestedBundleLoadingFailed(const std::string& bundle) override { Answer(bundle, nullptr); }

private:
    void OnManifestInitializationCompleted() override;
    void OnManifestInitializationFailed() override;
    void Ask(const std::string& bundle);
    void Answer(const std::string& bundle, const std::shared_ptr<const Pack>& pack);
    Names Awaited() const;
    Routine WaitUntilUnloaded(std::string bundle, std::function<void(bool)> onUnloaded);

    bool isManifestInitialized = false;  // once
    std::map<std::string, std::vector<Received>> callbacks;
};
