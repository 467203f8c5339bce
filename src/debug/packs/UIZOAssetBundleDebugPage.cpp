#include "debug/packs/UIZOAssetBundleDebugPage.h"

#include <algorithm>
#include <cmath>

#include "debug/packs/UIAssetBundleStateDebug.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/canvas/ScrollView.h"
#include "engine/objects/Layout.h"

using namespace Corvalen::ZOAssetBundles;

REGISTER(UIZOAssetBundleDebugPage, UIDebugPage) {}

struct UIZOAssetBundleDebugPage::FakeRequestor final : Tracked, IBundleRequestor {
    void OnRequestedBundleLoaded(const std::string&, const std::shared_ptr<const Pack>&) override {}
    void OnRequestedBundleLoadingFailed(const std::string&) override {}
};

IBundleRequestor& UIZOAssetBundleDebugPage::MakeFakeRequestor() {
    return *requestors->emplace_back(std::make_unique<FakeRequestor>());
}

void UIZOAssetBundleDebugPage::InvokeHideEnd() {
    UIDebugPage::InvokeHideEnd();
    SetInteractable(true);
    requestors->clear();
}

void UIZOAssetBundleDebugPage::RememberLoadingControl(const std::string& pack, bool isShown) {
    isShown ? (void)withLoadingControl.insert(pack) : (void)withLoadingControl.erase(pack);
}

// Categories

ZOAssetBundlesManager* UIZOAssetBundleDebugPage::Category() const {
    const ZOAssetBundlesControl::Managers& all = ZOAssetBundlesControl::GetAllManagers();
    return all.empty() ? nullptr : all[static_cast<size_t>(desiredAbManagerIdx) % all.size()].Get();
}

void UIZOAssetBundleDebugPage::Turn(int steps) {
    const int count = static_cast<int>(ZOAssetBundlesControl::GetAllManagers().size());
    if (count > 0) desiredAbManagerIdx = (desiredAbManagerIdx + steps + count) % count;
}

void UIZOAssetBundleDebugPage::OnFrame() {
    const ZOAssetBundlesManager* category = Category();
    if (category != shownCategory || (category && category->Bundles().GetAllBundles().size() != bundlesNumber)) WriteAgain();
    UIDebugPage::OnFrame();
    for (const Ref<UIAssetBundleBaseDebug>& item : items)
        if (item) item->RefreshGfx();
    if (selectedItem) content->GetInParents<ScrollView>()->ScrollTo(RectPlace::Of(*selectedItem));
    selectedItem = nullptr;
}

// The page

void UIZOAssetBundleDebugPage::Write() {
    items.clear();
    const bool isGrid = shrinkedGridViewActive;
    const auto show = [this](bool grid) { return [this, grid] { shrinkedGridViewActive = grid; }; };
    Buttons({{{"Previous", "PrevButton"}, [this] { Turn(-1); }},
             {isGrid ? Label("List", "ListViewButton") : Label("Grid", "GridViewButton"), show(!isGrid)},
             {{"Next", "NextButton"}, [this] { Turn(1); }}});
    Buttons({{{interactable ? "See through" : "Use the page again", "TransparentModeButton"}, [this] { SetInteractable(!interactable); }}});
    content->FindDeep("TransparentModeButton")->GetOrAdd<CanvasGroup>().ignoresParents = true;
    ZOAssetBundlesManager* category = Category();
    shownCategory = category;
    if (!category) return Line("No category has begun yet.");
    WriteActions(*category);
    bundlesNumber = category->Bundles().GetAllBundles().size();
    if (bundlesNumber == 0) Line("It has no packs.");
    isGrid ? WriteGrid(*category) : WriteList(*category);
}

void UIZOAssetBundleDebugPage::WriteActions(ZOAssetBundlesManager& category) {
    Heading(category.identifierName + (category.IsPaused() ? " - now paused" : ""));
    Buttons({{category.IsPaused() ? "Unpause" : "Pause",
              [&category] { ZOAssetBundlesControl::PauseAllAssetBundleManagers(!category.IsPaused()); }},
             {"Throw away", [&category] { category.RequestClearAllBundles(); }},
             {"Load anew", [&category] { category.SetAllBundlesAsDownloadable(true); }}});
    Buttons({{"Unload", [&category] { category.RequestForcedUnloadAllBundles(); }},
             {"Unload once", [&category] { category.EnableUnloadsOnDemandOnce(); }},
             {"Low memory",
              [] {
                  for (const Ref<ZOAssetBundlesManager>& one : ZOAssetBundlesControl::GetAllManagers()) one->FreeMemoryImmediate();
              }},
             {"Force work", [&category] { category.ForceToWork(); }}});
}

void UIZOAssetBundleDebugPage::WriteList(ZOAssetBundlesManager& category) {
    for (const auto& pack : category.Bundles().GetAllBundles()) {
        auto& row = *Piece("packRow").Get<UIAssetBundleStateDebug>();
        row.Object().name = pack->bundleName;
        row.Setup(*this, category, *pack);
        items.emplace_back(&row);
        if (withLoadingControl.contains(pack->bundleName)) row.ShowLoadingControl(true);
        if (pack->bundleName != selectedAssetBundle) continue;
        row.Select();
        selectedItem = &row.Object();
    }
    selectedAssetBundle.clear();
}

void UIZOAssetBundleDebugPage::SetListViewWithFocus(const AssetBundleState& pack) {
    selectedAssetBundle = pack.bundleName;
    shrinkedGridViewActive = false;
    WriteAgain();
}

void UIZOAssetBundleDebugPage::WriteGrid(ZOAssetBundlesManager& category) {
    SceneObject& grid = Piece("packGrid");
    const Vector2 area = RectPlace::Of(grid).Size();
    grid.Get<GridGroup>()->SetCellSize(CellSize(area, bundlesNumber));
    for (const auto& pack : category.Bundles().GetAllBundles()) {
        auto& tile = *Layout::Create("packTile", &grid)->Get<UIAssetBundleBaseDebug>();
        tile.Object().name = pack->bundleName;
        tile.Setup(*this, category, *pack);
        items.emplace_back(&tile);
    }
    Piece("packHint");
}

Vector2 UIZOAssetBundleDebugPage::CellSize(Vector2 area, size_t packs) {
    constexpr size_t few = 7;
    constexpr float gap = 1;
    if (packs < few) {
        const float side = std::min(area.x, area.y) / 3 - gap;
        return {side, side};
    }
    const auto count = static_cast<float>(packs);
    const float columns = std::ceil(std::sqrt(area.x / area.y * count)), rows = std::ceil(count / columns);
    return {area.x / columns - gap, area.y / rows - gap};
}

void UIZOAssetBundleDebugPage::SetInteractable(bool on) {
    interactable = on;
    for (const auto& [part, faded] : {std::pair("back", 0.0f), {"tfHeading", 0.0f}, {"btBack", 0.0f}, {"scroller", 0.55f}}) {
        auto& group = Object().FindDeep(part)->GetOrAdd<CanvasGroup>();
        group.SetAlpha(on ? 1 : faded);
        group.blocksTouches = on;
    }
}
