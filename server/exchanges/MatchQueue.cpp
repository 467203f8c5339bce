// The way into a match and out of it.
#include "protocol/Message.h"
#include "server/Exchange.h"
#include "server/match/Round.h"

EXCHANGE(enter_game_queue_request) {
    golf::req answer = golf::Message(golf::req::enter_game_queue_response);
    const bool isIn = server.rounds.Enter(client, request.enter_game_queue_request_data.OrDefault());
    answer.enter_game_queue_response_data = golf::enter_game_queue_result{
        .result = isIn ? golf::enter_game_queue_result::success : golf::enter_game_queue_result::insufficent_funds};
    client.Send(answer);
}

EXCHANGE(leave_game_queue) {
    server.rounds.Leave(client);
    client.Send(golf::Message<golf::req::leave_game_queue>({.result = golf::leave_game_queue::success}));
}

EXCHANGE(field_ready) {
    if (Round* round = server.rounds.Of(client)) round->OnReady(client);
}
EXCHANGE(quit_game) {
    if (Round* round = server.rounds.Of(client)) round->OnQuit(client);
}
EXCHANGE(minimize_game) {
    if (Round* round = server.rounds.Of(client)) round->OnMinimized(client, request.minimize_game_data.OrDefault().pause);
}
