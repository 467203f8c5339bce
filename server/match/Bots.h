#pragma once

#include <random>
#include <string>
#include <vector>

#include "protocol/Match.h"
#include "server/Sheets.h"

struct Tier;

/// Opponents where people are missing: somebody of the cast, whom a bot plays.
namespace Bots {

/// The id of one whose level is near the people's, and who looks like nobody who is here.
std::string Draw(const Sheets& sheets, int level, const std::vector<std::string>& taken, std::mt19937& random);
golf::golf_player Of(const Sheets& sheets, const std::string& id);
/// How well it plays against somebody who has played so many matches.
golf::ownership_info::level_type DrawLevel(const Tier& tier, int matchesPlayed, std::mt19937& random);

}  // namespace Bots
