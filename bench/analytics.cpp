// What reporting promises: no frame notices an event, however many wait for a network.

#include "Ratio.h"
#include "analytics/Halvern.h"
#include "analytics/events/EventTable.h"
#include "engine/data/Json.h"

using Corvalen::Halvern;

namespace {

/// The largest event that comes in the middle of play.
Json EventOfAMatch() {
    Json clubs = Json::List(), levels = Json::List();
    for (int club = 0; club < 9; club++) {
        clubs.Add(Json::Object({{"terrain_type", "high_grass"}, {"club_used", 500 + club}}));
        levels.Add(Json::Object({{"club_used", 500 + club}, {"clubs_levels", club}}));
    }
    return Json::Object({{"clubs_levels", levels},
                         {"clubs_used", clubs},
                         {"effect_used", 1500},
                         {"match_id", "7f3e4389c15be0cb"},
                         {"rtt_avg", 21},
                         {"trail_used", 1000},
                         {"udp", false}});
}

}  // namespace

int main() {
    const auto refusing = [](const std::string&) { return Halvern::Consent::Nothing; };
    Halvern client({}, "", refusing);
    client.SetPlay("player", "1");
    const Json event = EventOfAMatch();
    const EventTable& table = *EventTable::Find("client_match");
    const auto report = [&] {
        table.FaultsOf(event);
        client.Queue("client_match", table.Write(event));
    };

    Ratios ratios;
    size_t written = 0;
    const double plain = ratios.Time([&] { written += event.Write().size(); });
    const double reported = ratios.Time(report);
    ratios.AtMost("an event that joins a thousand others / writing it down", reported / plain, 3);
    return ratios.Result();
}
