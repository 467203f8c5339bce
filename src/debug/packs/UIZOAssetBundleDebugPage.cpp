#include "debug/packs/UIZOAssetBundleDebugPage.h"

#include "content/downloads/ZOAssetBundlesManager.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Slider.h"
#include "engine/data/Text.h"
#include "engine/objects/Layout.h"

using namespace Corvalen::ZOAssetBundles;

REGISTER(UIZOAssetBundleDebugPage, UIDebugPage) {}

/// Only keeps a pack in memory.
struct UIZOAssetBundleDebugPage::FakeRequestor final : Tracked, IBundleRequestor {
    void OnRequestedBundleLoaded(const std::string&, const std::shared_ptr<const Pack>&) override {}
    void OnRequestedBundleLoadingFailed(const std::string&) override {}
};

static std::string Describe(const CumulativeErrors& errors, const std::string& state, float progress) {
    if (errors.IsCompromised()) return "COMPROMISED!";
    if (errors.HasErrors()) return Format("{}, {} error points", state, errors.GetErrors());
    return progress > 0 && progress < 1 ? Format("{} {:.0f}%", state, progress * 100) : state;
}

ZOAssetBundlesManager* UIZOAssetBundleDebugPage::Category() const {
    const ZOAssetBundlesControl::Managers& all = ZOAssetBundlesControl::GetAllManagers();
    return all.empty() ? nullptr : all[static_cast<size_t>(current) % all.size()].Get();
}

void UIZOAssetBundleDebugPage::Turn(int steps) {
    const int count = static_cast<int>(ZOAssetBundlesControl::GetAllManagers().size());
    if (count > 0) current = (current + steps + count) % count;
    opened.clear();
}

static const char* ColourOf(StoringState state) {
    switch (state) {
        case StoringState::InCache: return "green";
        case StoringState::Downloading: return "blue";
        case StoringState::Clearing: return "red";
        default: return "grey-deep";
    }
}
static const char* ColourOf(LoadingState state) {
    switch (state) {
        case LoadingState::InRam: return "green";
        case LoadingState::Loading: return "blue";
        case LoadingState::WaitForUnloading:
        case LoadingState::Unloading: return "red";
        default: return "grey-deep";
    }
}

static const char* ColourOf(const BundlePriority& priority) {
    switch (priority.layer) {
        case PriorityLayer::Low: return "grey-dark";
        case PriorityLayer::High: return "yellow-dark";
        default: return "purple";
    }
}

/// The name of its object in the scene, else that of its class.
static std::string NameOf(const IBundleRequestor& requestor) {
    const auto* component = dynamic_cast<const Component*>(&requestor);
    return component ? component->Object().name : detail::SimpleName(typeid(requestor));
}

std::vector<const void*> UIZOAssetBundleDebugPage::Subjects(const ZOAssetBundlesManager& category) const {
    std::vector<const void*> subjects;
    for (const auto& pack : category.Bundles().GetAllBundles()) subjects.push_back(pack.get());
    if (const AssetBundleState* pack = category.Bundles().GetBundle(opened)) {
        for (const Ref<IBundleRequestor>& one : pack->usage.useRequests) subjects.push_back(one.Get());
        for (const auto* dependants : {&pack->usage.cacheDependentBundles, &pack->usage.ramDependentBundles}) {
            subjects.push_back(dependants);
            subjects.insert(subjects.end(), dependants->begin(), dependants->end());
        }
    }
    return subjects;
}

void UIZOAssetBundleDebugPage::ShowMarks(const ZOAssetBundlesManager& category) const {
    for (const Marks& mark : marks) {
        const AssetBundleState& pack = *mark.pack;
        const BundlePriority& priority = pack.VisiblePriority();
        mark.priority->SetColor(*Color::Parse(ColourOf(priority)));
        mark.grade->SetText((priority.grade < 0 ? "" : std::to_string(priority.grade)) + (pack.usage.priorityModifier ? "*" : ""));
        const bool isDownloading = pack.storingState == StoringState::Downloading && !pack.storingErrors.HasErrors();
        const bool isLoading = pack.loadingState == LoadingState::Loading && !pack.loadingErrors.HasErrors();
        mark.progress->Object().SetActive(isDownloading || isLoading);
        mark.progress->ShowValue(isDownloading ? category.GetDownloadProgress(pack.bundleName) : category.GetLoadProgress(pack.bundleName));
    }
}

void UIZOAssetBundleDebugPage::OnFrame() {
    const ZOAssetBundlesManager* category = Category();
    if (category && Subjects(*category) != subjectsWritten) WriteAgain();
    UIDebugPage::OnFrame();
    if (category) ShowMarks(*category);
    for (const Tile& tile : tiles) {
        tile.priority->SetColor(*Color::Parse(ColourOf(tile.pack->VisiblePriority())));
        tile.storing->SetColor(*Color::Parse(ColourOf(tile.pack->storingState)));
        tile.loading->SetColor(*Color::Parse(ColourOf(tile.pack->loadingState)));
    }
}

void UIZOAssetBundleDebugPage::SetInteractable(bool on) {
    interactable = on;
    for (const auto& [part, faded] : {std::pair("back", 0.0f), {"tfHeading", 0.0f}, {"btBack", 0.0f}, {"scroller", 0.55f}}) {
        auto& group = Object().FindDeep(part)->GetOrAdd<CanvasGroup>();
        group.SetAlpha(on ? 1 : faded);
        group.blocksTouches = on;
    }
}

void UIZOAssetBundleDebugPage::InvokeHideEnd() {
    UIDebugPage::InvokeHideEnd();
    SetInteractable(true);
    requestors->clear();
}

void UIZOAssetBundleDebugPage::Write() {
    tiles.clear();
    marks.clear();
    Buttons({{"Previous", [this] { Turn(-1); }}, {isGrid ? "List" : "Grid", [this] { isGrid = !isGrid; }}, {"Next", [this] { Turn(1); }}});
    Buttons({{"See through", [this] { SetInteractable(!interactable); }, interactable ? "See through" : "Use the page again"}});
    content->FindDeep("See through")->GetOrAdd<CanvasGroup>().ignoresParents = true;
    if (ZOAssetBundlesManager* category = Category())
        WriteCategory(*category);
    else
        Line("No category has begun yet.");
}

void UIZOAssetBundleDebugPage::WriteCategory(ZOAssetBundlesManager& category) {
    Heading(category.identifierName);
    Buttons({{category.IsPaused() ? "Unpause all" : "Pause all",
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

    const auto& packs = category.Bundles().GetAllBundles();
    subjectsWritten = Subjects(category);
    if (packs.empty()) Line("It has no packs.");
    if (isGrid) return WriteGrid(category);
    for (const auto& pack : packs) {
        const std::string name = pack->bundleName;
        SceneObject& line = Line(
            [&category, &pack = *pack] {
                return Format("{}\n{} / {}", pack.bundleName,
                              Describe(pack.storingErrors, ::Name(pack.storingState), category.GetDownloadProgress(pack.bundleName)),
                              Describe(pack.loadingErrors, ::Name(pack.loadingState), category.GetLoadProgress(pack.bundleName)));
            },
            {{name, [this, name] { opened = opened == name ? "" : name; }, opened == name ? "Less" : "More"}});
        SceneObject& beside = *Layout::Create("packRow", &line);
        beside.SetAsFirstSibling();
        marks.push_back({pack.get(), beside.Find("priority")->Get<ImageView>(), beside.FindDeep("grade")->Get<Text>(),
                         beside.Find("progress")->Get<Slider>()});
        if (opened == name) WritePack(category, *pack);
    }
}

/// Above what is on the disk, below what is in memory. A tap leads to the pack in the list.
void UIZOAssetBundleDebugPage::WriteGrid(const ZOAssetBundlesManager& category) {
    SceneObject& grid = Piece("packGrid");
    for (const auto& pack : category.Bundles().GetAllBundles()) {
        SceneObject& tile = *Layout::Create("packTile", &grid);
        tile.name = pack->bundleName;
        tile.Find("name")->Get<Text>()->SetText(pack->bundleName);
        tiles.push_back({pack.get(), tile.Find("priority")->Get<ImageView>(), tile.Find("storing")->Get<ImageView>(),
                         tile.Find("loading")->Get<ImageView>()});
        tile.Get<Button>()->Clicked.Do(this, [this, name = pack->bundleName] {
            isGrid = false;
            opened = name;
            WriteAgain();
        });
    }
}

auto UIZOAssetBundleDebugPage::RequestorsOf(const AssetBundleState& pack) -> std::vector<std::shared_ptr<FakeRequestor>>& {
    return (*requestors)[&pack];
}

void UIZOAssetBundleDebugPage::WritePack(ZOAssetBundlesManager& category, const AssetBundleState& pack) {
    const std::string name = pack.bundleName;
    Line([&pack] {
        const BundlePriority priority = pack.usage.priorityModifier.value_or(pack.priority);
        return Format("{}{}, priority {} {}{}, cache: {}, {} need it on the disk, {} in memory", pack.managed ? "managed" : "unmanaged",
                      pack.dependencyOnly ? " - dependency" : "", ::Name(priority.layer), priority.grade,
                      pack.usage.priorityModifier ? " (modified)" : "", ::Name(pack.usage.GetCacheCriteria()),
                      pack.usage.cacheDependentBundles.size(), pack.usage.ramDependentBundles.size());
    });
    const auto tapStoring = [&category, &pack] {
        switch (pack.usage.GetCacheCriteria()) {
            case CacheCriteria::Keep: return category.RequestClearBundle(pack.bundleName);
            case CacheCriteria::Add: return category.SetBundleAsDownloadable(pack.bundleName, false);
            case CacheCriteria::Remove: return category.SetBundleAsDownloadable(pack.bundleName, true);
        }
    };
    const char* storing[] = {"Clear", "Forbid download", "Allow download"};
    Buttons({{storing[static_cast<int>(pack.usage.GetCacheCriteria())], tapStoring},
             {pack.usage.GetShouldBeInRamByDefault() ? "Needn't stay" : "Keep in memory",
              [&category, &pack] { category.SetLoadBundleByDefault(pack.bundleName, !pack.usage.GetShouldBeInRamByDefault()); }}});
    Line([&pack] { return Format("{} ask for it", pack.usage.useRequests.size()); },
         {{"Ask, too", [this, &category, &pack] {
               auto& mine = RequestorsOf(pack);
               mine.push_back(std::make_shared<FakeRequestor>());
               category.RequestLoadBundle(pack.bundleName, mine.back().get());
           }}});
    WriteRequestors(category, pack);
    for (const auto& [where, dependants] :
         {std::pair("on the disk", &pack.usage.cacheDependentBundles), std::pair("in memory", &pack.usage.ramDependentBundles)})
        for (const AssetBundleState* one : *dependants)
            Line([where, one] { return Format("    {} needs it {}: {}", one->bundleName, where, ::Name(one->loadingState)); });
}

void UIZOAssetBundleDebugPage::WriteRequestors(ZOAssetBundlesManager& category, const AssetBundleState& pack) {
    for (const Ref<IBundleRequestor>& requestor : pack.usage.useRequests) {
        if (!requestor) continue;
        const std::string name = NameOf(*requestor);
        Line([name] { return "    " + name; }, {{"Withdraw " + name,
                                                 [this, &category, &pack, requestor] {
                                                     if (!requestor) return;
                                                     category.RequestUnloadBundle(pack.bundleName, requestor.Get());
                                                     std::erase_if(RequestorsOf(pack),
                                                                   [&](const auto& mine) { return mine.get() == requestor.Get(); });
                                                 },
                                                 "Withdraw"}});
    }
}
