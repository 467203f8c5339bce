#pragma once

#include "server/ServerCore.h"

/// New versions of the game: players of an older one hear that there is something to install, and a gift waits for those who did.
namespace Updates {

/// A session begins with this version of the game.
void OnLogin(ServerCore& server, Player& player, int version);

}  // namespace Updates
