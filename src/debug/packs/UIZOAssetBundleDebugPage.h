#pragma once

#include <memory>
#include <set>

#include "debug/UIDebugPage.h"
#include "debug/packs/UIAssetBundleBaseDebug.h"

/// The content packs of one category at a time, in a list or in a grid that fits on the page: where they are, what went wrong, who wants
/// them. Developers can act on one, or on all.
class UIZOAssetBundleDebugPage final : public UIDebugPage {
public:
    using AssetBundleState = Corvalen::ZOAssetBundles::AssetBundleState;

    void SetListViewWithFocus(const AssetBundleState& pack);
    /// Wants packs in memory until it is told otherwise, or the page closes.
    Corvalen::ZOAssetBundles::IBundleRequestor& MakeFakeRequestor();
    /// It is there again when the list is written anew.
    void RememberLoadingControl(const std::string& pack, bool isShown);

    void OnFrame() override;
    void InvokeHideEnd() override;

private:
    struct FakeRequestor;

    void Write() override;
    void WriteActions(ZOAssetBundlesManager& category);
    void WriteList(ZOAssetBundlesManager& category);
    void WriteGrid(ZOAssetBundlesManager& category);
    /// For so many packs, in an area of this size.
    static Vector2 CellSize(Vector2 area, size_t packs);
    ZOAssetBundlesManager* Category() const;
    void Turn(int steps);
    /// False: the game is seen and touched through the page, which goes on telling.
    void SetInteractable(bool on);

    int desiredAbManagerIdx = 0;
    bool shrinkedGridViewActive = false, interactable = true;
    const ZOAssetBundlesManager* shownCategory = nullptr;
    size_t bundlesNumber = 0;  // that are shown
    std::vector<Ref<UIAssetBundleBaseDebug>> items;
    std::string selectedAssetBundle;  // the next list begins with it
    Ref<SceneObject> selectedItem;
    std::set<std::string> withLoadingControl;
    NotCloned<std::vector<std::unique_ptr<FakeRequestor>>> requestors;
};
