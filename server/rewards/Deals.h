#pragma once

#include <optional>
#include <set>
#include <string>

#include "protocol/Shop.h"
#include "server/Player.h"

class ServerCore;

/// What the shop sells for this day only: cards of three clubs, one by one, and a few offers. A new set for each player and UTC day.
class Deals {
public:
    Deals(ServerCore& server, Player& player) : server(server), player(player) {}

    /// Nothing happens while the set of today is still the last one.
    void Renew();
    /// True once for each set: the game is to hear of it now.
    bool BeginToTell();
    /// The game has heard of the last set. Until then nothing of it is sold: an order names no set, and may have waited for a link since
    /// the one before.
    void OnHeard();
    golf::shop_cards ClubDeals();
    golf::shop_deal_status DailyDeals();
    /// Nothing for what isn't a deal.
    std::optional<golf::purchase_product_result> Buy(const golf::purchase_product& order);

private:
    using Result = golf::purchase_product_result;

    int SecondsLeft() const;
    Result BuyCard(const std::string& deal);
    Result BuyOffer(const std::string& offer);

    // What a new set is made of
    golf::shop_cards Cards();
    golf::shop_deal_status Offers(std::int64_t day);
    /// A club that can still be upgraded, or an item that the player lacks; 0 when there is none.
    int Choose(bool isClub, const std::string& rarity, const std::set<int>& taken = {});
    std::vector<int> CoinsFor(int club) const;

    ServerCore& server;
    Player& player;
};
