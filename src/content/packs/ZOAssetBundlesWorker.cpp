#include "content/packs/ZOAssetBundlesWorker.h"

#include <algorithm>

#include "content/packs/Pack.h"
#include "content/packs/ZOAssetBundlesOperator.h"
#include "engine/data/Expect.h"
#include "engine/time/Clocks.h"

// What the category is told and asked; Scheduling.cpp chooses what is done, Reports.cpp takes what came of it.
namespace Corvalen::ZOAssetBundles {

void ZOAssetBundlesWorker::Initialize(const std::string& absolutePath) {
    Expect(category.empty(), "a category of content packs begins once");
    ZOAssetBundlesOperator* packs = ZOAssetBundlesOperator::Instance();
    Expect(packs, "content packs need a ZOAssetBundlesOperator in a scene");
    category = absolutePath.substr(absolutePath.rfind('/') + 1);
    hasSomethingToDo = true;
    packs->Subscribe(*this, absolutePath);
}

void ZOAssetBundlesWorker::Destroy() {
    if (ZOAssetBundlesOperator* packs = ZOAssetBundlesOperator::Instance()) packs->Unsubscribe(*this);
}

void ZOAssetBundlesWorker::DeclareBundle(const std::string& name) {
    if (!category.empty()) Declare(name, false);
}
void ZOAssetBundlesWorker::DeclareBundles(const Names& names) {
    for (const std::string& name : names) DeclareBundle(name);
}

void ZOAssetBundlesWorker::Declare(const std::string& name, bool dependencyOnly) {
    AssetBundleState* known = bundles.GetBundle(name);
    if (known) {
        known->dependencyOnly = known->dependencyOnly && dependencyOnly;
        return;
    }
    if (!Pack::IsName(name)) return;
    AssetBundleState& bundle = *bundles.AddBundle(name, dependencyOnly);
    if (!manifestReady) return;
    RefreshState(bundle);
    hasSomethingToDo = true;
}

void ZOAssetBundlesWorker::RefreshState(AssetBundleState& bundle) {
    if (bundle.stateComputed) return;
    const ZOAssetBundlesOperator& packs = *ZOAssetBundlesOperator::Instance();
    bundle.storingErrors = bundle.loadingErrors = bundle.cacheRefreshErrors = {};
    bundle.loadingCompromizedBecauseOfStoring = false;
    bundle.storingState = packs.IsInCache(category, bundle.bundleName) ? StoringState::InCache : StoringState::NotPresent;
    if (!packs.GetLoaded(category, bundle.bundleName))
        bundle.loadingState = LoadingState::NotLoaded;
    else if (bundle.loadingState != LoadingState::WaitForUnloading)
        bundle.loadingState = LoadingState::InRam;
    bundle.stateComputed = true;  // before its dependencies: they may form a circle

    for (AssetBundleState* needed : std::exchange(bundle.dependencies, {})) {  // a new manifest may name others
        std::erase(needed->usage.cacheDependentBundles, &bundle);
        std::erase(needed->usage.ramDependentBundles, &bundle);
    }
    const CategoryManifest::Entry* entry = packs.GetManifest(category)->Find(bundle.bundleName);
    if (!entry) return;
    for (const std::string& needed : entry->dependencies) Declare(needed, true);
    bundles.AddDependencies(bundle, entry->dependencies);
    const auto addTo = [&bundle](std::vector<AssetBundleState*>& dependents) {
        if (std::ranges::find(dependents, &bundle) == dependents.end()) dependents.push_back(&bundle);
    };
    for (AssetBundleState* needed : bundle.dependencies) {
        if (bundle.storingState == StoringState::InCache) addTo(needed->usage.cacheDependentBundles);
        if (bundle.loadingState == LoadingState::InRam) addTo(needed->usage.ramDependentBundles);
    }
}

void ZOAssetBundlesWorker::SetBundlePriority(const std::string& name, PriorityLayer layer, int grade, bool promoteOnly) {
    if (AssetBundleState* bundle = bundles.GetBundle(name)) bundle->priority.Set(layer, grade, promoteOnly);
}
void ZOAssetBundlesWorker::SetBundlesPriority(const Names& names, PriorityLayer layer, int grade, bool promoteOnly) {
    for (const std::string& name : names) SetBundlePriority(name, layer, grade, promoteOnly);
}
void ZOAssetBundlesWorker::SetAllBundlesPriority(PriorityLayer layer, int grade, bool promoteOnly) {
    for (const auto& bundle : bundles.GetAllBundles()) bundle->priority.Set(layer, grade, promoteOnly);
}

void ZOAssetBundlesWorker::ClearErrors(Operation kind, AssetBundleState& bundle) {
    std::vector<AssetBundleState*> all = BundleDataHolder::GetAllDependencies(bundle);
    all.push_back(&bundle);
    for (AssetBundleState* one : all) {
        const bool both = std::exchange(one->loadingCompromizedBecauseOfStoring, false);
        if (both || kind == Operation::Load) one->loadingErrors = one->cacheRefreshErrors = {};
        if (both || kind == Operation::Download) one->storingErrors = {};
    }
}

void ZOAssetBundlesWorker::SetAsDownloadable(AssetBundleState& bundle, bool downloadable) {
    if (downloadable)
        ClearErrors(Operation::Download, bundle);
    else
        ZOAssetBundlesOperator::Instance()->Abort(LowLevelOperationType::BundleDownload, category, bundle.bundleName);
    bundle.usage.SetShouldBeDownloaded(downloadable);
    hasSomethingToDo = true;
}
void ZOAssetBundlesWorker::SetBundleAsDownloadable(const std::string& name, bool downloadable) {
    if (AssetBundleState* bundle = bundles.GetBundle(name)) SetAsDownloadable(*bundle, downloadable);
}
void ZOAssetBundlesWorker::SetBundlesAsDownloadable(const Names& names, bool downloadable) {
    for (const std::string& name : names) SetBundleAsDownloadable(name, downloadable);
}
void ZOAssetBundlesWorker::SetAllBundlesAsDownloadable(bool downloadable) {
    for (const auto& bundle : bundles.GetAllBundles()) SetAsDownloadable(*bundle, downloadable);
}

void ZOAssetBundlesWorker::ResetCurrentDownload() {
    if (ongoing.isRunning && ongoing.kind == Operation::Download)
        ZOAssetBundlesOperator::Instance()->Abort(LowLevelOperationType::BundleDownload, category, ongoing.operational->bundleName);
}

void ZOAssetBundlesWorker::RequestClearBundle(const std::string& name, bool deleteAllDependentBundlesFirst) {
    AssetBundleState* first = bundles.GetBundle(name);
    if (!first) return;
    std::vector<AssetBundleState*> asked = {first};
    for (size_t i = 0; i < asked.size(); ++i) {
        AssetBundleState& bundle = *asked[i];
        bundle.usage.SetShouldBeDownloaded(false);
        bundle.usage.SetShouldBeDeleted(true);
        ZOAssetBundlesOperator::Instance()->Abort(LowLevelOperationType::BundleDownload, category, bundle.bundleName);
        if (!deleteAllDependentBundlesFirst) break;
        for (AssetBundleState* dependent : bundle.usage.cacheDependentBundles)
            if (std::ranges::find(asked, dependent) == asked.end()) asked.push_back(dependent);
    }
    hasSomethingToDo = true;
}

void ZOAssetBundlesWorker::RequestLoadBundle(const std::string& name, IBundleRequestor* requestor) {
    AssetBundleState* bundle = bundles.GetBundle(name);
    if (!bundle) return;
    ClearErrors(Operation::Load, *bundle);
    hasSomethingToDo = true;
    if (!bundle->usage.AddRequestor(requestor)) return;
    if (bundle->loadingState == LoadingState::Unloading)
        ZOAssetBundlesOperator::Instance()->Abort(LowLevelOperationType::BundleUnload, category, name);
    else if (bundle->loadingState == LoadingState::InRam)
        requestor->OnRequestedBundleLoaded(name, bundle->loadedData);
}
void ZOAssetBundlesWorker::RequestLoadBundles(const Names& names, IBundleRequestor* requestor) {
    for (const std::string& name : names) RequestLoadBundle(name, requestor);
}
void ZOAssetBundlesWorker::RequestUnloadBundle(const std::string& name, IBundleRequestor* requestor) {
    AssetBundleState* bundle = bundles.GetBundle(name);
    if (!bundle) return;
    bundle->usage.RemoveRequestor(requestor);
    Release(*bundle, true);
    hasSomethingToDo = true;
}
void ZOAssetBundlesWorker::RequestUnloadBundles(const Names& names, IBundleRequestor* requestor) {
    for (const std::string& name : names) RequestUnloadBundle(name, requestor);
}
void ZOAssetBundlesWorker::RequestForcedUnloadBundle(const std::string& name) {
    AssetBundleState* bundle = bundles.GetBundle(name);
    if (!bundle) return;
    bundle->usage.SetShouldBeInRamByDefault(false);
    bundle->usage.ClearRequestors();
    Release(*bundle, true);
    hasSomethingToDo = true;
}
void ZOAssetBundlesWorker::SetLoadBundleByDefault(const std::string& name, bool shouldBeLoaded) {
    AssetBundleState* bundle = bundles.GetBundle(name);
    if (!bundle) return;
    bundle->usage.SetShouldBeInRamByDefault(shouldBeLoaded);
    if (shouldBeLoaded)
        ClearErrors(Operation::Load, *bundle);
    else
        Release(*bundle, true);
    hasSomethingToDo = true;
}

void ZOAssetBundlesWorker::EnableUnloadsOnDemandOnce() {
    unloadsAreAskedFor = hasSomethingToDo = true;
}

void ZOAssetBundlesWorker::FreeMemoryImmediate() {
    for (bool isAnyGone = true; isAnyGone;) {
        isAnyGone = false;
        for (const auto& bundle : bundles.GetAllBundles()) {
            if (bundle->loadingState != LoadingState::WaitForUnloading) continue;
            if (!ZOAssetBundlesOperator::Instance()->ForceSafeUnloadBundle(category, bundle->bundleName)) continue;
            RegisterUnloaded(*bundle);
            for (AssetBundleState* needed : bundle->dependencies) Release(*needed, false);
            isAnyGone = true;
        }
    }
}

// Queries

ZOAssetBundlesWorker::Names ZOAssetBundlesWorker::GetDeclaredBundles() const {
    Names names;
    for (const auto& bundle : bundles.GetAllBundles()) names.push_back(bundle->bundleName);
    return names;
}

ZOAssetBundlesWorker::Names ZOAssetBundlesWorker::GetBundleDependencies(const std::string& name) const {
    Names names;
    if (const AssetBundleState* bundle = bundles.GetBundle(name))
        for (const AssetBundleState* needed : BundleDataHolder::GetAllDependencies(*bundle)) names.push_back(needed->bundleName);
    return names;
}

bool ZOAssetBundlesWorker::IsBundleInCache(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    const auto isThere = [](const AssetBundleState* one) { return one->storingState == StoringState::InCache; };
    return bundle && isThere(bundle) && std::ranges::all_of(BundleDataHolder::GetAllDependencies(*bundle), isThere);
}
bool ZOAssetBundlesWorker::IsBundleInRam(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    const auto isThere = [](const AssetBundleState* one) { return one->loadingState == LoadingState::InRam; };
    return bundle && isThere(bundle) && std::ranges::all_of(BundleDataHolder::GetAllDependencies(*bundle), isThere);
}
bool ZOAssetBundlesWorker::AreAllBundlesInCache(const Names& names) const {
    return !names.empty() && std::ranges::all_of(names, [this](const std::string& name) { return IsBundleInCache(name); });
}
bool ZOAssetBundlesWorker::AreAllBundlesInRam(const Names& names) const {
    return !names.empty() && std::ranges::all_of(names, [this](const std::string& name) { return IsBundleInRam(name); });
}
bool ZOAssetBundlesWorker::IsBundleDownloading(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    return bundle && bundle->storingState == StoringState::Downloading;
}

std::shared_ptr<const Pack> ZOAssetBundlesWorker::GetBundleLoadedData(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    return bundle && bundle->loadingState == LoadingState::InRam ? bundle->loadedData : nullptr;
}

float ZOAssetBundlesWorker::GetDownloadProgress(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    if (!bundle) return 0;
    if (bundle->storingState != StoringState::Downloading) return bundle->storingState == StoringState::InCache ? 1 : 0;
    return ZOAssetBundlesOperator::Instance()->GetOperationProgress(LowLevelOperationType::BundleDownload, category, name);
}
float ZOAssetBundlesWorker::GetLoadProgress(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    return bundle && bundle->loadingState == LoadingState::InRam ? 1 : 0;
}
float ZOAssetBundlesWorker::GetDownloadProgress(const Names& names) const {
    return Progress(names, &ZOAssetBundlesWorker::GetDownloadProgress);
}
float ZOAssetBundlesWorker::GetLoadProgress(const Names& names) const {
    return Progress(names, &ZOAssetBundlesWorker::GetLoadProgress);
}
float ZOAssetBundlesWorker::Progress(const Names& names, float (ZOAssetBundlesWorker::*of)(const std::string&) const) const {
    float sum = 0;
    int counted = 0;
    for (const std::string& name : names) {
        if (!BundleExists(name)) continue;
        sum += (this->*of)(name);
        ++counted;
    }
    return counted ? sum / static_cast<float>(counted) : 0;
}

PriorityLayer ZOAssetBundlesWorker::GetMaxPriorityLayer() const {
    if (isInitializingManifests) return PriorityLayer::High;
    if (!hasSomethingToDo && !ongoing.isRunning) return PriorityLayer::Low;
    PriorityLayer most = ongoing.isRunning ? ongoing.priority.layer : PriorityLayer::Low;
    for (const auto& bundle : bundles.GetAllBundles()) {
        const bool needsDownload = bundle->usage.ShouldBeDownloaded() && bundle->storingState != StoringState::InCache;
        const bool needsLoad = bundle->usage.ShouldBeInRam() && bundle->loadingState != LoadingState::InRam;
        const bool isGivenUp = bundle->storingErrors.IsCompromised() || bundle->loadingErrors.IsCompromised();
        if ((needsDownload || needsLoad) && !isGivenUp) most = std::max(most, bundle->VisiblePriority().layer);
    }
    return most;
}

bool ZOAssetBundlesWorker::HasCompromisedDownloads() const {
    return std::ranges::any_of(bundles.GetAllBundles(), [](const auto& bundle) {
        return bundle->storingState != StoringState::InCache && bundle->storingErrors.IsCompromised();
    });
}

}  // namespace Corvalen::ZOAssetBundles
