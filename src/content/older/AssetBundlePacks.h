#pragma once

#include <memory>
#include <string>
#include <vector>

#include "content/downloads/PackAssets.h"
#include "content/older/AssetBundleManager.h"
#include "engine/data/Enumeration.h"

/// A content pack that was declared to an AssetBundleDownloadsManager.
struct AssetBundlePackState {
    /// Downloaded: open, but not read. Unloading: nobody wants it in memory, where it still is.
    enum class State { None, Downloading, DownloadError, Downloaded, Cached, LoadingFromCache, Loading, Loaded, Unloading };
    enum class PackPriority { NotDefined, BackgroundSecondary, BackgroundPrimary, Foreground };

    std::string packageName;
    int packageNumericId = -1;  // for the server
    bool managed = true;        // else it is only opened
    bool isNew = false;         // it wasn't on this device when the game started
    State state = State::None;
    PackPriority intrinsicPriority = PackPriority::Foreground;
    bool loadInRam = false, loadFromCache = false, download = false, toBeDeleted = false;  // what may, or must, happen to it
    int timesLoaded = 0;
    int consecutiveErrorsCounter = 0;  // in points; with the most of them it is left alone until it is declared again
    int maxConsecutiveErrorsPoints = 1000, smallErrorPoints = 1, bigErrorPoints = 100;  // with a most below 1 it never is
    double lastUsageTime = 0;                                                           // real time
    AssetBundles::AssetBundleManager::Operation operation;                              // while it is on its way
    AssetBundles::Bundle assetBundle;
    std::shared_ptr<PackAssets> assets;

    void AddSmallError() { consecutiveErrorsCounter += smallErrorPoints; }
    void AddBigError() { consecutiveErrorsCounter += bigErrorPoints; }
    bool HasConsecutiveErrors() const { return consecutiveErrorsCounter > 0; }
    bool IsCompromized() const { return maxConsecutiveErrorsPoints >= 1 && consecutiveErrorsCounter >= maxConsecutiveErrorsPoints; }
    bool IsMissing() const { return state < State::Downloaded; }
    bool IsMandatory() const { return isNew && intrinsicPriority == PackPriority::Foreground; }
    float Progress() const;  // 0..1 of its way to this device
    /// What is being read comes first, what is there last.
    PackPriority GetPackPriority() const;
    void SetLoaded();
};
VALUE_NAMES(AssetBundlePackState::State, None, Downloading, DownloadError, Downloaded, Cached, LoadingFromCache, Loading, Loaded, Unloading)

/// Which packs leave the memory, of those that nobody wants there. Below 0 a limit counts as not set.
struct UnloadingRules {
    enum class UnloadingCriteria { Always, IfOld, IfFull, IfFullAndOld, IfExceedMemoryBudget, Never };

    UnloadingCriteria criteria = UnloadingCriteria::Always;
    float oldTime = -1;         // seconds without use
    float fullPercentage = -1;  // 0..1 of all packs
    int fullAbsolutePackageNumber = -1;
    int ramBudget = -1;  // megabytes
};
VALUE_NAMES(UnloadingRules::UnloadingCriteria, Always, IfOld, IfFull, IfFullAndOld, IfExceedMemoryBudget, Never)

/// The packs in the order in which they were declared, and which one it is the turn of: null when there is none.
class AssetBundlePacks {
public:
    using Pack = AssetBundlePackState;

    Pack& Add(const std::string& name, bool managed);
    Pack* Find(const std::string& name) const;
    Pack* InState(Pack::State state) const;
    auto begin() const { return packs.begin(); }
    auto end() const { return packs.end(); }
    size_t size() const { return packs.size(); }

    Pack* GetNextPackToLoadInRAM() const;
    Pack* GetNextPackToGetFromCache() const;
    Pack* GetNextPackToDownloadFromNet() const;
    /// With `force` also one that the rules would keep.
    Pack* GetNextPackToUnloadFromRAM(const UnloadingRules& rules, bool force) const;
    Pack* GetNextPackToDelete() const;

private:
    std::vector<std::shared_ptr<Pack>> packs;
};
