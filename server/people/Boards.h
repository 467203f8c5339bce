#pragma once

#include <cstdint>

#include "protocol/Leaderboards.h"
#include "server/Player.h"

class ServerCore;
struct Outcome;

/// Competitions: who wins most in a week, among friends, in a league, a country and the world. Friends play in different lands, where a win
/// brings more or less, so among them trophies count, and coins on the other boards. The cast plays, too: it wins as time passes, so that
/// somebody who has just begun can overtake some of them. In his league everybody meets those who win about as much as he does: its first
/// places are within reach for whoever plays a little, and nobody has them for ever.
namespace Boards {

/// The number of the competition that runs now; the next one has the next number.
std::uint32_t Competition(const ServerCore& server);

void Count(const ServerCore& server, Player& player, const Outcome& outcome);
golf::leaderboard Of(const ServerCore& server, const Player& player);

}  // namespace Boards
