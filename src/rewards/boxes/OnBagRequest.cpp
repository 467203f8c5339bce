#include "rewards/boxes/OnBagRequest.h"

#include "net/GolfNetworkManager.h"
#include "net/session/OnSessionState.h"
#include "protocol/Request.h"
#include "rewards/boxes/BoxesManager.h"

CALLBACK_HANDLER(OnBagRequest)

OnBagRequest::OnBagRequest() {
    RegisterEvent(golf::req::bag_response, &OnBagRequest::Received);
}

void OnBagRequest::Send(golf::bag_request::bag_type type) {
    golf::req message;
    message.type = golf::req::bag_request;
    message.bag_request_data = golf::bag_request{.type = type, .page = golf::bag_request::bags};
    GolfNetworkManager::Send(std::move(message));
}

void OnBagRequest::Received(const golf::req& message) {
    if (BoxesManager* boxes = BoxesManager::Instance())
        boxes->OnOpenBoxResponse(message.bag_response_data.OrDefault(), OnSessionState::IsOlderThanSession(message));
}
