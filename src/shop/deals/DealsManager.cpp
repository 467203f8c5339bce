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
    Store::Instance()->Settled.Once(this, &DealsManager::BoughtResult);
}

void DealsManager::SetupDeals(const golf::shop_cards& set) {
    clock.Start(set.seconds_remaining);
    thisDealCards.clear();
    for (const golf::shop_card& card : set.cards)
        thisDealCards.push_back(
            {card.id,
             card.quantity,
             {.prices = card.prizes, .currencies = card.currencies, .remaining = card.remaining, .most = card.max_buyable}});
    OnDealsChanged.Raise();
}

void DealsManager::OnFrame() {
    if (clock.BeginsToEnd()) OnDealsAreEnding.Raise();
}

const ShopCard* DealsManager::GetThisDealCard(int index) const {
    return index >= 0 && index < GetThisDealNumberOfCards() ? &thisDealCards[static_cast<size_t>(index)] : nullptr;
}

void DealsManager::BuyDealCardRequest(int index) {
    const ShopCard* card = GetThisDealCard(index);
    if (!card || index >= static_cast<int>(dealNames.size()) || !card->price.GetCanBeBought() || clock.IsEnding()) return;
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

void DealsManager::BoughtResult(const std::string& product, bool isBought) {
    const auto name = std::ranges::find(dealNames, product);
    const auto index = static_cast<size_t>(name - dealNames.begin());
    if (!isBought || index >= thisDealCards.size()) return;
    thisDealCards[index].price.boughtInThisSession++;
    OnDealCardUpdated.Raise(static_cast<int>(index), thisDealCards[index]);
}

void DealsManager::RequestCardUpdate(Club& club) {
    for (int i = 0; i < GetThisDealNumberOfCards(); i++)
        if (thisDealCards[static_cast<size_t>(i)].GetClub() == &club) OnDealCardUpdated.Raise(i, thisDealCards[static_cast<size_t>(i)]);
}
