#include "config/player/ProductIdsMapper.h"
#include "engine/time/Clocks.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"

static constexpr int clubCards = 2;  // a type

static std::vector<OfferItemData> ItemsOf(int type, bool isSingle) {
    constexpr int holeEffect = 1500, box = 3000, club = 506, anyPremiumClub = 70001, ball = 100;
    static constexpr OfferItemData items[][2] = {{{holeEffect, 1}, {holeEffect, 1}},
                                                 {{box, 1}, {box, 1}},
                                                 {{club, 1}, {club, 1}},
                                                 {{ProductIdsMapper::SoftCurrency, 10'000}, {ProductIdsMapper::HardCurrency, 1}},
                                                 {{anyPremiumClub, 1}, {anyPremiumClub, 1}},
                                                 {{ball, 1}, {ball, 1}}};
    if (type < 0 || type >= static_cast<int>(std::size(items))) return {};
    return {items[type], items[type] + (isSingle ? 1 : 2)};
}

static DailyOffer TestOffer(const std::string& id, int type, bool isSingle) {
    return {.offerID = id,
            .titleTag = "daily_offer_title",
            .descriptionTag = "daily_offer_title",
            .OfferType = !isSingle                               ? DailyDealType::BIG
                         : id == GolfDailyDealsManager::mainDeal ? DailyDealType::SMALL
                                                                 : DailyDealType::MEDIUM,
            .items = ItemsOf(type, isSingle),
            .price = {.prices = {10}, .discounts = {20}, .currencies = {"cash"}, .remaining = 1, .most = 1}};
}

void GolfDailyDealsManager::SetupTestDeals(int SecondOffertype, bool single) {
    dealsGenerationTimestamp = static_cast<int>(WallClock::UnixSeconds());  // the player hasn't seen it
    SetupDeals({TestOffer(mainDeal, clubCards, true), TestOffer("deal_big_small_1", SecondOffertype, single),
                TestOffer("deal_big_small_2", SecondOffertype, single)},
               160);
}

void GolfDailyDealsManager::SetupTestDealsFromOption(int dealnumber, int deal1Number, int deal1Type, int deal2Number, int deal2Type) {
    dealsGenerationTimestamp = 1'553'002'800;
    std::vector<DailyOffer> set;
    if (dealnumber >= 1) set.push_back(TestOffer(mainDeal, clubCards, true));
    if (dealnumber >= 2) set.push_back(TestOffer("deal_big_small_1", deal1Type, deal1Number == 1));
    if (dealnumber >= 3) set.push_back(TestOffer("deal_big_small_2", deal2Type, deal2Number == 1));
    // Alone it has the row for itself; two share it.
    for (size_t i = 1; i < set.size(); i++) set[i].OfferType = set.size() == 2 ? DailyDealType::BIG : DailyDealType::MEDIUM;
    SetupDeals(std::move(set), 30);
}
