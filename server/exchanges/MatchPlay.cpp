// What the balls of a match do. Outside one these requests mean nothing: the practice hole and the lucky shot send some, too.
#include "server/Exchange.h"
#include "server/match/Round.h"

EXCHANGE(shot_taken) {
    if (Round* round = server.rounds.Of(client)) round->OnShot(client, request.shot_taken_data.OrDefault());
}
EXCHANGE(stop_moving) {
    if (Round* round = server.rounds.Of(client)) round->OnStop(client, request.stop_moving_data.OrDefault());
}
EXCHANGE(hole_completed) {
    if (Round* round = server.rounds.Of(client)) round->OnHoleCompleted(client, request.hole_completed_data.OrDefault());
}
EXCHANGE(change_ownership) {
    if (Round* round = server.rounds.Of(client)) round->OnRecord(client, request.update_ownership_data.OrDefault());
}
EXCHANGE(shootout_taken) {
    if (Round* round = server.rounds.Of(client)) round->OnShootoutShot(client, request.shootout_taken_data.OrDefault());
}
EXCHANGE(shootout_end) {
    if (Round* round = server.rounds.Of(client)) round->OnShootoutEnd(client, request.shootout_end_data.OrDefault());
}
EXCHANGE(shootout_setup) {
    if (Round* round = server.rounds.Of(client)) round->OnShootoutSetup(client, request.shootout_setup_data.OrDefault());
}
EXCHANGE(chat_message) {
    if (Round* round = server.rounds.Of(client)) round->OnChat(client, request);
}
