#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "protocol/Session.h"
#include "server/Outbox.h"
#include "server/Player.h"

class Link;
class ServerCore;

/// A player who logged in during this run of the server, whether the connection stands or not. What is sent while it doesn't waits.
class Client {
public:
    Client(ServerCore& server, Player player);
    Client(const Client&) = delete;

    ServerCore& server;
    Player player;  // saved after every exchange

    /// What the message tells of is saved before.
    void Send(golf::req message);
    /// Ends the connection after telling why.
    void Disconnect(golf::disconnect::reason_enum reason);
    void SendPang(std::int32_t pingId);
    /// The client has taken in its session state, and every message up to this number.
    void ConfirmSeen(std::uint32_t lastServerMessage) { outbox.Confirm(lastServerMessage); }

    /// Times in messages that are replayed count from here; none while no match runs.
    std::optional<double> matchStart;
    /// The present session, or the last one, is that of a player whom the social network knows.
    bool isSignedIn = false;
    /// Of the last ping, in milliseconds.
    double roundTrip = 0;

    bool IsConnected() const { return !link.expired(); }
    /// On the server's clock, when the last link went.
    double LostAt() const { return lostAt; }
    /// Connected, and heard of lately.
    bool IsThere() const;
    /// Counts a line that the player says to others. False when they would be flooded: some at once are all right, then one each second.
    bool MayTalk();
    /// A message of this type, after that number, may not have come through.
    bool MayHaveMissed(golf::req::type_enum type, std::uint32_t lastSeen = 0) const { return outbox.IsUnseen(type, lastSeen); }
    /// What it missed of a match that is over for it.
    void ForgetMatch();

    // The link and the session
    /// False when the game that was connected last is gone: this one was started anew, or runs on another device.
    bool Connect(std::shared_ptr<Link> newLink, const golf::create_session& request);
    /// False when another link has taken its place.
    bool Lose(const Link& lost);
    void OnHeard(const golf::req& request);
    /// The game was started anew: it knows nothing.
    void Begin(const golf::create_session& request);
    /// The game has only lost its link: it gets what it missed.
    void GoOn(const golf::create_session& request);

private:
    void SendState(const golf::create_session& request, Outbox::Missed missed);
    void Pass(const golf::req& message);
    std::uint32_t MatchMilliseconds() const;

    std::weak_ptr<Link> link;
    std::string device;  // the token that this player's device logs in with
    Outbox outbox;
    double lastHeard = 0, lostAt = 0, talksUntil = 0;  // on the server's clock
};
