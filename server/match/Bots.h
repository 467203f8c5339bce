#pragma once

#include <random>
#include <string>
#include <vector>

#include "protocol/Match.h"
#include "server/Sheets.h"

struct Tier;

/// Opponents where people are missing.
namespace Bots {

/// A name that nobody here has yet, a level near the people's, and a ball of its own taste.
golf::golf_player Draw(const Sheets& sheets, int level, const std::vector<std::string>& takenNames, std::mt19937& random);
/// How well it plays against somebody who has played so many matches.
golf::ownership_info::level_type DrawLevel(const Tier& tier, int matchesPlayed, std::mt19937& random);

}  // namespace Bots
