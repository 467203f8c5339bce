/*
 * Writes events in two forms: as the JSON body of a request, with a checksum to go with it, and as
 * lines of text for the file between two runs. BuildBody groups the events of one play by type,
 * while Serialize and Deserialize keep the play with each event. Deserialize reads the blocks that
 * Serialize writes.
 */
#include "analytics/events/EventBatch.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <algorithm>
#include <array>

#include "engine/data/Base64.h"
#include "engine/data/Json.h"
#include "engine/data/Numbers.h"
#include "engine/data/TextParts.h"

namespace {

constexpr std::int64_t ticksPerMillisecond = 10'000;

std::string Quoted(const std::string& text) {
    return Json(text).Write({.ascii = true});
}

/// What stands between the braces, with a comma before it when there is anything.
std::string MembersOf(const std::string& json) {
    // The result continues an object that BuildBody has opened, and the event's own brace closes
    // it: {"a":1} becomes ,"a":1} and { } becomes just }.
    const size_t first = json.find_first_not_of(" \t\r\n", json.find('{') + 1);
    if (first == std::string::npos || json[first] == '}') return "}";
    return "," + json.substr(json.find('{') + 1);
}

/// A line break would begin a line of its own.
bool IsOneLine(const PendingEvent& event) {
    return std::ranges::all_of(std::array{&event.userId, &event.sessionId, &event.type, &event.json},
                               [](const std::string* text) { return text->find_first_of("\r\n") == std::string::npos; });
}

}  // namespace

std::string EventBatch::BuildBody(std::vector<PendingEvent>& events, std::int64_t now) {
    // Each type must stand together, because its array is opened only once: types b, a, b become
    // one array for a and one for b with two events. The stable sort keeps the order within a
    // type. The list must not be empty, and the first event's player and session are written for
    // all.
    std::ranges::stable_sort(events, {}, &PendingEvent::type);
    const auto milliseconds = [](std::int64_t ticks) { return std::to_string(ticks / ticksPerMillisecond); };
    std::string text = R"({"global_parameters":{"timestamp":)" + milliseconds(now) + R"(,"user_id":)" + Quoted(events.front().userId) +
                       R"(,"session_id":)" + Quoted(events.front().sessionId) + R"(},"events":{)";
    const std::string* type = nullptr;
    for (const PendingEvent& event : events) {
        if (type && *type == event.type)
            text += ",";
        else
            text += (type ? "]," : "") + Quoted(event.type) + ":[";
        type = &event.type;
        // Created at tick 50,000 and sent at 250,000, an event gets timestamp 5 and event_age 20.
        // Both times must come from the same clock.
        text += R"({"timestamp":)" + milliseconds(event.timeCreated) + R"(,"event_age":)" + milliseconds(now - event.timeCreated) +
                MembersOf(event.json);
    }
    return text + "]}}";
}

std::string EventBatch::Checksum(std::string_view text, std::string_view key) {
    std::array<unsigned char, EVP_MAX_MD_SIZE> seal;
    unsigned int size = 0;
    HMAC(EVP_sha1(), key.data(), static_cast<int>(key.size()), reinterpret_cast<const unsigned char*>(text.data()), text.size(),
         seal.data(), &size);
    // The seal is raw bytes, 20 for SHA-1, which Base64 turns into 28 characters fit for a header.
    return Base64::Encode({reinterpret_cast<const char*>(seal.data()), size});
}

std::string EventBatch::Serialize(const std::vector<PendingEvent>& events) {
    std::string text;
    for (const PendingEvent& event : events) {
        // The file has one field per line, so an event with a line break inside is left out rather
        // than spoiling its block.
        if (!IsOneLine(event)) continue;
        text += "userId " + event.userId + "\nsessionId " + event.sessionId + "\ntype " + event.type + "\njson " + event.json +
                "\ntimeCreated " + std::to_string(event.timeCreated) + "\nend\n";
    }
    return text;
}

std::vector<PendingEvent> EventBatch::Deserialize(std::string_view text) {
    std::vector<PendingEvent> events;
    PendingEvent event;
    while (!text.empty()) {
        std::string_view line = TextParts::Take(text, "\r\n");
        // Only the first space separates, so a value keeps its own spaces.
        const std::string_view word = TextParts::Take(line, " ");
        const std::string value(line);
        if (word == "userId") event.userId = value;
        if (word == "sessionId") event.sessionId = value;
        if (word == "type") event.type = value;
        if (word == "json") event.json = value;
        if (word == "timeCreated") event.timeCreated = Numbers::ParseWhole(value).value_or(0);
        // An event counts only once its "end" has been read, so a last block that was cut off is
        // dropped.
        if (word != "end") continue;
        if (!event.type.empty() && event.json.find('{') != std::string::npos) events.push_back(std::move(event));
        // Starting afresh keeps a field missing from the next block from being filled with this
        // one's value.
        event = {};
    }
    return events;
}
