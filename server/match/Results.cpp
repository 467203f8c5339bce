// What a match brings to each of its players.
#include <algorithm>

#include "protocol/MatchResults.h"
#include "server/Client.h"
#include "server/Profile.h"
#include "server/ServerCore.h"
#include "server/match/Round.h"
#include "server/rewards/Progress.h"

using golf::req;

void Round::Finish() {
    phase = Phase::Over;
    for (Seat* seat : People())
        if (!seat->hasResults) SendResults(*seat);
}

/// Stored first: the reward page asks for the profile right away.
void Round::SendResults(Seat& seat, bool isTimeUp) {
    const std::vector<golf::rank_data> ranks = Ranks();
    const auto own = std::ranges::find(ranks, seat.Id(), &golf::rank_data::match_id);
    const Outcome outcome{.position = own->position,
                          .holesInOne = static_cast<int>(std::count(seat.strokes.begin(), seat.strokes.end(), 1))};
    Client& client = *seat.client;
    Progress::Won won =
        IsAmongFriends() ? Progress::CountAmongFriends(client.player, tier, outcome) : Progress::Pay(server, client.player, tier, outcome);
    if (seat.usedTicket) won.updates.push_back(Progress::TicketUsed(client.player, tier));
    seat.hasResults = true;
    server.Save(client);

    req message;
    if (isTimeUp) {
        message.type = req::game_ended;
        golf::game_ended& ended = message.game_ended_data.Make();
        ended.type = golf::game_ended::timeout;
        ended.progression_updates = std::move(won.updates);
        ended.rank = ranks;
        ended.timed_bag_info = std::move(won.box);
        ended.unlocked_ids = std::move(won.unlockedTiers);
        ended.unlock_prizes = std::move(won.unlockPrizes);
    } else {
        message.type = req::update_user_stats;
        golf::update_user_stats& results = message.update_user_stats_data.Make();
        results.progression_updates = std::move(won.updates);
        results.rank = ranks;
        results.timed_bag_info = std::move(won.box);
        results.unlocked_ids = std::move(won.unlockedTiers);
        results.unlock_prizes = std::move(won.unlockPrizes);
    }
    Send(seat, message);
    client.matchStart.reset();
}
