#include "shop/deals/DealsManager.h"

#include <algorithm>
#include <array>

#include "customization/clubs/ClubsManager.h"
#include "protocol/Shop.h"
#include "shop/Store.h"

REGISTER(DealsManager) {}

/// How the server knows the places of a set; it has no more of them.
static constexpr std::array dealNames = {"deal_common", "deal_premium", "deal_vip"};

Club* ShopCard::GetClub() const {
    return ClubsManager::Instance()->GetClub(productId);
}

void DealsManager::OnWake() {
    Manager::OnWake();
    ClubsManager::Instance()->OnClubDataUpdate.Once(this, &DealsManager::RequestCardUpdate);
    Store::Instance()->Settled.Once(this, &DealsManager::OnSettled);
}

void DealsManager::SetupDeals(const golf::shop_cards& set) {
    clock.Start(set.seconds_remaining);
    cards.clear();
    for (const golf::shop_card& card : set.cards)
        cards.push_back({card.id,
                         card.quantity,
                         {.prices = card.prizes, .currencies = card.currencies, .remaining = card.remaining, .most = card.max_buyable}});
    OnDealsChanged.Raise();
}

void DealsManager::OnFrame() {
    if (clock.BeginsToEnd()) OnDealsAreEnding.Raise();
}

const ShopCard* DealsManager::GetThisDealCard(int index) const {
    return index >= 0 && index < GetThisDealNumberOfCards() ? &cards[static_cast<size_t>(index)] : nullptr;
}

void DealsManager::BuyDealCardRequest(int index) {
    const ShopCard* card = GetThisDealCard(index);
    if (!card || index >= static_cast<int>(dealNames.size()) || !card->price.CanBeBought() || clock.IsEnding()) return;
    // The answer names the price alone. It may come in another session, with another set.
    const auto oneMore = [this, index](const golf::purchase_product_result&) {
        std::vector<golf::user_info_update> contents;
        if (const ShopCard* sold = GetThisDealCard(index))
            contents.push_back({.type = golf::user_info_update::product, .delta_amount = 1, .product_id = sold->productId});
        return contents;
    };
    const SoftPurchasesManager::Order order{dealNames[static_cast<size_t>(index)], card->price.Cost(), true};
    Store::Instance()->CheckoutDeal(order, oneMore, [](Prizes&) {});
}

void DealsManager::OnSettled(const std::string& product, bool isBought) {
    const auto name = std::ranges::find(dealNames, product);
    const auto index = static_cast<size_t>(name - dealNames.begin());
    if (!isBought || index >= cards.size()) return;
    cards[index].price.boughtSince++;
    OnDealCardUpdated.Raise(static_cast<int>(index), cards[index]);
}

void DealsManager::RequestCardUpdate(Club& club) {
    for (int i = 0; i < GetThisDealNumberOfCards(); i++)
        if (cards[static_cast<size_t>(i)].GetClub() == &club) OnDealCardUpdated.Raise(i, cards[static_cast<size_t>(i)]);
}
