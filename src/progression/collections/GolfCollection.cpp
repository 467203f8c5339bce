#include "progression/collections/GolfCollection.h"

#include <algorithm>
#include <tuple>

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "customization/clubs/ClubsManager.h"

namespace {

/// Clubs by their terrain, then what the ball wears.
int GetCardinalNumber(int itemId) {
    struct Family {
        int first, last, rank;
    };
    constexpr Family clubs[] = {{500, 549, 1}, {600, 649, 2}, {700, 749, 3}, {800, 849, 4}, {900, 949, 5}, {550, 598, 6}};
    for (const Family& family : clubs)
        if (family.first <= itemId && itemId <= family.last) return family.rank;
    if (ProductIdsMapper::ProductIsHole(itemId)) return 7;
    if (ProductIdsMapper::ProductIsClub(itemId)) return -1;
    if (ProductIdsMapper::ProductIsSkin(itemId)) return 8;
    if (ProductIdsMapper::ProductIsTrail(itemId)) return 9;
    return -1;
}

struct GolfCollectionsItemsComparable {
    int id = 0;
    const Club* club = nullptr;  // null for what isn't one
    bool isOwned = false;

    explicit GolfCollectionsItemsComparable(int id) : id(id) {
        if (ProductIdsMapper::ProductIsClub(id)) club = ClubsManager::Instance()->GetClub(id);
        isOwned = club ? club->IsOwned() : PlayerData::Instance()->UserProducts->IsProductOwned(id);
    }
    bool CanLevelUp() const { return club && club->CanLevelUp(); }
    bool operator<(const GolfCollectionsItemsComparable& other) const {
        return std::tuple(!CanLevelUp(), isOwned, GetCardinalNumber(id)) <
               std::tuple(!other.CanLevelUp(), other.isOwned, GetCardinalNumber(other.id));
    }
};

}  // namespace

GolfCollection::GolfCollection(uint32_t id, const std::vector<uint32_t>& items) : CollectionId(id) {
    std::vector<GolfCollectionsItemsComparable> pieces(items.begin(), items.end());
    std::ranges::stable_sort(pieces, std::less());
    Level = DEFAULT_MAX_LEVEL;
    for (const GolfCollectionsItemsComparable& piece : pieces) {
        ItemsList.push_back(piece.id);
        upgradableItems += piece.CanLevelUp();
        lockedItems += !piece.isOwned;
        if (!piece.club || !piece.isOwned) continue;
        maxLevel = std::max(maxLevel, piece.club->MaxLevel());
        if (piece.club->Level < piece.club->MaxLevel()) Level = std::min(Level, piece.club->Level);
    }
    if (lockedItems > 0) Level = -1;
}

bool GolfCollection::operator<(const GolfCollection& other) const {
    return std::tuple(-upgradableItems, lockedItems, CollectionId) <
           std::tuple(-other.upgradableItems, other.lockedItems, other.CollectionId);
}
