#pragma once

#include <cstdint>
#include <string>

#include "server/Player.h"

/// When things happened to a player, in seconds since 1970, by names of their own. What a message says of them is worked out each time.
namespace Moments {

/// 0 for what never happened.
std::int64_t Of(const Player& player, const std::string& name);
void Set(Player& player, const std::string& name, std::int64_t moment);

}  // namespace Moments
