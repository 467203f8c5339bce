#pragma once

#include <memory>

#include "content/packs/BundleState.h"
#include "debug/UIDebugPage.h"

class ImageView;
class ZOAssetBundlesManager;

/// The content packs of one category at a time: where they are, what went wrong, who wants them.
class UIZOAssetBundleDebugPage final : public UIDebugPage {
public:
    void OnFrame() override;
    void InvokeHideEnd() override;

private:
    using AssetBundleState = Corvalen::ZOAssetBundles::AssetBundleState;
    struct FakeRequestor;

    void Write() override;
    void WriteCategory(ZOAssetBundlesManager& category);
    void WriteGrid(const ZOAssetBundlesManager& category);
    void WritePack(ZOAssetBundlesManager& category, const AssetBundleState& pack);
    ZOAssetBundlesManager* Category() const;
    void Turn(int steps);
    std::vector<std::shared_ptr<FakeRequestor>>& RequestorsOf(const AssetBundleState& pack);

    int current = 0;  // category
    bool isGrid = false;
    size_t packsWritten = 0;
    struct Tile {
        const AssetBundleState* pack = nullptr;
        Ref<ImageView> storing, loading;
    };
    std::vector<Tile> tiles;  // of the grid
    std::string opened;       // the pack whose details are shown
    NotCloned<std::map<const AssetBundleState*, std::vector<std::shared_ptr<FakeRequestor>>>> requestors;
};
