#pragma once

#include <random>
#include <string>
#include <vector>

#include "protocol/Boxes.h"
#include "server/Player.h"
#include "server/Sheets.h"

/// What boxes hold. Four entries at most: the page that opens them has no room for more.
///
/// An entry is coins, cash, a stack of cards of one club, or an item for the ball. One that the player has already turns into coins.
namespace Drops {

inline constexpr int MostEntries = 4;
std::vector<golf::item_won> OfTimedBox(const Sheets& sheets, int box, const Player& player, std::mt19937& random, int most = MostEntries);
/// A further entry for such a box.
std::vector<golf::item_won> OneMoreOf(const Sheets& sheets, int box, const Player& player, std::mt19937& random);
std::vector<golf::item_won> OfBox(const Sheets& sheets, int box, const Player& player, std::mt19937& random);

/// Of either kind.
std::vector<golf::item_won> OfAnyBox(const Sheets& sheets, int box, const Player& player, std::mt19937& random);
/// Clubs that boxes can hold cards of now or a few levels later, and that aren't at their last level; or items for the ball that the player
/// lacks. Their ids; of one rarity, or of any but the best when it is empty.
std::vector<int> Findable(const Sheets& sheets, const Player& player, bool clubs, const std::string& rarity);

/// So many of a product; of a placeholder (70000 and up, by rarity) that many cards of one club that fits the player.
golf::item_won Draw(const Sheets& sheets, const Player& player, std::mt19937& random, int product, int quantity);

/// Puts it all into the player's hands. The first card of a club brings the club itself.
void Give(Player& player, const std::vector<golf::item_won>& items, const Sheets& sheets);
/// Cards, clubs or anything else that somebody bought or won.
void GiveProduct(Player& player, int product, int quantity, const Sheets& sheets);
/// The same, told as the answer to a purchase tells it.
golf::user_info_update GiveBought(Player& player, int product, int quantity, const Sheets& sheets);

bool IsBox(int product);
/// How many the player has of each that needs no slot.
std::vector<golf::product_info> PlainBoxesOf(const Player& player);

}  // namespace Drops
