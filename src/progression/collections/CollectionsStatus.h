#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <vector>

namespace golf {
struct collection_state;
}

namespace ZOCollections {

/// What collections are good for.
struct CollectionPerk {
    int PerkType = 0;  // the server's number of it
    auto operator<=>(const CollectionPerk&) const = default;
};

/// What the server has told of a player's collections.
struct CollectionsStatus {
    using Perks = std::map<CollectionPerk, double>;

    std::map<uint32_t, Perks> UserStatus;   // by collection
    Perks MaxPerks;                         // the most that can be reached
    std::vector<uint32_t> UnclaimedPrizes;  // tiers whose prize waits, ascending

    CollectionsStatus() = default;
    explicit CollectionsStatus(const golf::collection_state& told);

    double GetValue(uint32_t collectionId, CollectionPerk perk) const;
    /// Of all collections together. Its whole part is the tier that the player has reached.
    double GetCurrentValueByPerk(CollectionPerk perk) const;
    uint32_t GetCollectionTierIdByPerk(CollectionPerk perk) const { return TierOf(GetCurrentValueByPerk(perk)); }
    /// Prizes are claimed from the lowest tier upwards; 0 for none.
    uint32_t GetFirstTierIdToClaim() const;

    static uint32_t TierOf(double value) { return value > 0 ? static_cast<uint32_t>(value) : 0; }
};

}  // namespace ZOCollections

struct GolfCollectionPerk {
    /// Points in the rankings count so much more.
    static constexpr ZOCollections::CollectionPerk LeaderBoardMultiplier{1};
};
