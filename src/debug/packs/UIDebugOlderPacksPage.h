#pragma once

#include "content/older/AssetBundleManager.h"
#include "debug/UIDebugPage.h"

class AssetBundleDownloadsManager;
class ZOAssetBundlesManager;

/// The simpler loader of content packs, which the game doesn't use, with the packs of one category.
class UIDebugOlderPacksPage final : public UIDebugPage {
public:
    void InvokeHideEnd() override;

private:
    void Write() override;
    void WriteOlder(const ZOAssetBundlesManager& category);
    void WriteManager(const ZOAssetBundlesManager& category);

    std::string chosen;  // category
    AssetBundles::AssetBundleManager::Operation manifest;
    Ref<AssetBundleDownloadsManager> manager;  // that uses the older loader
};
