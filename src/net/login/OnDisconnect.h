#pragma once

#include "engine/objects/Event.h"
#include "net/link/BaseCallbackHandler.h"

namespace golf {
struct disconnect;
}  // namespace golf

/// The server ends the session and says why.
class OnDisconnect final : public BaseCallbackHandler {
public:
    OnDisconnect();

    /// First of all, for those who keep track of the connection.
    static inline Event<> Received;
    /// The session is over for good: what belongs to it is forgotten until the next one starts.
    static inline Event<> SessionEnded;

private:
    void Receive(const golf::disconnect& ended);
};
