#include "protocol/Message.h"
#include "protocol/Profile.h"
#include "server/Exchange.h"
#include "server/Profile.h"

EXCHANGE(user_info_request) {
    golf::req answer = golf::Message(golf::req::user_info_response);
    golf::user_info_result& result = answer.user_info_response_data.Make();
    result.result = golf::user_info_result::failure;
    if (const std::optional<golf::user_data> profile = Profile::Find(server, request.user_info_request_data)) {
        result.result = golf::user_info_result::success;
        result.user_data = *profile;
    }
    client.Send(answer);
}
