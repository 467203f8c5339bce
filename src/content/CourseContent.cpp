#include "content/CourseContent.h"

#include <algorithm>

#include "content/courses/EnvAndHolesDownloadManager.h"
#include "content/courses/MonkeyDatabasesDownloadManager.h"

namespace CourseContent {

namespace {

constexpr float shareOfLands = 0.75f;  // of the progress; the rest belongs to the shots

/// In a world without them, as in tests, nothing can come, and nobody waits.
std::vector<CoursePacksManager*> Managers() {
    std::vector<CoursePacksManager*> all = {EnvAndHolesDownloadManager::Get(), MonkeyDatabasesDownloadManager::Get()};
    std::erase(all, nullptr);
    return all;
}

template <typename Question>
bool All(Question question) {
    return std::ranges::all_of(Managers(), question);
}
template <typename Question>
bool Any(Question question) {
    return std::ranges::any_of(Managers(), question);
}

float Progress(int envId, const Holes& holes, float (CoursePacksManager::*of)(int, const Holes&) const) {
    const CoursePacksManager *lands = EnvAndHolesDownloadManager::Get(), *shots = MonkeyDatabasesDownloadManager::Get();
    const bool hasLands = lands && lands->HasBundles(envId, holes), hasShots = shots && shots->HasBundles(envId, holes);
    if (hasLands && hasShots) return shareOfLands * (lands->*of)(envId, holes) + (1 - shareOfLands) * (shots->*of)(envId, holes);
    if (hasLands) return (lands->*of)(envId, holes);
    return hasShots ? (shots->*of)(envId, holes) : 1;
}

}  // namespace

bool IsInitialized() {
    return All([](const CoursePacksManager* packs) { return packs->IsReady(); });
}
bool HasBundles(int envId, const Holes& holes) {
    return Any([&](const CoursePacksManager* packs) { return packs->HasBundles(envId, holes); });
}
bool AreDownloaded(int envId, const Holes& holes) {
    return All([&](const CoursePacksManager* packs) { return packs->AreAssetBundlesDownloaded(envId, holes); });
}
bool AreLoaded(int envId, const Holes& holes) {
    return All([&](const CoursePacksManager* packs) { return packs->AreAssetBundlesLoaded(envId, holes); });
}
bool AreDownloading(int envId, const Holes& holes) {
    return Any([&](const CoursePacksManager* packs) { return packs->AreAssetBundlesDownloading(envId, holes); });
}
void StartDownload(int envId, const Holes& holes, bool loadInRam, bool isHighPriority) {
    for (CoursePacksManager* packs : Managers()) packs->StartDownloadAssetBundles(envId, holes, loadInRam, isHighPriority);
}
float DownloadProgress(int envId, const Holes& holes) {
    return Progress(envId, holes, &CoursePacksManager::GetAssetBundlesDownloadProgress);
}
float LoadProgress(int envId, const Holes& holes) {
    return Progress(envId, holes, &CoursePacksManager::GetAssetBundlesLoadProgress);
}

Routine LoadSharedAssetBundlesSequentially(int envId) {
    if (auto* lands = EnvAndHolesDownloadManager::Get()) {
        Routine load = lands->LoadSharedAssetBundlesSequentially(envId);
        co_await load;
    }
}
void Release(int envId) {
    if (auto* lands = EnvAndHolesDownloadManager::Get()) lands->UnloadSharedBundles(envId);
    for (CoursePacksManager* packs : Managers()) packs->Release(envId);
}
void PrioritizeLuckyShotHole(int envId, int hole) {
    if (auto* lands = EnvAndHolesDownloadManager::Get()) lands->PrioritizeLuckyShotHole(envId, hole);
}

bool AreBundlesChanged() {
    const auto* lands = EnvAndHolesDownloadManager::Get();
    return lands && lands->AreBundlesChanged();
}
void OnBundlesChanged() {
    if (auto* lands = EnvAndHolesDownloadManager::Get()) lands->OnBundlesChanged();
}

}  // namespace CourseContent
