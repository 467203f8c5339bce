// The season pass: what a player has reached, and its prizes.
#include "server/Exchange.h"
#include "server/rewards/Season.h"

EXCHANGE(get_season_pass_request) {
    golf::req answer;
    answer.type = golf::req::get_season_pass_response;
    answer.get_season_pass_response_data = Season(server, client.player).Tell();
    client.Send(answer);
}

EXCHANGE(claim_season_pass_prize_request) {
    golf::req answer;
    answer.type = golf::req::claim_season_pass_prize_response;
    answer.claim_season_pass_prize_response_data =
        Season(server, client.player).Claim(request.claim_season_pass_prize_request_data.OrDefault().prize.OrDefault());
    client.Send(answer);
}

EXCHANGE(season_skip_rank) {
    golf::req answer;
    answer.type = golf::req::season_skip_rank;
    answer.skip_rank_response_data = Season(server, client.player).SkipRank();
    client.Send(answer);
}
