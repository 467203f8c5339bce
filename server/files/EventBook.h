#pragma once

#include <cstdint>
#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"

/// What games report to their makers: checked, written down once each, and shown to a developer. Safe from every thread.
class EventBook {
public:
    struct Entry {
        std::string userId, sessionId, type;
        std::int64_t timestamp = 0;  // milliseconds of the player's own clock, since the year 1
        Json fields;
        std::vector<std::string> faults;
    };

    /// Goes on with what the file has: one line for each event.
    explicit EventBook(std::string file);

    /// False for a batch that can't be read, or doesn't come from a game.
    bool Take(const std::string& batch, std::string_view apiKey, std::string_view checksum);
    /// In the order in which they arrived.
    std::vector<Entry> Events() const;
    /// A page with a table, the newest first. Empty for all types.
    std::string Show(const std::string& type) const;

private:
    bool Add(const Json& event);

    const std::string file;
    mutable std::mutex mutex;
    std::vector<Entry> entries;
    std::set<std::string> known;  // a game sends again what may not have arrived
};
