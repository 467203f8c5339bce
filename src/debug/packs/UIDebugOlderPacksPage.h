#pragma once

#include "content/older/AssetBundleManager.h"
#include "debug/UIDebugPage.h"

class AssetBundleDownloadsManager;
class OperatorInitializer;
class ZOAssetBundlesManager;

/// The simpler loader of content packs, which the game doesn't use, and a trial of the newer one. Both work with the packs of one category.
class UIDebugOlderPacksPage final : public UIDebugPage {
public:
    void InvokeHideEnd() override;

private:
    void Write() override;
    void WriteOlder(const ZOAssetBundlesManager& category);
    void WriteManager(const ZOAssetBundlesManager& category);
    void WriteTrial(ZOAssetBundlesManager& category);

    std::string chosen;  // category
    AssetBundles::AssetBundleManager::Operation manifest;
    Ref<AssetBundleDownloadsManager> manager;  // that uses the older loader
    Ref<OperatorInitializer> trial;
};
