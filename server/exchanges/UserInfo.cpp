#include "protocol/Player.h"
#include "server/Exchange.h"
#include "server/Profile.h"

EXCHANGE(user_info_request) {
    golf::req answer;
    answer.type = golf::req::user_info_response;
    golf::user_info_result& result = answer.user_info_response_data.Make();
    result.result = golf::user_info_result::failure;
    const std::string& id = request.user_info_request_data;
    auto other = id == client.player.Id() ? std::optional(client.player) : server.players.FindById(id);
    if (other) {
        result.result = golf::user_info_result::success;
        result.user_data = Profile::Of(*other, server.sheets);
    }
    client.Send(answer);
}
