#pragma once

#include "protocol/Request.h"
#include "protocol/Session.h"

/// The connection to one client. Lives as long as something is going on there.
class Link {
public:
    virtual ~Link() = default;

    virtual void Send(const golf::req& message) = 0;
    /// Tells why, and ends it once that is sent.
    virtual void Disconnect(golf::disconnect::reason_enum reason) = 0;
    /// Ends it at once, without a word to the other side.
    virtual void Cut() = 0;
};
