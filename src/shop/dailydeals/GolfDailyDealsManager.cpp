#include "shop/dailydeals/GolfDailyDealsManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/DailyDealsConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/storage/Settings.h"
#include "menu/doors/Promotions.h"
#include "protocol/Shop.h"
#include "shop/Store.h"

REGISTER(GolfDailyDealsManager) {}

namespace {

// The numbers of the sets that this player has seen last, and that a promotion has pushed aside.
std::string SeenKey() {
    return PlayerData::Instance()->Id() + "_deal_timestamp";
}
std::string KilledKey() {
    return PlayerData::Instance()->Id() + "_deal_killed";
}

DailyOffer OfferOf(const golf::shop_deal_card& card) {
    using Card = golf::shop_deal_card;
    DailyOffer offer{.offerID = card.id,
                     .price = {.prices = card.costs, .currencies = card.currencies, .remaining = card.remaining, .most = card.max_buyable}};
    if (card.id != GolfDailyDealsManager::mainDeal)
        offer.OfferType = card.box_type == Card::small ? DailyDealType::MEDIUM
                          : card.box_type == Card::big ? DailyDealType::BIG
                                                       : DailyDealType::SMALL;
    if (const auto* texts = ConfigurationHandlers::Current().DailyDealsConfiguration->extraProductsDictionary.Find(card.id)) {
        offer.titleTag = texts->TitleId;
        offer.descriptionTag = texts->TextId;
        offer.price.discounts = texts->OldCost;
    }
    for (size_t i = 0; i < std::min(card.items.size(), card.quantities.size()); i++)
        offer.items.push_back({card.items[i], card.quantities[i]});
    return offer;
}

}  // namespace

void GolfDailyDealsManager::OnWake() {
    Manager::OnWake();
    Store::Instance()->Settled.Once(this, &GolfDailyDealsManager::BoughtResult);
}

// Sets

void GolfDailyDealsManager::ReceivedDataFromServer(const golf::shop_deal_status& status) {
    promotionStarts.Load();
    IPromotions* promotions = RoomAbove<IPromotions>();
    if (promotions) {
        promotions->OfferWithBubbleBegan.Once(this, &GolfDailyDealsManager::OnPromotionBegan);
        promotions->OfferEnded.Once(this, &GolfDailyDealsManager::OnPromotionEnded);
    }
    const bool promoStateReady = !promotions || promotions->AreLoaded();
    *waiting = promoStateReady ? nullptr : std::make_shared<const golf::shop_deal_status>(status);
    Apply(status, promoStateReady);
}

void GolfDailyDealsManager::Apply(const golf::shop_deal_status& status, bool promoStateReady) {
    IPromotions* promotions = RoomAbove<IPromotions>();
    const std::vector<std::string> active = promotions ? promotions->ActiveAndWithBubbleOffers() : std::vector<std::string>();
    promotionStarts.CleanUp(promoStateReady ? &active : nullptr);

    dealsGenerationTimestamp = status.creation_timestamp;
    Settings& settings = Settings::Player();
    if (IsDealNew() && promoStateReady && !promotionStarts.CanShowDailyDeal()) settings.SetInt(KilledKey(), dealsGenerationTimestamp);
    const bool isMainDealOnly = settings.GetInt(KilledKey(), 0) == dealsGenerationTimestamp || (IsDealNew() && !promoStateReady);
    std::vector<DailyOffer> set;
    for (const golf::shop_deal_card& card : status.cards) {
        if (card.id == "none" || (isMainDealOnly && card.id != mainDeal)) continue;
        set.push_back(OfferOf(card));
    }
    SetupDeals(std::move(set), status.seconds_remaining);
}

void GolfDailyDealsManager::SetupDeals(std::vector<DailyOffer> set, int secondsRemaining) {
    thisDailyDealsOffers = std::move(set);
    std::erase_if(thisDailyDealsOffers, [](const DailyOffer& offer) {
        if (offer.items.empty()) Log::Warning("the daily offer {} has nothing in it", offer.offerID);
        return offer.items.empty();
    });
    clock.Start(secondsRemaining);
    OnDealsChanged.Raise();
}

void GolfDailyDealsManager::OnFrame() {
    if (*waiting && RoomAbove<IPromotions>()->AreLoaded()) Apply(*std::exchange(*waiting, nullptr), true);
    if (clock.BeginsToEnd()) OnDealsAreEnding.Raise();
}

bool GolfDailyDealsManager::IsDealNew() const {
    return Settings::Player().GetInt(SeenKey(), 0) != dealsGenerationTimestamp;
}
void GolfDailyDealsManager::SaveCurrentDealsGenerationTimestamp() const {
    if (*waiting) return;  // a promotion may still push it aside
    Settings::Player().SetInt(SeenKey(), dealsGenerationTimestamp);
}

const DailyOffer* GolfDailyDealsManager::GetCurrentOfferById(const std::string& offer) const {
    const auto found = std::ranges::find(thisDailyDealsOffers, offer, &DailyOffer::offerID);
    return found == thisDailyDealsOffers.end() ? nullptr : &*found;
}

// Buying

void GolfDailyDealsManager::TryBuyDeal(const std::string& offer, std::function<void(Prizes& goods)> bought) {
    const DailyOffer* deal = GetCurrentOfferById(offer);
    if (!deal || !deal->price.GetCanBeBought() || clock.IsEnding()) return;
    Store::Instance()->CheckoutDeal({offer, deal->price.Cost()}, {}, std::move(bought));
}

void GolfDailyDealsManager::BoughtResult(const std::string& product, bool isBought) {
    const auto deal = std::ranges::find(thisDailyDealsOffers, product, &DailyOffer::offerID);
    if (!isBought || deal == thisDailyDealsOffers.end()) return;
    deal->price.boughtInThisSession++;
    OnDealCardUpdated.Raise(*deal);
}
