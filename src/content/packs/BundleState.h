#pragma once

#include <compare>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Corvalen::ZOAssetBundles {

class Pack;

/// Whoever wants a pack in memory. May be called inside its own request, when the pack is there already.
class IBundleRequestor {
public:
    virtual ~IBundleRequestor() = default;
    virtual void OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) = 0;
    /// For good, until somebody asks again.
    virtual void OnRequestedBundleLoadingFailed(const std::string& bundle) = 0;
};

enum class PriorityLayer { Low, Standard, High };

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
/// WaitForUnloading: nobody wants it any more, but it is still there.
enum class LoadingState { Undefined, NotLoaded, Loading, InRam, WaitForUnloading, Unloading };

enum class CacheCriteria { Keep, Add, Remove };

struct AssetBundleState;

/// Who wants a pack where.
class PackageUsage {
public:
    explicit PackageUsage(const AssetBundleState& state) : state(state) {}

    bool ShouldBeDownloaded() const;
    bool ShouldBeDeleted() const;
    bool ShouldBeInRam() const { return shouldBeInRamByDefault || !useRequests.empty() || !ramDependentBundles.empty(); }

    /// Takes what the category does with every new pack, as far as nobody asked for something else.
    void ReSetup(bool shouldDownload, bool inRam);
    bool SetShouldBeDownloaded(bool value) { return SetCriteria(CacheCriteria::Add, value); }
    bool SetShouldBeDeleted(bool value) { return SetCriteria(CacheCriteria::Remove, value); }
    void SetShouldBeInRamByDefault(bool value) { shouldBeInRamByDefault = value, shouldBeInRamByDefaultOverridden = true; }
    bool AddRequestor(IBundleRequestor* requestor);
    void RemoveRequestor(IBundleRequestor* requestor);
    void ClearRequestors();
    /// Borrows the priority of a pack that waits for this one, when that is the higher one.
    void AddPriorityModifier(const BundlePriority& priority);

    std::vector<IBundleRequestor*> useRequests;
    std::vector<AssetBundleState*> ramDependentBundles;    // loaded, or about to be, and in need of this one
    std::vector<AssetBundleState*> cacheDependentBundles;  // the same on the disk
    std::optional<BundlePriority> priorityModifier;
    bool reDownloadRequired = false;                                         // what is in the cache can't be opened
    double firstCacheChangeRequestTime = -1, firstRequestorChangeTime = -1;  // frame time; the first wish since the last operation

private:
    bool SetCriteria(CacheCriteria mine, bool value);

    const AssetBundleState& state;
    CacheCriteria cacheCriteria = CacheCriteria::Keep;
    bool shouldBeInRamByDefault = false, shouldBeInRamByDefaultOverridden = false;
};

/// One pack of a category: where it is, what went wrong with it, who wants it.
struct AssetBundleState {
    AssetBundleState(std::string name, bool isDependencyOnly) : bundleName(std::move(name)), dependencyOnly(isDependencyOnly) {}
    AssetBundleState(const AssetBundleState&) = delete;

    const std::string bundleName;
    bool stateComputed = false;  // since the category's manifest came
    StoringState storingState = StoringState::Undefined;
    LoadingState loadingState = LoadingState::Undefined;
    CumulativeErrors storingErrors, loadingErrors, cacheRefreshErrors;  // the last: of downloads because it couldn't be opened
    bool loadingCompromizedBecauseOfStoring = false;
    BundlePriority priority;
    bool dependencyOnly;  // only another pack needs it
    std::shared_ptr<const Pack> loadedData;
    std::vector<AssetBundleState*> dependencies;  // direct ones
    PackageUsage usage{*this};

    const BundlePriority& VisiblePriority() const { return usage.priorityModifier ? *usage.priorityModifier : priority; }
};

/// All packs that a category knows, in the order in which they were named. Nothing is ever removed.
class BundleDataHolder {
public:
    /// Null when there is one of that name.
    AssetBundleState* AddBundle(const std::string& name, bool dependencyOnly);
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
