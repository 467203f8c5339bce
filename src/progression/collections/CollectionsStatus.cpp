#include "progression/collections/CollectionsStatus.h"

#include <algorithm>

#include "engine/data/Numbers.h"
#include "protocol/Collections.h"

namespace ZOCollections {

static CollectionsStatus::Perks Convert(const std::vector<golf::collections_perks>& told) {
    CollectionsStatus::Perks perks;
    for (const golf::collections_perks& perk : told) perks[{static_cast<int>(perk.id)}] = perk.multiplier;
    return perks;
}

CollectionsStatus::CollectionsStatus(const golf::collection_state& told)
    : MaxPerks(Convert(told.max_perks)), UnclaimedPrizes(told.unclaimed_milestones_ids) {
    for (const golf::collections_set& collection : told.status) UserStatus[collection.id] = Convert(collection.perks);
    std::ranges::sort(UnclaimedPrizes);
}

double CollectionsStatus::GetValue(uint32_t collectionId, CollectionPerk perk) const {
    const auto collection = UserStatus.find(collectionId);
    if (collection == UserStatus.end()) return 0;
    const auto value = collection->second.find(perk);
    return value == collection->second.end() ? 0 : value->second;
}

double CollectionsStatus::GetCurrentValueByPerk(CollectionPerk perk) const {
    double sum = 0;
    for (const auto& [id, perks] : UserStatus) sum += GetValue(id, perk);
    return static_cast<float>(Numbers::RoundHalfToEven(sum, 2));
}

uint32_t CollectionsStatus::GetFirstTierIdToClaim() const {
    return UnclaimedPrizes.empty() ? 0 : std::ranges::min(UnclaimedPrizes);
}

}  // namespace ZOCollections
