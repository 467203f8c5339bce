#pragma once

#include <cstdint>

#include "protocol/Leaderboards.h"
#include "server/Player.h"

class ServerCore;

/// Competitions: who wins most coins in a week, among friends, in a league, a country and the world. The cast plays, too: it wins as time
/// passes, so that somebody who has just begun can overtake some of them.
namespace Boards {

/// The number of the competition that runs now; the next one has the next number.
std::uint32_t Competition(const ServerCore& server);

/// Coins that the player has won in a match.
void Count(const ServerCore& server, Player& player, int winnings);
golf::leaderboard Of(const ServerCore& server, const Player& player);

}  // namespace Boards
