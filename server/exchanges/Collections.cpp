// What belongs together, and the prizes for having it.
#include "server/rewards/Collections.h"

#include "protocol/Message.h"
#include "server/Exchange.h"

EXCHANGE(get_collections_request) {
    golf::req answer = golf::Message(golf::req::get_collections_response);
    golf::get_collections_response& result = answer.get_collections_response_data.Make();
    result.status = golf::get_collections_response::failure;
    if (Collections::AreOpen(client.player, server.sheets)) {
        result.status = golf::get_collections_response::success;
        result.collections_state = Collections::StateOf(client.player, server.sheets);
        Collections::RememberTold(client.player, *result.collections_state);
    }
    client.Send(answer);
}

EXCHANGE(claim_collections_request) {
    const int tier = static_cast<int>(request.claim_collections_request_data.OrDefault().milestone_id);
    client.Send(
        golf::Message<golf::req::claim_collections_response>(Collections::Claim(client.player, tier, server.sheets, server.random)));
}
