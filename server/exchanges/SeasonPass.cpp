// The season pass: what a player has reached, and its prizes.
#include "protocol/Message.h"
#include "server/Exchange.h"
#include "server/rewards/Season.h"

EXCHANGE(get_season_pass_request) {
    golf::req answer = golf::Message<golf::req::get_season_pass_response>(Season(server, client.player).Tell());
    // What the last season still owed comes with it, so that the player hears of it.
    if (std::vector<golf::item_won> owed = Season(server, client.player).BringUncollected(); !owed.empty())
        answer.claim_season_pass_prize_response_data =
            golf::claim_season_pass_prize_response{.status = golf::claim_season_pass_prize_response::success, .items_won = std::move(owed)};
    client.Send(answer);
}

EXCHANGE(claim_season_pass_prize_request) {
    client.Send(golf::Message<golf::req::claim_season_pass_prize_response>(
        Season(server, client.player).Claim(request.claim_season_pass_prize_request_data.OrDefault().prize.OrDefault())));
}

EXCHANGE(season_skip_rank) {
    golf::req answer = golf::Message(golf::req::season_skip_rank);
    answer.skip_rank_response_data = Season(server, client.player).SkipRank();
    client.Send(answer);
}
