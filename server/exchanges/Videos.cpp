// Videos that players watch for something.
#include "server/rewards/Videos.h"

#include "protocol/Message.h"
#include "server/Exchange.h"

EXCHANGE(video_ads_token_request) {
    golf::req answer = golf::Message(golf::req::video_ads_token_response);
    answer.video_ads_token_response_data.Make().token =
        Videos(server, client.player).IssueToken(request.video_ads_token_request_data.OrDefault().sid);
    client.Send(answer);
}

EXCHANGE(video_ads_end_request) {
    client.Send(golf::Message<golf::req::video_ads_response>(
        Videos(server, client.player).Pay(request.video_ads_end_request_data.OrDefault().token)));
}

EXCHANGE(video_ads_reset_progressive_request) {
    client.Send(golf::Message<golf::req::video_ads_reset_progressive_response>(Videos(server, client.player).Reset()));
}
