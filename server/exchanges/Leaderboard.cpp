#include "server/Exchange.h"
#include "server/people/Boards.h"

EXCHANGE(get_leaderboard_request) {
    golf::req answer;
    answer.type = golf::req::get_leaderboard_response;
    answer.get_leaderboard_response_data = Boards::Of(server, client.player);
    client.Send(answer);
}
