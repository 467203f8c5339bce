#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <random>
#include <string>
#include <vector>

#include "server/Certificates.h"
#include "server/Client.h"
#include "server/Faults.h"
#include "server/Network.h"
#include "server/PlayerStore.h"
#include "server/Sheets.h"
#include "server/match/RoundTimes.h"
#include "server/match/Rounds.h"

/// The game's partner on one machine, and the other side of the link in tests: speaks the game's protocol over TLS on loopback.
/// One thread of its own does everything; what stands below "On the server's thread" may be used inside Run, answers and exchanges.
class PracticeServer {
public:
    struct Options {
        std::string folder;         // certificates and players
        std::string configuration;  // the game's configuration sheets; those of this source tree when empty
        std::uint16_t port = 0;     // 0 for any free one
        RoundTimes times = {};
        std::uint32_t seed = 0;     // of everything that is left to chance; 0 for another one each time
        bool isClockMoved = false;  // time passes in Advance alone
    };
    using AnswerFunction = std::function<void(Client& client, const golf::req& request)>;

    explicit PracticeServer(const Options& options);
    PracticeServer(const PracticeServer&) = delete;

    std::uint16_t Port() const { return network.Port(); }
    /// The PEM file that the game must trust.
    const std::string& RootCertificate() const { return certificates.root; }

    /// Answers a kind of request in another way from now on; an empty function brings the usual answer back.
    void Script(golf::req::type_enum type, AnswerFunction answer);
    /// Runs this on the server's thread and waits for it.
    void Run(const std::function<void()>& action);

    /// Lets so much time pass at once, where the clock is moved: what is due then has happened on return.
    void Advance(double seconds);

    /// For EXCHANGE.
    static bool Register(golf::req::type_enum type, void (*answer)(Client&, const golf::req&));

    // --- On the server's thread ---

    PlayerStore players;
    const Sheets sheets;

    const RoundTimes times;
    std::mt19937 random;
    Rounds rounds;

    Client* Find(const std::string& userId) const;
    /// Seconds since the server began.
    double Now() const;
    /// Seconds since 1970, for what outlasts the server.
    std::int64_t WallClock() const;
    void Later(double seconds, std::function<void()> action);
    /// Keeps what an exchange changed. A player that couldn't be read again is put back to what was kept last.
    void Save(Client& client);
    /// The usual answer, also for scripts that only add to it.
    void AnswerAsUsual(Client& client, const golf::req& request);

    /// Faults of every connection that opens from now on.
    std::vector<Fault> faults;
    std::optional<golf::disconnect::reason_enum> refusal;  // what every login is answered with
    /// Asked after every message in either direction; true cuts the connection right behind it.
    std::function<bool(Fault::Direction, const golf::req&)> CutAfter;

    // What links tell
    /// Null for one who may not come in.
    Client* LogIn(const std::shared_ptr<Link>& link, const golf::create_session& request);
    void Answer(Client& client, const golf::req& request);
    void LinkLost(Client& client, const Link& link);

private:
    void PassTime(double seconds);

    const bool isClockMoved;
    const std::int64_t wallStart;
    const std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    double moved = 0;                                      // seconds, where the clock is moved
    std::multimap<double, std::function<void()>> waiting;  // there, by the time when they are due

    const Certificates certificates;
    std::map<golf::req::type_enum, AnswerFunction> scripts;
    std::map<std::string, std::unique_ptr<Client>> clients;  // by user id
    Network network;                                         // the last one: its thread uses all the others
};
