#include "content/older/AssetBundlePacks.h"

#include <algorithm>
#include <ranges>

#include "core/platform/DeviceUtils.h"
#include "engine/data/Numbers.h"
#include "engine/time/Clocks.h"

using Pack = AssetBundlePackState;
using State = Pack::State;

namespace {

/// "env_12" and "12_env" have the number 12.
int NumericId(const std::string& name) {
    const size_t first = name.find('_'), last = name.rfind('_');
    if (first == std::string::npos) return -1;
    const std::optional<int> atEnd = Numbers::ParseInt(name.substr(last + 1));
    return atEnd ? *atEnd : Numbers::ParseInt(name.substr(0, first)).value_or(-1);
}

template <typename Packs, typename Fits>
Pack* First(const Packs& packs, Fits fits) {
    const auto found = std::ranges::find_if(packs, [&](const auto& pack) { return fits(*pack); });
    return found == packs.end() ? nullptr : found->get();
}
/// The one with the highest rank among those that fit.
template <typename Packs, typename Fits, typename Rank>
Pack* Best(const Packs& packs, Fits fits, Rank rank) {
    Pack* best = nullptr;
    for (const auto& pack : packs)
        if (fits(*pack) && (!best || rank(*pack) > rank(*best))) best = pack.get();
    return best;
}

}  // namespace

float Pack::Progress() const {
    if (state == State::Downloading) return operation->progress;
    return IsMissing() ? 0 : 1;
}
Pack::PackPriority Pack::GetPackPriority() const {
    if (state == State::Loaded) return PackPriority::NotDefined;
    return state == State::LoadingFromCache || state == State::Loading ? PackPriority::Foreground : intrinsicPriority;
}
void Pack::SetLoaded() {
    state = State::Loaded;
    lastUsageTime = RealTime::Now();
    ++timesLoaded;
}

Pack& AssetBundlePacks::Add(const std::string& name, bool managed) {
    Pack& pack = *packs.emplace_back(std::make_shared<Pack>());
    pack.packageName = name;
    pack.packageNumericId = NumericId(name);
    pack.managed = managed;
    return pack;
}
Pack* AssetBundlePacks::Find(const std::string& name) const {
    return First(packs, [&](const Pack& pack) { return pack.packageName == name; });
}
Pack* AssetBundlePacks::InState(State state) const {
    return First(packs, [=](const Pack& pack) { return pack.state == state; });
}

/// The last one that is open, unless a more urgent one after it has still to be fetched.
Pack* AssetBundlePacks::GetNextPackToLoadInRAM() const {
    Pack::PackPriority awaited = Pack::PackPriority::NotDefined;
    for (const auto& pack : std::views::reverse(packs)) {
        if (pack->state == State::Downloaded && pack->managed && pack->loadInRam)
            return pack->intrinsicPriority >= awaited ? pack.get() : nullptr;
        const bool isAwaited = pack->state == State::None || pack->state == State::Downloading;
        if (isAwaited && pack->download && !pack->IsCompromized()) awaited = std::max(awaited, pack->intrinsicPriority);
    }
    return nullptr;
}

Pack* AssetBundlePacks::GetNextPackToGetFromCache() const {
    const auto fits = [](const Pack& pack) {
        return pack.state == State::Cached && (pack.loadInRam || pack.loadFromCache) && !pack.IsCompromized();
    };
    return Best(packs, fits, [](const Pack& pack) { return pack.intrinsicPriority; });
}

Pack* AssetBundlePacks::GetNextPackToDownloadFromNet() const {
    const auto fits = [](const Pack& pack) {
        return (pack.state == State::None || pack.state == State::DownloadError) && pack.download && !pack.IsCompromized();
    };
    return Best(packs, fits, [](const Pack& pack) {
        return std::tuple(pack.intrinsicPriority, pack.state == State::None, !pack.HasConsecutiveErrors());
    });
}

Pack* AssetBundlePacks::GetNextPackToUnloadFromRAM(const UnloadingRules& rules, bool force) const {
    const auto isOpenForNobody = [](const Pack& pack) {
        return pack.state == State::Downloaded && (pack.toBeDeleted || (!pack.managed && !pack.loadFromCache));
    };
    if (Pack* pack = First(packs, isOpenForNobody)) return pack;
    Pack* oldest = Best(
        packs, [](const Pack& pack) { return pack.state == State::Unloading; }, [](const Pack& pack) { return -pack.lastUsageTime; });
    if (!oldest || force) return oldest;

    const auto inMemory = std::ranges::count_if(packs, [](const auto& pack) { return pack->state >= State::Loading; });
    const bool isRoomLeft =
        (rules.fullAbsolutePackageNumber >= 0 && inMemory <= rules.fullAbsolutePackageNumber) ||
        (rules.fullPercentage >= 0 && static_cast<float>(inMemory) < rules.fullPercentage * static_cast<float>(packs.size()));
    const bool isYoung = RealTime::Now() - oldest->lastUsageTime < static_cast<double>(rules.oldTime);
    const auto mayStay = [&] {
        switch (rules.criteria) {
            case UnloadingRules::UnloadingCriteria::Always: return false;
            case UnloadingRules::UnloadingCriteria::IfOld: return isYoung;
            case UnloadingRules::UnloadingCriteria::IfFull: return isRoomLeft;
            case UnloadingRules::UnloadingCriteria::IfFullAndOld: return isRoomLeft || isYoung;
            case UnloadingRules::UnloadingCriteria::IfExceedMemoryBudget:
                return rules.ramBudget >= 1 && MemoryInfo::GetUsedRam() < rules.ramBudget;
            case UnloadingRules::UnloadingCriteria::Never: return true;
        }
        return true;
    };
    return mayStay() ? nullptr : oldest;
}

Pack* AssetBundlePacks::GetNextPackToDelete() const {
    return First(packs, [](const Pack& pack) { return pack.toBeDeleted && pack.state == State::Cached; });
}
