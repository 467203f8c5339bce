#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <vector>

#include "protocol/Request.h"

/// Numbers what the server sends to one client and keeps it until the client has surely seen it.
///
/// After a silent reconnection the client counts from 0 again, so "0" can mean that it took in the last session state and nothing
/// since. What was offered for replay then counts as seen. When two reconnections in a row report 0 that sign would be missing: the
/// second time missed messages are sent again as ordinary ones, which the client counts one by one.
class Outbox {
public:
    /// The next number, for a message that isn't worth keeping.
    std::uint32_t NextNumber() { return ++lastNumber; }
    /// Numbers and keeps the message. `milliseconds` since the match began, for the replay.
    golf::req Add(golf::req message, std::uint32_t milliseconds);
    /// The client lives on its session state, and has seen the messages up to this number.
    void Confirm(std::uint32_t lastSeen);

    struct Missed {
        std::vector<golf::replay_buffer> replay;  // for the session state
        std::vector<golf::req> again;             // to be sent right after it
    };
    /// The client comes back and says what it saw last.
    Missed Resume(std::uint32_t lastSeen);
    /// A message of this type is on its way, or was lost.
    bool IsUnseen(golf::req::type_enum type, std::uint32_t lastSeen) const;
    /// Messages that mean nothing any more.
    void Forget(const std::function<bool(const golf::req&)>& isOver);
    /// The client starts anew and knows nothing.
    void Reset() { kept.clear(); }

private:
    struct Entry {
        golf::req message;
        std::uint32_t milliseconds;
        bool wasOffered = false;
    };

    std::uint32_t lastNumber = 0;
    std::deque<Entry> kept;
};
