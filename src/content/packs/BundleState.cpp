#include "content/packs/BundleState.h"

#include <algorithm>
#include <functional>

#include "engine/data/Expect.h"
#include "engine/time/Clocks.h"

namespace Corvalen::ZOAssetBundles {

namespace {

void StampFirst(double& time) {
    if (time <= 0) time = FrameTime::Now();
}

}  // namespace

void BundlePriority::Set(PriorityLayer newLayer, int newGrade, bool promoteOnly) {
    if (promoteOnly && (newLayer < layer || (newGrade >= 0 && newGrade < grade))) return;
    layer = newLayer;
    if (newGrade >= 0) grade = newGrade;
}

bool PackageUsage::ShouldBeDownloaded() const {
    const bool isMissing = state.storingState == StoringState::NotPresent;
    return cacheCriteria == CacheCriteria::Add || (isMissing && (reDownloadRequired || !cacheDependentBundles.empty()));
}

bool PackageUsage::ShouldBeDeleted() const {
    const bool isInCache = state.storingState == StoringState::InCache;
    if (reDownloadRequired && isInCache) return true;
    return cacheCriteria == CacheCriteria::Remove && (cacheDependentBundles.empty() || !isInCache);
}

void PackageUsage::ReSetup(bool shouldDownload, bool inRam) {
    if (shouldDownload && cacheCriteria == CacheCriteria::Keep) cacheCriteria = CacheCriteria::Add;
    if (!shouldBeInRamByDefaultOverridden) shouldBeInRamByDefault = inRam;
}

bool PackageUsage::SetCriteria(CacheCriteria mine, bool value) {
    if (value == (cacheCriteria == mine)) return false;
    cacheCriteria = value ? mine : CacheCriteria::Keep;
    StampFirst(firstCacheChangeRequestTime);
    return true;
}

bool PackageUsage::IsRequested() const {
    return std::ranges::any_of(useRequests, [](const Ref<IBundleRequestor>& requestor) { return bool(requestor); });
}

bool PackageUsage::HasRequestor(const IBundleRequestor* requestor) const {
    return std::ranges::any_of(useRequests, [requestor](const Ref<IBundleRequestor>& one) { return one == requestor; });
}

bool PackageUsage::AddRequestor(IBundleRequestor* requestor) {
    if (HasRequestor(requestor)) return false;
    Expect(bool(Ref<IBundleRequestor>(requestor)), "who asks for a pack must be a component or another Tracked");
    useRequests.emplace_back(requestor);
    StampFirst(firstRequestorChangeTime);
    return true;
}

void PackageUsage::RemoveRequestor(IBundleRequestor* requestor) {
    const auto isLeaving = [requestor](const Ref<IBundleRequestor>& one) { return !one || one == requestor; };
    if (std::erase_if(useRequests, isLeaving) > 0 && useRequests.empty()) StampFirst(firstRequestorChangeTime);
}

void PackageUsage::ClearRequestors() {
    if (!useRequests.empty()) StampFirst(firstRequestorChangeTime);
    useRequests.clear();
}

void PackageUsage::AddPriorityModifier(const BundlePriority& priority) {
    if (state.priority >= priority) return;
    if (priorityModifier)
        priorityModifier->Set(priority.layer, priority.grade, true);
    else
        priorityModifier = priority;
}

AssetBundleState* BundleDataHolder::AddBundle(const std::string& name, bool managed, bool dependencyOnly) {
    if (GetBundle(name)) return nullptr;
    AssetBundleState* state = states.emplace_back(std::make_unique<AssetBundleState>(name, managed, dependencyOnly)).get();
    byName.emplace(name, state);
    return state;
}

void BundleDataHolder::AddDependencies(AssetBundleState& bundle, const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        AssetBundleState* needed = GetBundle(name);
        if (needed && std::ranges::find(bundle.dependencies, needed) == bundle.dependencies.end()) bundle.dependencies.push_back(needed);
    }
}

AssetBundleState* BundleDataHolder::GetBundle(std::string_view name) const {
    const auto found = byName.find(name);
    return found == byName.end() ? nullptr : found->second;
}

std::vector<AssetBundleState*> BundleDataHolder::GetAllDependencies(const AssetBundleState& bundle) {
    std::vector<AssetBundleState*> all;
    const std::function<void(const AssetBundleState&)> visit = [&](const AssetBundleState& from) {
        for (AssetBundleState* needed : from.dependencies)
            if (std::ranges::find(all, needed) == all.end()) {
                all.push_back(needed);
                visit(*needed);
            }
    };
    visit(bundle);
    return all;
}

}  // namespace Corvalen::ZOAssetBundles
