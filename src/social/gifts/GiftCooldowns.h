#pragma once

#include <span>
#include <string>

#include "core/time/TimeRecords.h"

/// When each friend may get the next gift, or be asked for one. Kept on this device as Unix seconds, so that travelling changes nothing.
class GiftCooldowns {
public:
    explicit GiftCooldowns(std::string identifier) : identifier(std::move(identifier)), ends(this->identifier) {}

    /// The length of every wait, in seconds.
    static int Length();

    /// Nobody waits for longer than one length, even when the clock was set back.
    bool HasElapsed(const std::string& userId);
    void Start(std::span<const std::string> userIds) { StartFor(userIds, Length()); }
    void StartFor(std::span<const std::string> userIds, int64_t seconds);
    void Clear();

private:
    std::string identifier;
    TimeRecords ends;
};
