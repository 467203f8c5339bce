#include "server/rewards/Deals.h"

#include <algorithm>
#include <array>

#include "protocol/Player.h"
#include "server/SessionPart.h"
#include "server/rewards/Drops.h"
#include "server/rewards/Moments.h"

using Update = golf::user_info_update;
using golf::shop_deal_card;

namespace {

constexpr std::int64_t day = 24 * 60 * 60;
constexpr auto clubDeals = "club deals", dailyDeals = "daily deals", dealsDay = "deals day", toldDay = "deals told",
               heardDay = "deals heard", hadDeals = "had deals";
constexpr std::array names = {"deal_common", "deal_premium", "deal_vip"};

/// The last price holds for all that follow.
template <typename Card, typename Prices>
std::pair<int, int> PriceOf(const Card& card, const Prices& prices) {
    if (prices.empty()) return {Player::Coins, 0};
    const auto step = std::min(static_cast<size_t>(card.max_buyable - card.remaining), prices.size() - 1);
    return {card.currencies.at(std::min(step, card.currencies.size() - 1)) == "cash" ? Player::Cash : Player::Coins, prices[step]};
}

/// One of the card is sold, if there is one and the player has enough. The answer tells.
template <typename Card, typename Prices>
bool Pay(Player& player, Card& card, const Prices& prices, golf::purchase_product_result& answer) {
    using Result = golf::purchase_product_result;
    const auto [currency, price] = PriceOf(card, prices);
    answer.result = card.remaining < 1               ? Result::invalid_purchase
                    : player.Owned(currency) < price ? Result::insufficent_funds
                                                     : Result::success;
    if (answer.result != Result::success) return false;
    card.remaining--;
    player.Give(currency, -price);
    answer.product_updates.push_back(player.News(currency, -price));
    return true;
}

}  // namespace

// Sets

int Deals::SecondsLeft() const {
    return static_cast<int>(day - server.WallClock() % day);
}

void Deals::Renew() {
    const std::int64_t today = server.WallClock() / day;
    if (Moments::Of(player, dealsDay) == today) return;
    Moments::Set(player, dealsDay, today);
    player.Remember(clubDeals, Cards());
    player.Remember(dailyDeals, Offers(today));
    Moments::Set(player, hadDeals, 1);
}

bool Deals::BeginToTell() {
    const std::int64_t last = Moments::Of(player, dealsDay);
    if (Moments::Of(player, toldDay) == last) return false;
    Moments::Set(player, toldDay, last);
    return true;
}

void Deals::OnHeard() {
    Moments::Set(player, heardDay, Moments::Of(player, toldDay));
}

golf::shop_cards Deals::ClubDeals() {
    auto set = player.Recall<golf::shop_cards>(clubDeals);
    set.seconds_remaining = SecondsLeft();
    return set;
}

golf::shop_deal_status Deals::DailyDeals() {
    auto set = player.Recall<golf::shop_deal_status>(dailyDeals);
    set.seconds_remaining = SecondsLeft();
    return set;
}

/// One of each rarity; where the player can't get such a club yet, any other. The best one costs gems.
golf::shop_cards Deals::Cards() {
    golf::shop_cards set;
    for (const std::string rarity : {"common", "premium", "vip"}) {
        std::set<int> taken;
        for (const golf::shop_card& card : set.cards) taken.insert(card.id);
        const int wanted = Choose(true, rarity, taken), club = wanted ? wanted : Choose(true, "", taken);
        if (!club) break;
        const bool isForGems = wanted && rarity == "vip";
        const std::vector<int> prices = isForGems ? std::vector{40, 80} : CoinsFor(club);
        const int count = static_cast<int>(prices.size());
        set.cards.push_back({.id = club,
                             .quantity = 1,
                             .prizes = prices,
                             .currencies = std::vector<std::string>(prices.size(), isForGems ? "cash" : "coin"),
                             .remaining = count,
                             .max_buyable = count});
    }
    return set;
}

/// For a card of it, and for each that follows on the same day. Clubs for later lands are dearer, as fees and prizes are there; or coins
/// would pile up.
std::vector<int> Deals::CoinsFor(int club) const {
    const std::string id = std::to_string(club), rarity = server.sheets.Find("customizationList", "id", id)->Text("rarity");
    std::vector<int> prices = rarity == "common"    ? std::vector{100, 150, 250, 400, 600}
                              : rarity == "premium" ? std::vector{400, 700, 1200}
                              : rarity == "vip"     ? std::vector{1000, 2000, 4000}
                                                    : std::vector{2000, 4000, 8000};
    constexpr int lastLevelOfFirstLands = 4;
    if (server.sheets.Find("club", "id", id)->Number("level") > lastLevelOfFirstLands)
        for (int& price : prices) price += price * 3 / 2;
    return prices;
}

/// Every kind of offer comes round within three days.
golf::shop_deal_status Deals::Offers(std::int64_t today) {
    constexpr int premiumBox = 3001;
    golf::shop_deal_status set{.creation_timestamp = static_cast<int>(today)};
    const auto add = [&](shop_deal_card::box_enum size, const char* id, std::vector<int> items, std::vector<int> quantities,
                         std::vector<int> costs, const char* currency) {
        if (std::ranges::find(items, 0) != items.end()) return;  // nothing of that kind is left
        const int count = static_cast<int>(costs.size());
        set.cards.push_back({.box_type = size,
                             .id = id,
                             .items = std::move(items),
                             .quantities = std::move(quantities),
                             .costs = std::move(costs),
                             .currencies = std::vector<std::string>(static_cast<size_t>(count), currency),
                             .remaining = count,
                             .max_buyable = count});
    };
    using enum shop_deal_card::box_enum;
    if (const int club = Choose(true, "")) add(none, "daily_deal", {club}, {1}, CoinsFor(club), "coin");
    const bool isFirst = Moments::Of(player, hadDeals) == 0;  // a ball of the first collection
    switch (isFirst ? 0 : today % 3) {
        case 0:
            add(small, "deal_ball", {Choose(false, isFirst ? "common" : "")}, {1}, {80}, "cash");
            add(small, "deal_coins", {Player::Coins}, {2500}, {60}, "cash");
            break;
        case 1:
            add(small, "deal_club_cards", {Choose(true, "common")}, {5}, {300, 600}, "coin");
            add(small, "deal_big_chest", {premiumBox}, {1}, {180}, "cash");
            break;
        default: add(big, "deal_big_chest", {premiumBox, Player::Coins}, {1, 1000}, {200}, "cash");
    }
    return set;
}

int Deals::Choose(bool isClub, const std::string& rarity, const std::set<int>& taken) {
    std::vector<int> found = Drops::Findable(server.sheets, player, isClub, rarity);
    std::erase_if(found, [&](int item) { return taken.contains(item); });
    const bool isFirst = Moments::Of(player, hadDeals) == 0;
    if (found.empty()) return 0;
    if (!isFirst) return found[std::uniform_int_distribution<size_t>(0, found.size() - 1)(server.random)];
    // A new player gets what his first collection lacks.
    const auto collection = [&](int item) {
        return server.sheets.Find("customizationList", "id", std::to_string(item))->Number("collectionId");
    };
    return *std::ranges::min_element(found, {}, [&](int item) { return std::pair(player.Owned(item) > 0, collection(item)); });
}

// Buying

std::optional<Deals::Result> Deals::Buy(const golf::purchase_product& order) {
    const auto offers = player.Recall<golf::shop_deal_status>(dailyDeals);
    const bool isOffer = std::ranges::find(offers.cards, order.purchase_id, &shop_deal_card::id) != offers.cards.end();
    if (!order.is_deal && !isOffer) return std::nullopt;
    if (Moments::Of(player, heardDay) != Moments::Of(player, dealsDay))
        return Result{.purchase_id = order.purchase_id, .result = Result::invalid_purchase};
    return order.is_deal ? BuyCard(order.purchase_id) : BuyOffer(order.purchase_id);
}

Deals::Result Deals::BuyCard(const std::string& deal) {
    Result answer{.purchase_id = deal, .result = Result::invalid_purchase};
    auto set = player.Recall<golf::shop_cards>(clubDeals);
    const auto index = static_cast<size_t>(std::ranges::find(names, deal) - names.begin());
    if (index >= set.cards.size() || !Pay(player, set.cards[index], set.cards[index].prizes, answer)) return answer;
    player.Remember(clubDeals, set);
    const Sheets::Row* club = server.sheets.Find("club", "id", std::to_string(set.cards[index].id));
    Drops::GiveProduct(player, club->Number("quantityId"), 1, server.sheets);
    return answer;
}

Deals::Result Deals::BuyOffer(const std::string& offer) {
    Result answer{.purchase_id = offer, .result = Result::invalid_purchase};
    auto set = player.Recall<golf::shop_deal_status>(dailyDeals);
    shop_deal_card& card = *std::ranges::find(set.cards, offer, &shop_deal_card::id);
    if (!Pay(player, card, card.costs, answer)) return answer;
    player.Remember(dailyDeals, set);
    for (size_t i = 0; i < card.items.size(); i++) {
        const int item = card.items[i], quantity = card.quantities[i];
        if (const Sheets::Row* club = server.sheets.Find("club", "id", std::to_string(item))) {
            Drops::GiveProduct(player, club->Number("quantityId"), quantity, server.sheets);
            answer.product_updates.push_back(player.News(item, quantity));
        } else {
            answer.product_updates.push_back(Drops::GiveBought(player, item, quantity, server.sheets));
        }
    }
    return answer;
}

BEFORE_SESSION(deals) {
    Deals(server, player).Renew();
}
IN_SESSION_STATE(deals) {
    state.shop_deal_status = Deals(server, player).ClubDeals();
    state.new_shop_deal_status = Deals(server, player).DailyDeals();
}
