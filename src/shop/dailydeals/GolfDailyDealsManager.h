#pragma once

#include <functional>
#include <string>
#include <vector>

#include "config/player/BoxItem.h"
#include "core/scene/Manager.h"
#include "shop/dailydeals/PromotionStarts.h"
#include "shop/deals/DealsClock.h"
#include "shop/deals/PriceLadder.h"

namespace golf {
struct shop_deal_card;
struct shop_deal_status;
}  // namespace golf

/// What an offer looks like. The main deal is SMALL: it has a tile of its own instead of a card.
enum class DailyDealType { SMALL, BIG, MEDIUM };

struct OfferItemData {
    int productId = 0, productQuantity = 0;
};

/// One of the day's offers: a few things for one price.
struct DailyOffer {
    std::string offerID, titleTag, descriptionTag;
    DailyDealType OfferType = DailyDealType::SMALL;
    std::vector<OfferItemData> items;  // never empty
    PriceLadder price;
};

/// The day's offers. The server renews them; there are always those of the last set. Right after the start of a promotion a new set keeps
/// only its main deal, so that the two don't stand in each other's way.
class GolfDailyDealsManager final : public Manager<GolfDailyDealsManager> {
public:
    static constexpr const char* mainDeal = "daily_deal";

    Event<> OnDealsChanged;
    Event<> OnDealsAreEnding;  // once for each set
    Event<const DailyOffer&> OnDealCardUpdated;

    void ReceivedDataFromServer(const golf::shop_deal_status& status);

    const std::vector<DailyOffer>& GetSpecialOffers() const { return thisDailyDealsOffers; }
    /// Null when there is none.
    const DailyOffer* GetCurrentOfferById(const std::string& offer) const;
    float GetThisDealRemainingTime() const { return clock.Remaining(); }
    bool GetThisDealIsEndingIn5Secs() const { return clock.IsEnding(); }
    /// The player hasn't been shown this set yet.
    bool IsDealNew() const;
    void SaveCurrentDealsGenerationTimestamp() const;

    /// One unit of it, if there is one left: see IPurchases::Checkout. Cards of clubs are among the goods as cards.
    void TryBuyDeal(const std::string& offer, std::function<void(Prizes& goods)> bought);

    // Sets for developers, which no server knows. `type` says what is sold; see TestDeals.cpp.
    /// Two offers beside the main deal.
    void SetupTestDeals(int SecondOffertype, bool single);
    /// As many offers as asked for, with one or two things in each.
    void SetupTestDealsFromOption(int dealnumber, int deal1Number, int deal1Type, int deal2Number, int deal2Type);

    void OnWake() override;
    void OnFrame() override;

private:
    void SetupDeals(std::vector<DailyOffer> set, int secondsRemaining);
    void Apply(const golf::shop_deal_status& status, bool promoStateReady);
    void OnPromotionBegan(const std::string& promotion) { promotionStarts.Add(promotion); }
    void OnPromotionEnded(const std::string& promotion) { promotionStarts.Remove(promotion); }
    void BoughtResult(const std::string& product, bool isBought);

    std::vector<DailyOffer> thisDailyDealsOffers;
    DealsClock clock;
    int dealsGenerationTimestamp = 0;                                  // of the set; 0 before the first
    NotCloned<std::shared_ptr<const golf::shop_deal_status>> waiting;  // until the promotions are known
    PromotionStarts promotionStarts;
};
