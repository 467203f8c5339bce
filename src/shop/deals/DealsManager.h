#pragma once

#include <functional>
#include <vector>

#include "core/scene/Manager.h"
#include "shop/deals/DealsClock.h"
#include "shop/deals/PriceLadder.h"

class Club;
namespace golf {
struct shop_cards;
}

/// Cards of one club, sold one by one.
struct ShopCard {
    int productId = 0;  // the club
    int quantity = 0;
    PriceLadder price;

    Club* GetClub() const;
};

/// The club deals: a few cards that the server chooses, dearer with each that is bought. There are always those of the last set.
class DealsManager final : public Manager<DealsManager> {
public:
    Event<> OnDealsChanged;
    Event<> OnDealsAreEnding;  // once for each set
    Event<int, const ShopCard&> OnDealCardUpdated;

    void SetupDeals(const golf::shop_cards& set);
    float GetThisDealRemainingTime() const { return clock.Remaining(); }
    bool GetThisDealIsEndingIn5Secs() const { return clock.IsEnding(); }
    int GetThisDealNumberOfCards() const { return static_cast<int>(thisDealCards.size()); }
    /// Null when there is none.
    const ShopCard* GetThisDealCard(int index) const;

    /// One card of it, if there is one left. The price shows at once.
    void BuyDealCardRequest(int index);

    void OnWake() override;
    void OnFrame() override;

private:
    void RequestCardUpdate(Club& club);
    void BoughtResult(const std::string& product, bool isBought);

    std::vector<ShopCard> thisDealCards;
    DealsClock clock;
};
