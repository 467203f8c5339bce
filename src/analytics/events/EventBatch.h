#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// An event on its way: what happened, who played, and when.
struct PendingEvent {
    std::string userId, sessionId;
    std::string type;
    std::string json;              // one object; text before it doesn't count
    std::int64_t timeCreated = 0;  // local ticks

    bool IsOfSamePlay(const PendingEvent& other) const { return userId == other.userId && sessionId == other.sessionId; }
};

/// Events as they are sent and kept.
namespace EventBatch {

/// Where the practice server takes them, below its address. Its key is no secret: it serves this machine alone.
constexpr const char *practicePlace = "/events", *practiceKey = "practice";

/// What is sent: all events of one player and one session, by their types. Sorts them. `now` in local ticks.
std::string BuildBody(std::vector<PendingEvent>& events, std::int64_t now);
/// Proves to the other side that this text comes from who has the key.
std::string Checksum(std::string_view text, std::string_view key);

/// For the file that keeps them while the game doesn't run.
std::string Serialize(const std::vector<PendingEvent>& events);
/// Leaves out what is damaged or cut off.
std::vector<PendingEvent> Deserialize(std::string_view text);

}  // namespace EventBatch
