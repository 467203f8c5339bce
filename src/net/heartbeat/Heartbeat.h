#pragma once

#include <cstdint>

#include "net/link/BaseCallbackHandler.h"

namespace golf {
struct pang;
struct req;
}  // namespace golf

// The messages that keep the link alive.

class OnPing final : public BaseCallbackHandler {
public:
    static void Send(NetworkManager::ConnectionType kind, int id, float roundTrip);
};

class OnPang final : public BaseCallbackHandler {
public:
    OnPang();

private:
    void Received(const golf::pang& pang);
};

/// The switch of all time limits of the connection. Off while the game has handed the screen to somebody else: a sign-in, an ad, a
/// consent form. No ping is sent then, and coming back doesn't count as a long absence.
class OnTimeOutState final : public BaseCallbackHandler {
public:
    static bool ConnectionTimeoutIsEnabled() { return connectionTimeoutIsEnabled; }
    static void DisableConnectionTimeout();
    static void EnableConnectionTimeout();

private:
    static inline bool connectionTimeoutIsEnabled = true;
};

/// The player left the game during a match, or came back to it.
class OnMinimizeGame final : public BaseCallbackHandler {
public:
    OnMinimizeGame();
    static void Send(bool pause);

private:
    void Received(const golf::req&) {}  // other players' pauses change nothing here
};
