#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/time/Clocks.h"
#include "server/Certificates.h"
#include "server/Client.h"
#include "server/Network.h"
#include "server/ServerCore.h"
#include "server/match/Rounds.h"
#include "server/people/Friends.h"
#include "server/people/Gifts.h"
#include "server/people/Rooms.h"

/// The game's partner on one machine, and the other side of the link in tests: speaks the game's protocol over TLS on loopback.
/// One thread of its own does everything; what stands below "On the server's thread" may be used inside Run, answers and exchanges.
class PracticeServer final : public ServerCore, public Reception {
public:
    struct Options {
        std::string folder;         // certificates and players
        std::string configuration;  // the game's configuration sheets; those of this source tree when empty
        std::uint16_t port = 0;     // 0 for any free one
        RoundTimes times = {};
        std::uint32_t seed = 0;     // of everything that is left to chance; 0 for another one each time
        bool isClockMoved = false;  // time passes in Advance alone, from the same moment each time
        std::int64_t competitionSeconds = 7 * 24 * 60 * 60;
    };
    using AnswerFunction = std::function<void(Client& client, const golf::req& request)>;

    explicit PracticeServer(const Options& options);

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
    using Exchange = void (*)(PracticeServer& server, Client& client, const golf::req& request);
    static bool Register(golf::req::type_enum type, Exchange exchange);

    // --- On the server's thread ---

    Rounds rounds;
    Friends friends;
    Gifts gifts;
    Rooms rooms;
    std::optional<golf::disconnect::reason_enum> refusal;  // what every login is answered with

    std::vector<Client*> Clients() const override;
    Client* Find(const std::string& userId) const override;
    /// The usual answer, also for scripts that only add to it.
    void AnswerAsUsual(Client& client, const golf::req& request);

    double Now() const override;
    std::int64_t WallClock() const override;
    void Later(double seconds, std::function<void()> action) override;
    void Save(Client& client) override;
    void Change(const std::string& userId, const std::function<void(Player&)>& change) override;

    Client* LogIn(const std::shared_ptr<Link>& link, const golf::create_session& request) override;
    void Answer(Client& client, const golf::req& request) override;
    void LinkLost(Client& client, const Link& link) override;

private:
    void OpenSession(Client& client, const std::shared_ptr<Link>& link, const golf::create_session& request);
    void PassTime(double seconds);

    const bool isClockMoved;
    const std::int64_t wallStart;
    const double start = NativeTime::Now();                // goes on while the machine sleeps, as waits do in the game
    double moved = 0;                                      // seconds, where the clock is moved
    std::multimap<double, std::function<void()>> waiting;  // there, by the time when they are due

    const Certificates certificates;
    std::map<golf::req::type_enum, AnswerFunction> scripts;
    std::map<std::string, std::unique_ptr<Client>> clients;  // by user id
    Network network;                                         // the last one: its thread uses all the others
};
