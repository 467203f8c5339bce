#pragma once

#include <set>
#include <string>

#include "content/DownloadsBaseManager.h"
#include "content/courses/CoursePacksManager.h"

/// Landscapes and their holes, as far as they didn't come with the game: a pack for the land, one for each hole, and two that are shared.
class EnvAndHolesDownloadManager final : public DownloadsBaseManager<EnvAndHolesDownloadManager, CoursePacksManager> {
public:
    Names GetBundleNames(int envId, const Holes& holes = {}) const override;

    /// The land and this hole come before everything else.
    void PrioritizeLuckyShotHole(int envId, int hole);
    /// First what all lands share, then what the holes of this one do; in memory until `UnloadSharedBundles`.
    Routine LoadSharedAssetBundlesSequentially(int envId);
    void UnloadSharedBundles(int envId);

    /// The server has new packs for these lands: ids with commas in between. Nobody plays until they are taken in.
    void OnBundlesChangedForEnvs(const std::string& commaSeparatedIds);
    bool AreBundlesChanged() const { return _flagOnBundlesesChangedForEnvs; }
    /// For each frame of the menus while that holds.
    void OnBundlesChanged();

    void OnStart() override;

private:
    void OnConfigurationFileProcessed();
    Routine FetchDeclaredInMenus();

    std::set<std::string> declaredBundles;  // fetched without being asked for
    bool _flagOnBundlesesChangedForEnvs = false;
    std::string cachedCommaSeparatedEnvIDs;  // empty once the old packs are on their way out
};
