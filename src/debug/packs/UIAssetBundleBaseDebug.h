#pragma once

#include "content/downloads/ZOAssetBundlesManager.h"
#include "engine/canvas/ImageView.h"

class UIZOAssetBundleDebugPage;

/// What the list and the grid of content packs have in common: one pack of a category, shown anew in every frame.
class UIAssetBundleBaseDebug : public Component {
public:
    using AssetBundleState = Corvalen::ZOAssetBundles::AssetBundleState;

    void Setup(UIZOAssetBundleDebugPage& page, ZOAssetBundlesManager& manager, const AssetBundleState& state);
    /// Nothing without a pack.
    virtual void RefreshGfx() = 0;
    const AssetBundleState* State() const { return assetBundleState; }

protected:
    // Names of colours
    static const char* ColourOf(Corvalen::ZOAssetBundles::PriorityLayer layer);
    static const char* ColourOf(Corvalen::ZOAssetBundles::StoringState state);
    static const char* ColourOf(Corvalen::ZOAssetBundles::LoadingState state);
    /// That of a pack in memory, or grey.
    static const char* ColourOf(bool isWanted);
    static void Paint(const Ref<ImageView>& image, const char* colour) { image->SetColor(*Color::Parse(colour)); }

    Ref<UIZOAssetBundleDebugPage> debugPage;
    Ref<ZOAssetBundlesManager> myManager;
    const AssetBundleState* assetBundleState = nullptr;  // lives as long as the manager
};
