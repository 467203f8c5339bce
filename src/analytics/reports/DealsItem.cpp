/*
 * Describes the day's special offers for analytics, one DealsItem for each thing in them, with its
 * status before and after a visit to the shop. CreateDealsList takes the first picture,
 * OnPurchaseEvent and UpdateStatusOnShopExit renew the later status, and CreateDealItemDict writes
 * the result. DealsRandomItemReplacements learns from purchases what placeholders became, and
 * Apply carries that into the list.
 */
#include "analytics/reports/DealsItem.h"

#include <algorithm>

#include "analytics/reports/ReportValues.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "protocol/Shop.h"
#include "rewards/boxes/BoxesManager.h"

namespace {

/// How the player stands to it.
const char* GetItemStatus(int productId) {
    // Being equipped counts only for something that is owned.
    const auto owned = [](bool isOwned, bool isEquipped = false) { return !isOwned ? "missing" : isEquipped ? "equipped" : "wallet"; };
    using Ids = ProductIdsMapper;
    // Clubs, and quantities of them, are asked of the ClubsManager; ItemOf gives it the club's own
    // id.
    if (Ids::ProductIsClub(productId) || Ids::ProductIsClubQuantity(productId)) {
        ClubsManager& clubs = *ClubsManager::Instance();
        const Club& club = *clubs.GetClub(ItemOf(productId));
        return owned(club.IsOwned(), clubs.IsEquipped(club.ID()));
    }
    const bool isOwned = PlayerData::Instance()->UserProducts->IsProductOwned(productId);
    if (Ids::ProductIsCustomizationItem(productId))
        return owned(isOwned, PlayerCustomizationDataManager::Instance()->IsEquipped(CustomizationSlotId::BallItems, productId));
    if (Ids::ProductIsBag(productId)) return owned(BoxesManager::Instance()->GetBoxAmount(BoxesManager::GetCategoryFromInt(productId)) > 0);
    // Currencies and placeholders aren't things one can own, so neither "missing" nor "wallet"
    // would fit.
    if (Ids::ProductIsHardCurrency(productId) || Ids::ProductIsSoftCurrency(productId) || Ids::ProductIsPlaceholderItem(productId))
        return "undefined";
    return owned(isOwned);
}

const char* GetDealType(const DailyOffer& deal) {
    switch (deal.OfferType) {
        case DailyDealType::MEDIUM: return "special_single_small";
        // A big offer with one thing is a single, and from two on it is a bundle.
        case DailyDealType::BIG: return deal.items.size() < 2 ? "special_single_big" : "special_bundle";
        default: return "deal";
    }
}

}  // namespace

std::vector<DealsItem> DealsItem::CreateDealsList() {
    const GolfDailyDealsManager& deals = *GolfDailyDealsManager::Instance();
    std::vector<DealsItem> list;
    for (const DailyOffer& deal : deals.GetSpecialOffers())
        for (const OfferItemData& offered : deal.items) {
            // A bundle of three gives three entries that share offer id, type and deal status.
            // Both item statuses start out equal, and only the later one moves on.
            DealsItem& item = list.emplace_back();
            item.id = offered.productId;
            item.offerId = deal.offerID;
            item.type = GetDealType(deal);
            item.dealStatus = deal.price.GetCanBeBought() && !deals.GetThisDealIsEndingIn5Secs() ? "proposed" : "sold_out";
            item.itemStatusBefore = item.itemStatusAfter = GetItemStatus(item.id);
        }
    return list;
}

// The statuses so far were those of the placeholder, so both are taken again for the real product.
void DealsItem::Replace(int productId) {
    replacementId = productId;
    itemStatusBefore = itemStatusAfter = GetItemStatus(productId);
}

void DealsItem::OnPurchaseEvent(std::uint64_t eventId) {
    // The same event may arrive more than once, but its id is kept once.
    if (std::ranges::find(purchaseEventIds, eventId) == purchaseEventIds.end()) purchaseEventIds.push_back(eventId);
    dealStatus = "purchased";
    UpdateStatusOnShopExit();
}

void DealsItem::UpdateStatusOnShopExit() {
    itemStatusAfter = GetItemStatus(SettledId());
}

Json DealsItem::CreateDealItemDict() const {
    // `item_id` follows the replacement, while `is_random_item` looks at the original id and so
    // stays 1 after the thing is known.
    return Json::Object({{"item_id", SettledId()},
                         {"deal_type", type},
                         {"deal_status", dealStatus},
                         {"item_status_before", itemStatusBefore},
                         {"item_status_after", itemStatusAfter},
                         {"is_random_item", ProductIdsMapper::ProductIsPlaceholderItem(id) ? 1 : 0},
                         {"deal_id", offerId}});
}

// Pairs placeholders with new products by order. If a deal has one known thing A and the
// placeholders P and Q, and the updates bring A, 7 and 9, then A is skipped, P gets 7 and Q gets
// 9.
void DealsRandomItemReplacements::Detect(const DailyOffer& deal, const golf::purchase_product_result& purchase) {
    std::vector<int> unknown, known;
    for (const OfferItemData& item : deal.items) {
        const bool isUnknown = ProductIdsMapper::ProductIsPlaceholderItem(item.productId) && !replacements.contains(item.productId);
        (isUnknown ? unknown : known).push_back(ItemOf(item.productId));
    }
    auto next = unknown.begin();
    for (const golf::user_info_update& update : purchase.product_updates) {
        const int received = ItemOf(update.product_id);
        const bool isNews = update.type == golf::user_info_update::product && std::ranges::find(known, received) == known.end();
        // Updates beyond the last placeholder are ignored, and placeholders without an update stay
        // unknown.
        if (isNews && next != unknown.end()) replacements[*next++] = received;
    }
}

void DealsRandomItemReplacements::Apply(std::vector<DealsItem>& items) const {
    for (DealsItem& item : items)
        if (const auto found = replacements.find(item.SettledId()); found != replacements.end()) item.Replace(found->second);
}
