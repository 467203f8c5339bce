#pragma once

#include "content/older/AssetBundleManager.h"
#include "debug/UIDebugPage.h"

class OperatorInitializer;
class ZOAssetBundlesManager;

/// The simpler loader of content packs, which the game doesn't use, and a trial of the newer one. Both work with the packs of one category.
class UIDebugOlderPacksPage final : public UIDebugPage {
    void Write() override;
    void WriteOlder(const ZOAssetBundlesManager& category);
    void WriteTrial(const ZOAssetBundlesManager& category);
    void TryOut(const std::string& folder, const std::string& pack);

    std::string chosen;  // category
    AssetBundles::AssetBundleManager::Operation manifest;
    Ref<OperatorInitializer> trial;
};
