#include "protocol/Message.h"
#include "server/Exchange.h"
#include "server/people/Boards.h"

EXCHANGE(get_leaderboard_request) {
    client.Send(golf::Message<golf::req::get_leaderboard_response>(Boards::Of(server, client.player)));
}
