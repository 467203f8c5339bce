#pragma once

#include <random>

#include "protocol/Collections.h"
#include "server/Player.h"
#include "server/Sheets.h"

class Client;

/// What a player's collections are worth, and the tiers that they bring him to: each has a box, which he gets once.
namespace Collections {

bool AreOpen(const Player& player, const Sheets& sheets);
golf::collection_state StateOf(const Player& player, const Sheets& sheets);
/// So much more than once do his points in the rankings count.
double MultiplierOf(const Player& player, const Sheets& sheets);

/// From the lowest tier upwards. The contents of its box are the player's.
golf::claim_collections_response Claim(Player& player, int tier, const Sheets& sheets, std::mt19937& random);

/// The game knows this state: from now on it hears of changes.
void RememberTold(Player& player, const golf::collection_state& state);
/// The player owns something else now.
void TellChanges(Client& client);

}  // namespace Collections
