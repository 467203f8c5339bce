#pragma once

#include "engine/objects/Event.h"
#include "net/link/BaseCallbackHandler.h"
#include "protocol/Session.h"

/// The server ends the session and says why.
class OnDisconnect final : public BaseCallbackHandler {
public:
    OnDisconnect();

    /// First of all, for those who keep track of the connection.
    static inline Event<> Received;
    /// The session is over for good: what belongs to it is forgotten until the next one starts.
    static inline Event<> SessionEnded;

private:
    using Reason = golf::disconnect::reason_enum;

    void Receive(const golf::req& message);
    /// What the reason asks for. False when the player is on the way into the next session already.
    bool React(const golf::disconnect& disconnect);
    bool LogInAgain();
    /// Out of the match and of all screens.
    void LeaveGame();
};
