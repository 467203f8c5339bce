#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "net/link/NetworkManager.h"
#include "protocol/Request.h"

/// What the numbering needs to know about the running match; the match answers.
class MatchForRecovery {
public:
    virtual ~MatchForRecovery() = default;
    virtual bool IsStandardGameplay() const = 0;
    /// The game state is PlayingStandard.
    virtual bool IsPlayingStandard() const = 0;
    virtual bool IsAgainstBotsOnly() const = 0;
    /// This match player id names a participant who isn't the local player.
    virtual bool IsOtherPlayer(std::uint32_t matchId) const = 0;
    virtual double SecondsSinceStart() const = 0;
    virtual void ReduceSuddenDeath(double seconds) = 0;
};

/// Numbers the requests, keeps them until the server confirms them, and after a silent reconnection brings both sides to the same
/// point: unconfirmed requests go out again, and the messages that the client missed are replayed.
class MessageNumbering {
public:
    static constexpr size_t maxReqPoolSize = 250;

    /// Also becomes the network's hook for received messages.
    MessageNumbering(NetworkManager& network, MatchForRecovery& match);

    /// A session state has come on the current connection. Without one, only the opening of a session and leaving a match are sent.
    bool isConnected = false;
    /// The server supports silent reconnection: requests made without a session wait for the next one.
    bool reconnectEnabled = false;

    void SendRequest(NetworkManager::ConnectionType kind, golf::req request);

    /// Forgets the requests that the server has received; -1 forgets none.
    void ClearConfirmedClientRequests(std::int32_t lastClientMessage);
    void OnSilentReconnection(const std::vector<golf::replay_buffer>& missed, std::int32_t lastClientMessage);
    /// Another account has logged in: what the last one asked for must not go out in its session.
    void ForgetRequests() { msgList.clear(); }

    /// The server message number to report; 0 after a silent reconnection.
    std::uint64_t ServerMsgId() const { return serverMsgId; }
    std::uint64_t ClientMsgId() const { return clientMsgId; }
    const std::deque<golf::req>& Unconfirmed() const { return msgList; }
    /// A request that the server didn't get has gone out again; its number, before and now.
    std::function<void(std::uint32_t, std::uint32_t)> OnSentAgain;
    /// Missed messages are being replayed.
    bool IsRecoveringMessages() const { return isRecovering; }

    /// Requests that describe a shot or a ball of one player.
    static bool IsMatchRequest(golf::req::type_enum type);

private:
    void OnServerMessageReceived(const golf::req& message);
    void AddIntoMsgList(const golf::req& request);
    void FilterMissedClientRequests(const std::vector<golf::replay_buffer>& missed);
    void SendMissedClientRequests();
    void ListenMissedServerMsgs(const std::vector<golf::replay_buffer>& missed);
    bool HasMatchMovedOn(const std::vector<golf::replay_buffer>& missed) const;
    bool IsOfOtherPlayer(const golf::req& request) const;

    NetworkManager& network;
    MatchForRecovery& match;
    std::uint64_t clientMsgId = 0;
    std::uint64_t serverMsgId = 0;
    std::deque<golf::req> msgList;  // oldest first
    bool isRecovering = false;
};
