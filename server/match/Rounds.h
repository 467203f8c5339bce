#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "protocol/Match.h"

class Client;
class ServerCore;
class Round;
struct Tier;

/// The matches that are played, and the people who wait for one.
class Rounds {
public:
    explicit Rounds(ServerCore& server);
    ~Rounds();

    /// Takes the player into the queue of a tier. False for one who can't pay it or may not play there.
    bool Enter(Client& client, const golf::enter_game_queue_request& wish);
    /// Out of the queue, and out of a match that was just made. False for one who didn't wait.
    bool Leave(Client& client);

    /// Friends play among themselves: these people, these of the cast and nobody else.
    void BeginAmongFriends(const Tier& tier, const std::vector<Client*>& people, const std::vector<std::string>& cast,
                           const std::string& room);
    /// Somebody, of the cast or not, who has a match and isn't through with it.
    bool IsPlaying(const std::string& userId) const;

    /// The match that the player is in, its results included; null without one.
    Round* Of(const Client& client) const;

    void OnLinkLost(Client& client);
    /// The game comes back and never heard that its match has begun: it has given it up. False without a match.
    bool OnStartMissed(Client& client);
    /// Over a new link, with everything still in the game's memory.
    void OnReturn(Client& client);
    /// The game was started anew.
    void OnFreshLogin(Client& client);

    size_t Count() const { return rounds.size(); }
    size_t Waiting() const { return queue.size(); }

private:
    struct Wish {
        Client* client = nullptr;
        int tier = 0;
        double since = 0;
        bool isFirstMatch = false, withShootout = false;
        golf::golf_player player;
    };

    void Begin(int place);  // in the queue
    void BeginWhereTimeIsUp();
    void Tick();
    bool Dequeue(const Client& client);

    ServerCore& server;
    std::vector<Wish> queue;  // who came first stands first
    std::vector<std::shared_ptr<Round>> rounds;
    bool isTicking = false;
};
