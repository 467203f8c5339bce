#pragma once

#include <cstdint>
#include <string>

#include "protocol/Request.h"
#include "server/Player.h"

class ServerCore;

/// When things happened to a player, in seconds since 1970, by names of their own. What a message says of them is worked out each time.
namespace Moments {

/// 0 for what never happened.
std::int64_t Of(const Player& player, const std::string& name);
void Set(Player& player, const std::string& name, std::int64_t moment);

/// Everything in a session state that time has changed since it was stored.
void BringUpToDate(ServerCore& server, const Player& player, golf::session_state& state);

}  // namespace Moments
