#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "protocol/Friends.h"
#include "server/Player.h"

class Client;
class ServerCore;

/// Who is whose friend on this server, and who is here: everybody who has signed in with the social network knows all others who have, and
/// some of the cast. Guests have no friends.
class Friends {
public:
    explicit Friends(ServerCore& server) : server(server) {}

    /// A session has begun, or goes on, with the network's identity.
    void OnSignedIn(Client& client);
    void SendList(Client& client);
    /// What friends did while the player was away.
    void SendActivity(Client& client, std::vector<golf::friend_challenge> invitations);

    std::vector<golf::friend_info> Of(const Client& client) const;
    /// Those who have an account.
    static std::vector<std::string> IdsOf(const ServerCore& server, const Player& player);
    static bool AreFriends(const ServerCore& server, const Player& player, const std::string& userId);
    /// He is a friend, and comes into rooms.
    static bool CanBeChallenged(const ServerCore& server, const Player& player, const std::string& userId);
    /// A room that somebody is in and that friends may enter; none when he has left it.
    void SetPublicRoom(const std::string& userId, const golf::Optional<golf::friend_public_room_details>& room);

    /// As friends may know it, now or so many seconds ago.
    bool IsOnline(const std::string& userId, double secondsAgo = 0) const;

private:
    golf::friend_info Describe(const std::string& userId) const;
    std::vector<Client*> SignedIn() const;
    std::set<std::string> EverybodyOnline() const;
    void Watch();
    void TellPresence(const std::string& userId, bool isOnline);
    void Tell(const std::string& about, const golf::req& message);

    ServerCore& server;
    std::set<std::string> online;                                         // as was told last
    std::map<std::string, golf::friend_public_room_details> publicRooms;  // by who is in them
    size_t membersTold = 0;
    bool isWatching = false;
};
