#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "protocol/Session.h"
#include "server/Outbox.h"
#include "server/Player.h"

class Link;
class PracticeServer;

/// A player who logged in during this run of the server, whether the connection stands or not. What is sent while it doesn't waits.
class Client {
public:
    Client(PracticeServer& server, Player player) : server(server), player(std::move(player)) {}
    Client(const Client&) = delete;

    PracticeServer& server;
    Player player;  // saved after every exchange

    void Send(golf::req message);
    /// Ends the connection after telling why.
    void Disconnect(golf::disconnect::reason_enum reason);
    void SendPang(std::int32_t pingId);
    /// The client has taken in its session state, and every message up to this number.
    void ConfirmSeen(std::uint32_t lastServerMessage) { outbox.Confirm(lastServerMessage); }

    /// Times in messages that are replayed count from here; none while no match runs.
    std::optional<double> matchStart;
    /// Of the last ping, in milliseconds.
    double roundTrip = 0;

    bool IsConnected() const { return !link.expired(); }
    bool IsLinkedBy(const Link& other) const { return link.lock().get() == &other; }
    /// Connected, and heard of lately.
    bool IsThere() const;
    /// The last message of this type may not have come through.
    bool MayHaveMissed(golf::req::type_enum type) const { return outbox.IsUnseen(type, 0); }
    /// What it missed of a match that is over for it.
    void ForgetMatch();

private:
    friend class PracticeServer;

    void OpenSession(std::shared_ptr<Link> newLink, const golf::create_session& request);
    void SendState(const golf::create_session& request, Outbox::Missed missed);
    void Pass(const golf::req& message);
    std::uint32_t MatchMilliseconds() const;

    std::weak_ptr<Link> link;
    Outbox outbox;
    double lastHeard = 0;                 // on the server's clock
    std::uint32_t lastClientMessage = 0;  // the highest number seen, apart from requests for a session
};
