#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "server/Certificates.h"
#include "server/Client.h"
#include "server/Faults.h"
#include "server/Network.h"
#include "server/PlayerStore.h"
#include "server/Sheets.h"

/// The game's partner on one machine, and the other side of the link in tests: speaks the game's protocol over TLS on loopback.
/// One thread of its own does everything; what stands below "On the server's thread" may be used inside Run, answers and exchanges.
class PracticeServer {
public:
    struct Options {
        std::string folder;         // certificates and players
        std::string configuration;  // the game's configuration sheets; those of this source tree when empty
        std::uint16_t port = 0;     // 0 for any free one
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

    /// For EXCHANGE.
    static bool Register(golf::req::type_enum type, void (*answer)(Client&, const golf::req&));

    // --- On the server's thread ---

    PlayerStore players;
    const Sheets sheets;

    Client* Find(const std::string& userId) const;
    void Later(double seconds, std::function<void()> action) { network.Later(seconds, std::move(action)); }
    /// The usual answer, also for scripts that only add to it.
    void AnswerAsUsual(Client& client, const golf::req& request);

    /// Faults of every connection that opens from now on.
    std::vector<Fault> faults;
    /// Asked after every message in either direction; true cuts the connection right behind it.
    std::function<bool(Fault::Direction, const golf::req&)> CutAfter;

private:
    friend class TlsLink;

    Client* LogIn(const std::shared_ptr<Link>& link, const golf::create_session& request);
    void Answer(Client& client, const golf::req& request);

    const Certificates certificates;
    std::map<golf::req::type_enum, AnswerFunction> scripts;
    std::map<std::string, std::unique_ptr<Client>> clients;  // by user id
    Network network;  // the last one: its thread uses all the others
};
