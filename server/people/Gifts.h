#pragma once

#include <string>

#include "protocol/Friends.h"
#include "server/Player.h"

class Client;
class Friends;
class ServerCore;

/// Coins that friends give each other. The giver pays nothing, so the server says how many and how often.
class Gifts {
public:
    Gifts(ServerCore& server, const Friends& friends) : server(server), friends(friends) {}

    golf::gift_action_result::status_type Do(Client& client, const golf::gift_action& action);
    /// Friends of the cast ask for one now and then, as long as the player is here.
    void OnSignedIn(Client& client);

    /// What somebody gets as one present.
    static std::uint32_t AmountFor(const Player& player);

private:
    /// To a real player, away or not, who hears of it at once when he is here.
    void Bring(golf::gift_action_type type, const std::string& from, const std::string& to);
    void GiveAsCast(const std::string& person, const std::string& player);
    void Ask(const std::string& player);

    ServerCore& server;
    const Friends& friends;
};
