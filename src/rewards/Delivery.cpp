#include "rewards/Delivery.h"

#include <optional>

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/data/Log.h"
#include "gameplay/ball/BallPowerManager.h"
#include "net/session/OnSessionState.h"
#include "protocol/Boxes.h"
#include "protocol/Request.h"

using Ids = ProductIdsMapper;

namespace {

UserProducts& Products() {
    return *PlayerData::Instance()->UserProducts;
}

/// How many the player has; nothing for what this version of the game doesn't know.
std::optional<int> Owned(int product) {
    if (Ids::ProductIsLuckyShot(product)) return Products().GetLuckyShotsOwned();
    if (Ids::ProductIsBallPower(product)) {
        const BallPowerManager* powers = BallPowerManager::Instance();
        const BallPowerData* power = powers ? powers->GetBallPower(product) : nullptr;
        return power ? std::optional(power->Quantity) : std::nullopt;
    }
    if (Ids::ProductIsClubQuantity(product)) {
        ClubsManager* clubs = ClubsManager::Instance();
        const Club* club = clubs ? clubs->GetClubByQuantityId(product) : nullptr;
        return club && club->Config->QuantityId == product ? std::optional(club->Quantity) : std::nullopt;
    }
    const CharacterCustomizationManager* catalogue = CharacterCustomizationManager::Instance();
    if (Ids::ProductIsCustomizationItem(product) && !(catalogue && catalogue->GetCustomizationItem(product))) return std::nullopt;
    const ProductInfo* owned = Products().GetProductInfo(product);
    return owned ? owned->quantity : 0;
}

bool IsBox(int product) {
    return Ids::ProductIsBag(product) || Ids::ProductIsTimedBag(product);
}

}  // namespace

Delivery::Delivery(const golf::req& message)
    : Delivery(OnSessionState::IsOlderThanSession(message), OnSessionState::IsOlderThanSession(message)) {}

Prizes Delivery::Take(const std::vector<golf::item_won>& won) const {
    Prizes prizes;
    for (const golf::item_won& one : won)
        Add(prizes, BoxItem::Make(one.items_id, one.quantity, one.duplicate_id, static_cast<BoxItem::SpecialCardType>(one.special_item)),
            IsBox(one.items_id) ? one.quantity : Owned(one.items_id).value_or(0) + one.quantity);
    return prizes;
}

Prizes Delivery::Take(const std::vector<golf::user_info_update>& changes) const {
    using Change = golf::user_info_update;
    Prizes prizes;
    for (const Change& change : changes) {
        const bool isCoins = change.type == Change::coins, isGems = change.type == Change::cash;
        if (change.type == Change::product || change.type == Change::badge)
            Add(prizes, BoxItem::Make(change.product_id, change.delta_amount),
                IsBox(change.product_id) ? change.delta_amount : change.final_amount);
        else if ((isCoins || isGems) && change.delta_amount > 0)
            Add(prizes, BoxItem::Make(isCoins ? Ids::SoftCurrency : Ids::HardCurrency, change.delta_amount), 0);
    }
    return prizes;
}

void Delivery::Add(Prizes& prizes, std::shared_ptr<BoxItem> item, int amount) const {
    if (item->type == BoxItem::softCurr || item->type == BoxItem::hardCurr) {
        if (isMoneyCounted) item->earning = {};
        return prizes.push_back(std::move(item));
    }
    const std::optional<int> owned = Owned(item->id);
    if (!owned) return Log::Warning("the server gives product {}, which isn't known here", item->id);
    item->IsNew = *owned - (areThingsCounted ? item->quantity : 0) < 1;
    if (!areThingsCounted) Products().UpdateProduct(item->id, golf::user_info_update::product, static_cast<uint64_t>(amount), false);
    const bool isShownElsewhere = Ids::ProductIsPomItem(item->id) || Ids::ProductIsBadge(item->id);
    if (item->quantity > 0 && !isShownElsewhere) prizes.push_back(std::move(item));
}

void Delivery::CreditAll(const Prizes& prizes) {
    for (const auto& prize : prizes) prize->earning.Credit();
}
