#pragma once

#include <memory>

#include "content/packs/BundleState.h"
#include "debug/UIDebugPage.h"

class ImageView;
class Slider;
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
    /// False: the game is seen and touched through the page, which goes on telling.
    void SetInteractable(bool on);
    void ShowMarks(const ZOAssetBundlesManager& category) const;
    void WriteRequestors(ZOAssetBundlesManager& category, const AssetBundleState& pack);
    /// What the lines were written for: when it changes, they are written anew.
    std::vector<const void*> Subjects(const ZOAssetBundlesManager& category) const;
    std::vector<std::shared_ptr<FakeRequestor>>& RequestorsOf(const AssetBundleState& pack);

    int current = 0;  // category
    bool isGrid = false, interactable = true;
    std::vector<const void*> subjectsWritten;
    struct Tile {
        const AssetBundleState* pack = nullptr;
        Ref<ImageView> priority, storing, loading;
    };
    std::vector<Tile> tiles;  // of the grid
    struct Marks {
        const AssetBundleState* pack = nullptr;
        Ref<ImageView> priority;
        Ref<Text> grade;
        Ref<Slider> progress;
    };
    std::vector<Marks> marks;  // of the list
    std::string opened;        // the pack whose details are shown
    NotCloned<std::map<const AssetBundleState*, std::vector<std::shared_ptr<FakeRequestor>>>> requestors;
};
