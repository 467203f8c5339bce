#include "server/files/EventBook.h"

#include <algorithm>
#include <fstream>
#include <ranges>

#include "analytics/events/EventBatch.h"
#include "analytics/events/EventTable.h"

namespace {

/// What games and players write is shown as it is.
std::string Plain(const std::string& text) {
    std::string plain;
    for (char letter : text)
        plain += letter == '<'   ? "&lt;"
                 : letter == '>' ? "&gt;"
                 : letter == '&' ? "&amp;"
                 : letter == '"' ? "&quot;"
                                 : std::string(1, letter);
    return plain;
}

/// "21:04:11.250"
std::string TimeOfDay(std::int64_t milliseconds) {
    const auto digits = [](std::int64_t number, size_t count) {
        const std::string text = std::to_string(number);
        return std::string(count - std::min(count, text.size()), '0') + text;
    };
    const std::int64_t seconds = milliseconds / 1000;
    return digits(seconds / 3600 % 24, 2) + ":" + digits(seconds / 60 % 60, 2) + ":" + digits(seconds % 60, 2) + "." +
           digits(milliseconds % 1000, 3);
}

constexpr const char* head = R"(<!doctype html><meta charset="utf-8"><title>Events</title>
<style>
body { font: 14px system-ui, sans-serif; margin: 24px; color: #223; }
table { border-collapse: collapse; width: 100%; }
th, td { text-align: left; vertical-align: top; padding: 6px 12px; border-bottom: 1px solid #dde; }
th { position: sticky; top: 0; background: #fff; }
tr.faulty { background: #fff0ee; }
.fault { color: #b3261e; }
.field { display: inline-block; margin-right: 14px; }
.field b { font-weight: 500; color: #667; }
a { color: #1a5fb4; text-decoration: none; }
</style>
)";

std::string Row(const EventBook::Entry& event) {
    std::string row = event.faults.empty() ? "<tr>" : "<tr class=\"faulty\">";
    row += "<td>" + TimeOfDay(event.timestamp) + "<td><a href=\"?type=" + Plain(event.type) + "\">" + Plain(event.type) + "</a><td>";
    for (const Json::Member& field : event.fields.Members())
        row += "<span class=\"field\"><b>" + Plain(field.name) + "</b> " +
               Plain(field.value.IsText() ? field.value.AsText() : field.value.Write()) + "</span> ";
    for (const std::string& fault : event.faults) row += "<div class=\"fault\">" + Plain(fault) + "</div>";
    return row + "<td>" + Plain(event.userId) + "<td>" + Plain(event.sessionId) + "</tr>\n";
}

}  // namespace

EventBook::EventBook(std::string path) : file(std::move(path)) {
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);)
        if (std::optional<Json> event = Json::Parse(line)) Add(*event);
}

bool EventBook::Take(const std::string& batch, std::string_view apiKey, std::string_view checksum) {
    const std::optional<Json> told = Json::Parse(batch);
    if (!told || apiKey != EventBatch::practiceKey || checksum != EventBatch::Checksum(batch, EventBatch::practiceKey)) return false;
    const Json& play = (*told)["global_parameters"];
    const std::lock_guard lock(mutex);
    std::ofstream lines(file, std::ios::app);
    for (const auto& [type, events] : (*told)["events"].Members())
        for (const Json& one : events.Items()) {
            Json fields = one;
            for (const char* ofBatch : {"timestamp", "event_age"}) fields.Remove(ofBatch);  // the age grows until the event arrives
            const Json event = Json::Object({{"user_id", play["user_id"]},
                                             {"session_id", play["session_id"]},
                                             {"type", type},
                                             {"timestamp", one["timestamp"]},
                                             {"fields", std::move(fields)}});
            if (Add(event)) lines << event.Write() << "\n";
        }
    return true;
}

/// False for one that is known.
bool EventBook::Add(const Json& event) {
    if (!known.insert(event.Write()).second) return false;
    Entry entry{
        event["user_id"].AsText(), event["session_id"].AsText(), event["type"].AsText(), event["timestamp"].AsWhole(), event["fields"], {}};
    const EventTable* table = EventTable::Find(entry.type);
    entry.faults = table ? table->FaultsOf(entry.fields) : std::vector<std::string>{"There is no such type"};
    entries.push_back(std::move(entry));
    return true;
}

std::vector<EventBook::Entry> EventBook::Events() const {
    const std::lock_guard lock(mutex);
    return entries;
}

std::string EventBook::Show(const std::string& type) const {
    std::string page = std::string(head) + "<h1>" + (type.empty() ? "Events" : Plain(type) + " <a href=\"?\">all</a>") + "</h1>\n";
    page += "<table><tr><th>Time<th>Type<th>What<th>Player<th>Session</tr>\n";
    const std::vector<Entry> events = Events();
    for (const Entry& event : events | std::views::reverse)
        if (type.empty() || event.type == type) page += Row(event);
    return page + "</table>\n";
}
