#include "server/rewards/LuckyShot.h"

#include "protocol/Message.h"
#include "server/Exchange.h"

EXCHANGE(lucky_shot_update_request) {
    client.Send(golf::Message<golf::req::lucky_shot_update_response>(LuckyShot(server, client.player).Agree()));
}

EXCHANGE(minigame_request) {
    LuckyShot(server, client.player).Strike();
}

// A miss is answered, too: only then does the game ask for its next shot.
EXCHANGE(minigame_result) {
    client.Send(
        golf::Message<golf::req::minigame_response>(LuckyShot(server, client.player).Finish(request.minigame_result_data.OrDefault())));
}
