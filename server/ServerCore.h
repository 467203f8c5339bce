#pragma once

#include <cstdint>
#include <functional>
#include <random>
#include <string>
#include <vector>

#include "server/PlayerStore.h"
#include "server/RoundTimes.h"
#include "server/Sheets.h"

class Client;

/// What all parts of the practice server share: its players, the sheets, the time and chance. For the server's thread.
class ServerCore {
public:
    ServerCore(const std::string& playersFile, const std::string& configuration, const RoundTimes& times, std::uint32_t seed)
        : players(playersFile), sheets(configuration), times(times), random(seed) {}
    ServerCore(const ServerCore&) = delete;

    PlayerStore players;
    const Sheets sheets;
    const RoundTimes times;
    std::mt19937 random;
    std::int64_t competitionSeconds = 0;  // how long a competition on the boards lasts
    /// A gift on each day comes up over the home page: tests of other things do without it.
    bool givesDailyBonus = false;
    int newestVersion = 0;  // of the game, that anybody plays with

    /// Seconds since the server began.
    virtual double Now() const = 0;
    /// Seconds since 1970, for what outlasts the server.
    virtual std::int64_t WallClock() const = 0;
    virtual void Later(double seconds, std::function<void()> action) = 0;
    /// Everybody who has logged in during this run.
    virtual std::vector<Client*> Clients() const = 0;
    /// One of them; null for others.
    virtual Client* Find(const std::string& userId) const = 0;
    /// Keeps what an exchange changed. A player that couldn't be read again is put back to what was kept last.
    virtual void Save(Client& client) = 0;
    /// For a player who need not be here. Nothing happens when there is none with this id.
    virtual void Change(const std::string& userId, const std::function<void(Player&)>& change) = 0;

protected:
    ~ServerCore() = default;
};
