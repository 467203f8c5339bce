#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "protocol/Match.h"
#include "protocol/Request.h"
#include "server/Tier.h"

class Client;
class ServerCore;

/// One match as the server leads it: everybody on the same holes, people on their own devices and bots on that of one of them.
///
/// It believes no one: a message counts when its sender drives the ball it tells of and the ball can do that now.
class Round {
public:
    struct Seat {
        golf::golf_player player;  // its id is the place at the table, from 1
        Client* client = nullptr;  // null for a bot

        // On the holes
        int hole = 0;               // its place in the match, from 0
        std::vector<int> strokes;   // by hole
        std::vector<double> times;  // seconds, by hole
        bool isDone = false;        // with the hole; in a rush with all of them
        bool isRolling = false;
        double finishedAt = 0;  // in a rush

        // People
        bool isReady = false, hasLeft = false, hasResults = false, isMinimized = false, usedTicket = false;
        double awaySince = -1;  // -1 while there

        // Bots
        golf::ownership_info::level_type level = golf::ownership_info::easy;
        Seat* driver = nullptr;
        double drivenUntil = -1;      // when its driver went; -1 while it is driven
        golf::ownership_data record;  // what it said it plays
        bool hasRecord = false;       // it has ever said so

        // Shootout
        bool isInShootout = false, hasShot = false;
        double distance = -1, shotAt = 0;  // -1 until it is known
        int shootoutPlace = 0;
        golf::shootout_end unplayed;  // how it ends for a ball that isn't hit

        std::uint32_t Id() const { return player.id; }
        bool IsBot() const { return !client; }
        /// Stayed to the end of the shootout without a shot: behind all others, though its ball may lie nearer.
        bool IsUnplayed() const { return isInShootout && !hasShot && !hasLeft && !unplayed.position.empty(); }
        int Total() const;
        double Time() const;
    };
    struct Guest {
        Client* client = nullptr;
        golf::golf_player player;
    };

    struct Terms {
        bool isFirstMatch = false, withShootout = false;
        /// Friends who met there play for nothing, and with these of the cast alone.
        std::string room;
        std::vector<std::string> cast;
    };

    Round(ServerCore& server, Tier tier, const std::vector<Guest>& guests, Terms terms);
    Round(const Round&) = delete;

    /// Tells everybody who plays where.
    void Announce();
    /// What time brings; several times a second.
    void Tick();
    /// Nobody is left who would hear of it.
    bool IsOver() const;

    // From the players
    void OnReady(Client& client);
    void OnShot(Client& client, const golf::shot_taken& shot);
    void OnStop(Client& client, const golf::stop_moving& stop);
    void OnHoleCompleted(Client& client, const golf::hole_completed& hole);
    void OnRecord(Client& client, const golf::ownership_data& record);
    void OnShootoutSetup(Client& client, const golf::shootout_setup& setup);
    void OnShootoutShot(Client& client, const golf::shootout_taken& shot);
    void OnShootoutEnd(Client& client, const golf::shootout_end& end);
    void OnChat(Client& client, const golf::req& message);
    void OnMinimized(Client& client, bool isMinimized);
    void OnQuit(Client& client);

    void OnLinkLost(Client& client);
    void OnReturn(Client& client);
    /// For those who start the game anew, or play another match.
    void OnGone(Client& client, golf::quit_game::quit_reason_enum reason);

    bool Has(const Client& client) const;
    /// Has a seat here, and no results yet.
    bool IsPlaying(const std::string& userId) const;
    bool IsLoading() const { return phase == Phase::Loading; }

private:
    enum class Phase { Loading, Playing, AfterHole, Shootout, Over };

    // Round.cpp: people and bots
    Seat* SeatOf(const Client& client);
    /// The participant when it is the sender's own or a bot that it drives; null, with a log line, for every other one.
    Seat* Driven(Client& client, std::uint32_t id, const char* what);
    std::vector<Seat*> People();  // who haven't left
    bool IsThere(const Seat& seat) const;
    bool IsAmongFriends() const { return !terms.room.empty(); }
    bool IsHeld();
    void Send(Seat& seat, golf::req message);
    void Tell(const golf::req& message, const Seat* butNot = nullptr);
    void Start();
    /// One who keeps the others waiting, or can't pay any more.
    void TurnAway(Seat& seat);
    void CheckPeople();
    void HandBotsOver();
    void HandBot(Seat& bot, Seat& driver);
    void Close(Seat& seat, golf::quit_game::quit_reason_enum reason);
    void CountAsLost(Seat& seat, golf::quit_game::quit_reason_enum reason);

    // Holes.cpp: what is played
    void BeginHole();
    bool IsWaitedFor(const Seat& seat) const;
    void TickHole();
    bool IsTimeUp(double beforeClock, bool isBallOnItsWay);
    void TickRush();
    void EndHole();
    void GoOn();
    void TellNextHole(int hole, const std::vector<golf::rank_data>& ranks);
    void CompleteClassic(Seat& seat);
    void CompleteRush(Seat& seat);
    void TellLatecomers(const Seat* butNot);
    std::vector<golf::rank_data> Ranks() const;
    std::vector<const Seat*> Order() const;

    // Shootout.cpp
    bool FindStakes();
    bool BeginShootout();
    void CallToShootout(Seat& seat, const std::vector<Seat*>& group);
    void TellShootout(const golf::req& message, const Client* butNot);
    void TickShootout();
    void EndShootout();

    // Results.cpp
    void Finish();
    void SendResults(Seat& seat, bool isTimeUp = false);

    ServerCore& server;
    const Tier tier;
    const std::string id;
    const Terms terms;
    std::vector<int> holes;
    std::vector<bool> mirrored;
    int shootoutHole = 0;

    std::vector<Seat> seats;
    Phase phase = Phase::Loading;
    double phaseSince = 0, startedAt = 0, holeSince = 0;
    double suddenDeathSince = -1;  // -1 before it
    double heldUntil = 0;
    std::vector<std::uint32_t> stakes;  // places that the shootout decides
};
