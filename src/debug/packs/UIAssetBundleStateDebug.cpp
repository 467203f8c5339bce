#include "debug/packs/UIAssetBundleStateDebug.h"

#include <algorithm>

#include "debug/packs/UIZOAssetBundleDebugPage.h"
#include "engine/data/Text.h"
#include "engine/objects/Layout.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"

using namespace Corvalen::ZOAssetBundles;

REGISTER(UIBundlePlaceDebug) {
    FIELDS(background, title, errorPoints, errors, progress);
}
REGISTER(UIRequestorDebug) {
    FIELDS(RequestorName);
    METHODS(Signal_OnRemoveButtonClick);
}
REGISTER(UIDependantBundleDebug) {
    FIELDS(DependantBundleName, DependantBundleState);
}
REGISTER(UIAssetBundleStateDebug) {
    FIELDS(selection, priority, grade, bundleName, managed, storing, cacheCriteria, cacheDependants, cacheDependantCount, loading,
           inRamByDefault, requestors, requestorCount, ramDependants, ramDependantCount, loadingControl, inRamByDefaultCheck, requestorList,
           dependantList);
    METHODS(Signal_OnStoringStateTap, Signal_OnLoadingStateTap, Signal_ToggleInRamByDefault, Signal_AddFakeRequestor);
}

// Its parts

void UIBundlePlaceDebug::Show(const std::string& state, const char* colour, const CumulativeErrors& failures, float part) {
    background->SetColor(*Color::Parse(colour));
    title->SetText(failures.IsCompromised() ? "COMPROMISED!" : state);
    errors->SetActive(failures.HasErrors());
    errorPoints->SetText(std::to_string(failures.GetErrors()));
    progress->Object().SetActive(part >= 0 && !failures.HasErrors());
    progress->ShowValue(part);
}

void UIRequestorDebug::Signal_OnRemoveButtonClick() {
    if (requestor && myAssetBundleStateDebug) myAssetBundleStateDebug->Signal_RemoveRequestor(*requestor);
}

void UIDependantBundleDebug::RefreshGfx() {
    DependantBundleName->SetText(dependantBundleState->bundleName);
    DependantBundleState->SetText(Name(dependantBundleState->loadingState));
}

// What it shows

void UIAssetBundleStateDebug::OnEnable() {
    enabledTime = FrameTime::Now();
}

void UIAssetBundleStateDebug::RefreshGfx() {
    if (!assetBundleState || !myManager) return;
    const AssetBundleState& pack = *assetBundleState;
    const std::string& name = pack.bundleName;
    ShowSelection();
    ShowPriority();
    bundleName->SetText(name);
    managed->SetText(std::string(pack.managed ? "managed" : "unmanaged") + (pack.dependencyOnly ? " - dependency" : ""));
    storing->Show(Name(pack.storingState), ColourOf(pack.storingState), pack.storingErrors,
                  pack.storingState == StoringState::Downloading ? myManager->GetDownloadProgress(name) : -1);
    loading->Show(Name(pack.loadingState), ColourOf(pack.loadingState), pack.loadingErrors,
                  pack.loadingState == LoadingState::Loading ? myManager->GetLoadProgress(name) : -1);
    ShowUsage();
}

void UIAssetBundleStateDebug::ShowSelection() {
    constexpr float coming = 0.8f, staying = 1.8f, gone = 2.1f;  // seconds since it is there
    if (!isSelecting) return;
    const auto time = static_cast<float>(FrameTime::Now() - enabledTime);
    const float opacity = time < coming ? time / coming : time < staying ? 1 : std::max((gone - time) / (gone - staying), 0.0f);
    selection->SetAlpha(opacity);
    isSelecting = time < gone;
}

void UIAssetBundleStateDebug::ShowPriority() {
    const AssetBundleState& pack = *assetBundleState;
    const BundlePriority& shown = pack.VisiblePriority();
    Paint(priority, ColourOf(shown.layer));
    grade->SetText((shown.grade < 0 ? "" : std::to_string(shown.grade)) + (pack.usage.priorityModifier ? "*" : ""));
}

void UIAssetBundleStateDebug::ShowCount(const Ref<ImageView>& background, const Ref<Text>& label, size_t count) {
    Paint(background, ColourOf(count > 0));
    label->SetText(std::to_string(count));
}

void UIAssetBundleStateDebug::ShowUsage() {
    const PackageUsage& usage = assetBundleState->usage;
    cacheCriteria->SetText(Name(usage.GetCacheCriteria()));
    ShowCount(cacheDependants, cacheDependantCount, usage.cacheDependentBundles.size());
    ShowCount(requestors, requestorCount, usage.useRequests.size());
    ShowCount(ramDependants, ramDependantCount, usage.ramDependentBundles.size());
    Paint(inRamByDefault, ColourOf(usage.GetShouldBeInRamByDefault()));
    if (!loadingControl->IsActiveSelf()) return;
    Paint(inRamByDefaultCheck, ColourOf(usage.GetShouldBeInRamByDefault()));
    SynchRequestors();
    SynchDependants();
}

/// The name of its object in the scene, else that of its class.
static std::string NameOf(const IBundleRequestor& requestor) {
    const auto* component = dynamic_cast<const Component*>(&requestor);
    return component ? component->Object().name : detail::SimpleName(typeid(requestor));
}

void UIAssetBundleStateDebug::SynchRequestors() {
    const auto& wanted = assetBundleState->usage.useRequests;
    std::erase_if(shownRequestors, [&](const Ref<UIRequestorDebug>& line) {
        if (line->requestor && std::ranges::find(wanted, line->requestor) != wanted.end()) return false;
        line->Object().DestroyNow();
        return true;
    });
    for (const Ref<IBundleRequestor>& requestor : wanted) {
        const auto shows = [&](const Ref<UIRequestorDebug>& line) { return line->requestor == requestor; };
        if (!requestor || std::ranges::any_of(shownRequestors, shows)) continue;
        auto& line = *Layout::Create("packRequestor", requestorList.Get())->Get<UIRequestorDebug>();
        line.RequestorName->SetText(NameOf(*requestor));
        line.requestor = requestor;
        line.myAssetBundleStateDebug = this;
        shownRequestors.emplace_back(&line);
    }
}

void UIAssetBundleStateDebug::SynchDependants() {
    const auto& wanted = assetBundleState->usage.ramDependentBundles;
    std::erase_if(shownDependants, [&](const Ref<UIDependantBundleDebug>& line) {
        if (std::ranges::find(wanted, line->dependantBundleState) != wanted.end()) return false;
        line->Object().DestroyNow();
        return true;
    });
    for (const AssetBundleState* dependant : wanted) {
        const auto shows = [&](const Ref<UIDependantBundleDebug>& line) { return line->dependantBundleState == dependant; };
        if (std::ranges::any_of(shownDependants, shows)) continue;
        auto& line = *Layout::Create("packDependant", dependantList.Get())->Get<UIDependantBundleDebug>();
        line.dependantBundleState = dependant;
        shownDependants.emplace_back(&line);
    }
    for (const Ref<UIDependantBundleDebug>& line : shownDependants) line->RefreshGfx();
}

// What can be done about it

void UIAssetBundleStateDebug::Signal_OnStoringStateTap() {
    const std::string& name = assetBundleState->bundleName;
    switch (assetBundleState->usage.GetCacheCriteria()) {
        case CacheCriteria::Keep: return myManager->RequestClearBundle(name);
        case CacheCriteria::Add: return myManager->SetBundleAsDownloadable(name, false);
        case CacheCriteria::Remove: return myManager->SetBundleAsDownloadable(name, true);
    }
}

void UIAssetBundleStateDebug::Signal_OnLoadingStateTap() {
    ShowLoadingControl(!loadingControl->IsActiveSelf());
}

void UIAssetBundleStateDebug::ShowLoadingControl(bool on) {
    loadingControl->SetActive(on);
    debugPage->RememberLoadingControl(assetBundleState->bundleName, on);
}

void UIAssetBundleStateDebug::Signal_ToggleInRamByDefault() {
    const AssetBundleState& pack = *assetBundleState;
    myManager->SetLoadBundleByDefault(pack.bundleName, !pack.usage.GetShouldBeInRamByDefault());
}
void UIAssetBundleStateDebug::Signal_AddFakeRequestor() {
    myManager->RequestLoadBundle(assetBundleState->bundleName, &debugPage->MakeFakeRequestor());
}
void UIAssetBundleStateDebug::Signal_RemoveRequestor(IBundleRequestor& requestor) {
    myManager->RequestUnloadBundle(assetBundleState->bundleName, &requestor);
}
