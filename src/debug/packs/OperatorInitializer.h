#pragma once

#include <map>
#include <memory>
#include <string>

#include "content/downloads/PackAssets.h"
#include "content/downloads/ZOAssetBundlesManager.h"

/// Takes the packs of a category through all that can happen to them, and tells each step. What they bring is shown: objects below its own,
/// scenes beside those that are there.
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

    Ref<ZOAssetBundlesManager> testManager;  // nothing happens without one
    bool simulationModeTest = false;         // without a server
    Event<std::string> Told;

    void RequestAll();
    void ReleaseAll();

    void OnStart() override;

    void OnRequestedBundleLoaded(const std::string&, const std::shared_ptr<const Pack>&) override {}
    void OnRequestedBundleLoadingFailed(const std::string&) override {}
    void OnBundleDownloaded(const std::string& name) override { Tell("OnBundleDownloaded", name); }
    void OnBundleDownloadFailed(const std::string& name) override { Tell("OnBundleDownloadFailed", name); }
    void OnBundleCleared(const std::string& name) override { Tell("OnBundleCleared", name); }
    void OnBundleClearFailed(const std::string& name) override { Tell("OnBundleClearFailed", name); }
    void OnManagedContentBundleLoaded(const std::string& name, const std::shared_ptr<const Pack>& pack) override;
    void OnSceneBundleLoaded(const std::string& name, const std::vector<std::string>& scenes) override;
    void OnUnmanagedBundleLoaded(const std::string& name, const std::shared_ptr<const Pack>&) override {
        Tell("OnUnmanagedBundleLoaded", name);
    }
    void OnBundleUnloaded(const std::string& name) override;
    void OnBundleLoadingError(const std::string& name) override { Tell("OnBundleLoadingError", name); }

private:
    Routine DeclareBundles();
    void Tell(const char* event, const std::string& name);

    struct Shown {
        std::shared_ptr<PackAssets> assets;
        std::vector<Ref<SceneObject>> objects;
        std::string scene;
    };
    std::map<std::string, Shown> shown;  // by the pack that brought it
};
