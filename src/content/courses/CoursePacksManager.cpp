#include "content/courses/CoursePacksManager.h"

#include <algorithm>

#include "content/CourseContent.h"
#include "content/packs/PackFiles.h"
#include "engine/objects/TypeInfo.h"

using Corvalen::ZOAssetBundles::LoadingState;

void CoursePacksManager::StartDownloadAssetBundles(int envId, const Holes& holes, bool loadInRam, bool isHighPriority) {
    Names names = GetBundleNames(envId, holes);
    if (names.empty()) return;
    if (isHighPriority) {
        for (const std::string& name : Names(names)) {
            const Names needed = GetBundleDependencies(name);
            names.insert(names.end(), needed.begin(), needed.end());
        }
        // What is on its way already isn't begun anew, however often a player taps.
        if (std::ranges::none_of(names, [this](const std::string& name) { return IsBundleDownloading(name); })) ResetCurrentDownload();
    }
    DeclareBundles(names);
    if (isHighPriority) SetBundlesPriority(names, PriorityLayer::High);
    for (const std::string& name : names) {
        if (!IsBundleInCache(name)) SetBundleAsDownloadable(name, true);
        if (loadInRam && !IsBundleInRam(name)) RequestLoadBundle(name, this);
    }
}

bool CoursePacksManager::AreAssetBundlesDownloaded(int envId, const Holes& holes) const {
    const Names names = GetBundleNames(envId, holes);
    return names.empty() || AreAllBundlesInCache(names);
}
bool CoursePacksManager::AreAssetBundlesLoaded(int envId, const Holes& holes) const {
    const Names names = GetBundleNames(envId, holes);
    return names.empty() || AreAllBundlesInRam(names);
}
bool CoursePacksManager::AreAssetBundlesDownloading(int envId, const Holes& holes) const {
    const float progress = GetAssetBundlesDownloadProgress(envId, holes);
    return progress > 0 && progress < 1;
}
float CoursePacksManager::GetAssetBundlesDownloadProgress(int envId, const Holes& holes) const {
    const Names names = GetBundleNames(envId, holes);
    return names.empty() ? 1 : GetDownloadProgress(names);
}
float CoursePacksManager::GetAssetBundlesLoadProgress(int envId, const Holes& holes) const {
    const Names names = GetBundleNames(envId, holes);
    return names.empty() ? 1 : GetLoadProgress(names);
}

void CoursePacksManager::Release(int envId) {
    RequestUnloadBundles(GetBundleNames(envId), this);
}

// What happens

void CoursePacksManager::OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& /*pack*/) {
    CourseContent::OnDownloadSucceeded.Raise(bundle);
}

void CoursePacksManager::OnNewBundleDownloadFailed(const std::string& bundle) {
    CourseContent::OnDownloadFailed.Raise(bundle);
}

void CoursePacksManager::OnRequestedBundleLoadingFailed(const std::string& bundle) {
    if (IsBundleInCache(bundle)) CourseContent::OnDownloadFailed.Raise(bundle);  // else it has been told already
}

void CoursePacksManager::OnBundleLoadInRamSucceeded(const std::string& bundle) {
    PackFiles::Add(Category() + "/" + bundle, GetBundleLoadedData(bundle));
}
void CoursePacksManager::OnBundleUnloadFromRam(const std::string& bundle) {
    PackFiles::Remove(Category() + "/" + bundle);
}

void CoursePacksManager::OnDestroy() {
    for (const std::string& bundle : GetInRamBundles()) PackFiles::Remove(Category() + "/" + bundle);
    ZOAssetBundlesManager::OnDestroy();
}

// What changes

void CoursePacksManager::Renew(const std::vector<int>& envIds) {
    for (const int envId : envIds) {
        for (const std::string& bundle : GetBundleNames(envId)) {
            if (IsBundleInCache(bundle) || IsBundleDownloading(bundle)) outdated.push_back(bundle);
            SetBundleAsDownloadable(bundle, false);
        }
        Release(envId);
    }
    ZOAssetBundlesControl::SynchRemoteAssetBundlesForCategory(Category(), true);
}

bool CoursePacksManager::IsRenewing() const {
    const auto isLeaving = [](const auto& bundle) {
        return bundle->loadingState == LoadingState::WaitForUnloading || bundle->loadingState == LoadingState::Unloading;
    };
    return isAskingServer || std::ranges::any_of(Bundles().GetAllBundles(), isLeaving);
}

void CoursePacksManager::OnManifestInitializationCompleted() {
    isAskingServer = false;
    SetBundlesAsDownloadable(std::exchange(outdated, {}), true);
}

/// The server is asked again by itself, but who waits for a course must hear that nothing comes now.
void CoursePacksManager::OnManifestInitializationFailed() {
    isAskingServer = false;
    const Names declared = GetDeclaredBundles();
    for (const std::string& bundle : declared)
        if (Bundles().GetBundle(bundle)->priority.layer == PriorityLayer::High) CourseContent::OnDownloadFailed.Raise(bundle);
}
