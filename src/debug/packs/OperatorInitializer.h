#pragma once

#include <string>
#include <vector>

#include "content/downloads/ZOAssetBundlesManager.h"
#include "core/scene/Manager.h"

/// A category of content packs that only the developers' pages use.
class TestBundlesDownloadManager final : public ZOAssetBundlesManager {
public:
    /// The one in the scene; null when there is none.
    static TestBundlesDownloadManager* Instance() { return World::Current().FindFirst<TestBundlesDownloadManager>(); }
};

/// Takes a category through fetching, opening and letting go, and tells each step.
class OperatorInitializer final : public Component,
                                  public Corvalen::ZOAssetBundles::IBundleRequestor,
                                  public Corvalen::ZOAssetBundles::IBundleCacheStateListener,
                                  public Corvalen::ZOAssetBundles::ILoadManagedContentBundleListener,
                                  public Corvalen::ZOAssetBundles::ILoadBundleErrorListener,
                                  public Corvalen::ZOAssetBundles::IUnloadBundleListener {
public:
    using Pack = Corvalen::ZOAssetBundles::Pack;

    Ref<ZOAssetBundlesManager> testManager;
    std::string categoryPath;  // the category's folder on the server
    std::string bundle;        // the pack that it asks for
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
    void OnBundleUnloaded(const std::string& name) override { Tell("OnBundleUnloaded", name); }
    void OnBundleLoadingError(const std::string& name) override { Tell("OnBundleLoadingError", name); }

private:
    Routine Declare();
    void Tell(const char* event, const std::string& name);
};
