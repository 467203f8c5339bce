#include "server/rewards/LuckyShot.h"

#include "server/Exchange.h"

EXCHANGE(lucky_shot_update_request) {
    golf::req answer;
    answer.type = golf::req::lucky_shot_update_response;
    answer.lucky_shot_update_response_data = LuckyShot(server, client.player).Agree();
    client.Send(answer);
}

EXCHANGE(minigame_request) {
    LuckyShot(server, client.player).Strike();
}

// A miss is answered, too: only then does the game ask for its next shot.
EXCHANGE(minigame_result) {
    golf::req answer;
    answer.type = golf::req::minigame_response;
    answer.minigame_response_data = LuckyShot(server, client.player).Finish(request.minigame_result_data.OrDefault());
    client.Send(answer);
}
