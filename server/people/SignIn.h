#pragma once

#include <string>
#include <vector>

#include "server/Player.h"

class ServerCore;

/// Players who have shown who they are on the social network, and what that brought them. Guests haven't.
namespace SignIn {

/// The token is the one that the network gave to the player.
void Introduce(ServerCore& server, Player& player, const std::string& token);
/// The prize for that, once: with a session that tells of it. Who goes on as a guest for now gets it later.
void PayPrize(const ServerCore& server, Player& player);
/// The player's id on the social network; empty for a guest.
std::string NetworkId(const Player& player);
/// All of them on this server.
std::vector<std::string> Everybody(const ServerCore& server);

/// Somebody of the cast who came into the game because the player plays it. Until then he has no account.
constexpr int Recruit = 56;
bool HasRecruited(const Player& player);

}  // namespace SignIn
