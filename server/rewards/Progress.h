#pragma once

#include <cstdint>
#include <vector>

#include "protocol/Boxes.h"
#include "protocol/Player.h"
#include "server/Player.h"
#include "server/Tier.h"

class ServerCore;
struct Outcome;

/// What matches cost and bring.
namespace Progress {

bool CanPay(const Player& player, const Tier& tier);
/// The free ticket if there is one, else the fee. True for a ticket.
bool Charge(Player& player, const Tier& tier);
/// The match costs nothing, but the server must know of it when it starts anew.
void PlayFree(Player& player);
/// The match counts: what it cost is spent.
void Count(Player& player, const Outcome& outcome);
/// The player is out of the match. What one cost that never counted comes back. False when there was none.
bool Leave(Player& player);
/// What the game must hear of a ticket that was used.
golf::user_info_update TicketUsed(const Player& player, const Tier& tier);

struct Won {
    std::vector<golf::user_info_update> updates;
    std::vector<std::uint32_t> unlockedTiers;
    std::vector<golf::item_won> unlockPrizes;  // the first match there is free
    golf::Optional<golf::timed_bag_info> box;
};
/// Works out its winnings, and gives what they stand for: coins, experience, levels with their awards, tiers and a box. The game adds coins
/// and awards by itself, from the same sheets.
Won Pay(ServerCore& server, Player& player, const Tier& tier, Outcome outcome);
/// A match among friends costs and brings nothing, but its win counts where it was played.
Won CountAmongFriends(Player& player, const Tier& tier, const Outcome& outcome);

/// Opens the tiers of the player's level; tells which are new.
std::vector<std::uint32_t> OpenTiers(Player& player, const std::vector<Tier>& tiers);
/// Puts a land's first club into the bag of whoever may play there and has none. Returns the cards that came with it.
std::vector<int> GiveFirstClubs(Player& player, const std::vector<Tier>& tiers, const Sheets& sheets);

}  // namespace Progress
