#pragma once

#include <string>
#include <vector>

#include "content/downloads/ZOAssetBundlesManager.h"

/// Takes a pack of a category through all its steps, from throwing it away to letting it go again, and tells each of them.
class OperatorInitializer final : public Component,
                                  public Corvalen::ZOAssetBundles::IBundleRequestor,
                                  public Corvalen::ZOAssetBundles::IBundleCacheStateListener,
                                  public Corvalen::ZOAssetBundles::ILoadManagedContentBundleListener,
                                  public Corvalen::ZOAssetBundles::ILoadSceneBundleListener,
                                  public Corvalen::ZOAssetBundles::ILoadUnmanagedBundleListener,
                                  public Corvalen::ZOAssetBundles::ILoadBundleErrorListener,
                                  public Corvalen::ZOAssetBundles::IUnloadBundleListener {
public:
    using Pack = Corvalen::ZOAssetBundles::Pack;

    Ref<ZOAssetBundlesManager> testManager;
    std::string bundle;
    std::vector<std::string> steps;

    void OnStart() override;

    void OnRequestedBundleLoaded(const std::string&, const std::shared_ptr<const Pack>&) override {}
    void OnRequestedBundleLoadingFailed(const std::string&) override {}
    void OnBundleDownloaded(const std::string& name) override { Tell("OnBundleDownloaded", name); }
    void OnBundleDownloadFailed(const std::string& name) override { Tell("OnBundleDownloadFailed", name); }
    void OnBundleCleared(const std::string& name) override { Tell("OnBundleCleared", name); }
    void OnBundleClearFailed(const std::string& name) override { Tell("OnBundleClearFailed", name); }
    void OnManagedContentBundleLoaded(const std::string& name, const std::shared_ptr<const Pack>&) override {
        Tell("OnManagedContentBundleLoaded", name);
    }
    void OnSceneBundleLoaded(const std::string& name, const std::vector<std::string>&) override { Tell("OnSceneBundleLoaded", name); }
    void OnUnmanagedBundleLoaded(const std::string& name, const std::shared_ptr<const Pack>&) override {
        Tell("OnUnmanagedBundleLoaded", name);
    }
    void OnBundleUnloaded(const std::string& name) override { Tell("OnBundleUnloaded", name); }
    void OnBundleLoadingError(const std::string& name) override { Tell("OnBundleLoadingError", name); }

private:
    Routine Try();
    void Tell(const char* event, const std::string& name);
};
