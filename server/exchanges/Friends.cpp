#include "server/people/Friends.h"

#include "protocol/Message.h"
#include "server/Exchange.h"

EXCHANGE(get_friend_request) {
    if (!client.isSignedIn) return;
    server.friends.SendList(client);
    server.friends.SendActivity(client, server.rooms.WaitingFor(client));
    server.rooms.OnFullStart(client);
    server.gifts.OnSignedIn(client);
}

EXCHANGE(gift_action_request) {
    const golf::gift_action& action = request.gift_action_request_data.OrDefault();
    client.Send(golf::Message<golf::req::gift_action_response>(
        {.status = server.gifts.Do(client, action), .type = action.type, .other_party = action.other_party}));
}
