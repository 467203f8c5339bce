#pragma once

#include <algorithm>
#include <compare>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/packs/BundleListeners.h"
#include "engine/data/Enumeration.h"

namespace Corvalen::ZOAssetBundles {

enum class PriorityLayer { Low, Standard, High };
VALUE_NAMES(PriorityLayer, Low, Standard, High)

/// The layer first, then the grade in it; any grade below 0 means none, and is less than 0.
struct BundlePriority {
    PriorityLayer layer = PriorityLayer::Standard;
    int grade = -1;

    /// A negative grade leaves the grade as it is. With `promoteOnly` neither of the two ever gets lower.
    void Set(PriorityLayer newLayer, int newGrade, bool promoteOnly);

    friend bool operator==(const BundlePriority& a, const BundlePriority& b) { return (a <=> b) == 0; }
    friend std::strong_ordering operator<=>(const BundlePriority& a, const BundlePriority& b) {
        return a.layer != b.layer ? a.layer <=> b.layer : std::max(a.grade, -1) <=> std::max(b.grade, -1);
    }
};

/// Failures of one kind on one pack. At the maximum the pack is given up.
class CumulativeErrors {
public:
    static constexpr int SmallErrorPoints = 1, MediumErrorPoints = 40, BigErrorPoints = 100;
    static constexpr int ConsecutiveErrorPointsThreshold = 3, MaxCumulativeErrorPoints = 100;

    void Add(int points) { errorPoints += points; }
    void Compromise() { errorPoints = MaxCumulativeErrorPoints; }
    void ClearErrorPoints() { errorPoints = 0; }

    bool HasErrors() const { return errorPoints > 0; }
    /// From now on there is some time between two attempts.
    bool HasConsecutiveErrors() const { return errorPoints >= ConsecutiveErrorPointsThreshold; }
    bool IsCompromised() const { return errorPoints >= MaxCumulativeErrorPoints; }
    int GetErrors() const { return errorPoints; }

private:
    int errorPoints = 0;
};

enum class StoringState { Undefined, NotPresent, Downloading, InCache, Clearing };
VALUE_NAMES(StoringState, Undefined, NotPresent, Downloading, InCache, Clearing)
/// WaitForUnloading: nobody wants it any more, but it is still there.
enum class LoadingState { Undefined, NotLoaded, Loading, InRam, WaitForUnloading, Unloading };
VALUE_NAMES(LoadingState, Undefined, NotLoaded, Loading, InRam, WaitForUnloading, Unloading)

/// What the operator can be busy with.
enum class LowLevelOperationType { BundleDownload, BundleLoad, BundleUnload };

enum class CacheCriteria { Keep, Add, Remove };
VALUE_NAMES(CacheCriteria, Keep, Add, Remove)

struct AssetBundleState;

/// Who wants a pack where.
class PackageUsage {
public:
    explicit PackageUsage(const AssetBundleState& state) : state(state) {}

    bool ShouldBeDownloaded() const;
    bool ShouldBeDeleted() const;
    bool ShouldBeInRam() const { return shouldBeInRamByDefault || !ramDependentBundles.empty() || IsRequested(); }
    CacheCriteria GetCacheCriteria() const { return cacheCriteria; }
    bool GetShouldBeInRamByDefault() const { return shouldBeInRamByDefault; }

    /// Takes what the category does with every new pack, as far as nobody asked for something else.
    void ReSetup(bool shouldDownload, bool inRam);
    bool SetShouldBeDownloaded(bool value) { return SetCriteria(CacheCriteria::Add, value); }
    bool SetShouldBeDeleted(bool value) { return SetCriteria(CacheCriteria::Remove, value); }
    void SetShouldBeInRamByDefault(bool value) { shouldBeInRamByDefault = value, shouldBeInRamByDefaultOverridden = true; }
    bool AddRequestor(IBundleRequestor* requestor);
    bool HasRequestor(const IBundleRequestor* requestor) const;
    void RemoveRequestor(IBundleRequestor* requestor);
    void ClearRequestors();
    /// Borrows the priority of a pack that waits for this one, when that is the higher one.
    void AddPriorityModifier(const BundlePriority& priority);

    std::vector<Ref<IBundleRequestor>> useRequests;        // those that were destroyed read as empty
    std::vector<AssetBundleState*> ramDependentBundles;    // loaded, or about to be, and in need of this one
    std::vector<AssetBundleState*> cacheDependentBundles;  // the same on the disk
    std::optional<BundlePriority> priorityModifier;
    bool reDownloadRequired = false;                                         // what is in the cache can't be opened
    double firstCacheChangeRequestTime = -1, firstRequestorChangeTime = -1;  // frame time; the first wish since the last operation

private:
    bool SetCriteria(CacheCriteria mine, bool value);
    bool IsRequested() const;

    const AssetBundleState& state;
    CacheCriteria cacheCriteria = CacheCriteria::Keep;
    bool shouldBeInRamByDefault = false, shouldBeInRamByDefaultOverridden = false;
};

/// One pack of a category: where it is, what went wrong with it, who wants it.
struct AssetBundleState {
    AssetBundleState(std::string name, bool isManaged, bool isDependencyOnly)
        : bundleName(std::move(name)), managed(isManaged), dependencyOnly(isDependencyOnly) {}
    AssetBundleState(const AssetBundleState&) = delete;

    const std::string bundleName;
    bool stateComputed = false;  // since the category's manifest came
    StoringState storingState = StoringState::Undefined;
    LoadingState loadingState = LoadingState::Undefined;
    CumulativeErrors storingErrors, loadingErrors, cacheRefreshErrors;  // the last: of downloads because it couldn't be opened
    bool loadingCompromizedBecauseOfStoring = false;
    bool gaveWay = false;  // other packs needed its room on the disk: it comes back when somebody asks for it
    BundlePriority priority;
    bool managed;         // whoever asks for it makes assets of its files; otherwise it is handed over as it is
    bool dependencyOnly;  // only another pack needs it
    std::shared_ptr<const Pack> loadedData;
    std::vector<AssetBundleState*> dependencies;  // direct ones
    PackageUsage usage{*this};

    /// What can't be had can't be opened either, until somebody asks for one of the two.
    void CompromiseStoring() {
        storingErrors.Compromise();
        loadingErrors.Compromise();
        loadingCompromizedBecauseOfStoring = true;
    }
    const BundlePriority& VisiblePriority() const { return usage.priorityModifier ? *usage.priorityModifier : priority; }
};

/// All packs that a category knows, in the order in which they were named. Nothing is ever removed.
class BundleDataHolder {
public:
    /// Null when there is one of that name.
    AssetBundleState* AddBundle(const std::string& name, bool managed, bool dependencyOnly);
    void AddDependencies(AssetBundleState& bundle, const std::vector<std::string>& names);
    AssetBundleState* GetBundle(std::string_view name) const;
    const std::vector<std::unique_ptr<AssetBundleState>>& GetAllBundles() const { return states; }
    /// Direct and indirect ones, each once; on a circle the pack itself, too.
    static std::vector<AssetBundleState*> GetAllDependencies(const AssetBundleState& bundle);

private:
    std::vector<std::unique_ptr<AssetBundleState>> states;
    std::map<std::string, AssetBundleState*, std::less<>> byName;
};

}  // namespace Corvalen::ZOAssetBundles
