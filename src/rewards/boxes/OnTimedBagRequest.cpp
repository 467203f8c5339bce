#include "rewards/boxes/OnTimedBagRequest.h"

#include "net/GolfNetworkManager.h"
#include "net/session/OnSessionState.h"
#include "protocol/Boxes.h"
#include "protocol/Request.h"
#include "rewards/boxes/BoxesManager.h"

CALLBACK_HANDLER(OnTimedBagRequest)

using golf::req;

OnTimedBagRequest::OnTimedBagRequest() {
    RegisterEvent(req::start_timed_bag_for_slot_response, &OnTimedBagRequest::Started);
    RegisterEvent(req::open_timed_bag_for_slot_response, &OnTimedBagRequest::Opened);
    RegisterEvent(req::open_timed_bag_for_product_response, &OnTimedBagRequest::Paid);
    RegisterEvent(req::timed_bag_updated, &OnTimedBagRequest::Updated);
}

void OnTimedBagRequest::SendStartTimer(int slotIndex) {
    req message;
    message.type = req::start_timed_bag_for_slot_request;
    message.start_timed_bag_for_slot_request_field.Make().slot = slotIndex;
    GolfNetworkManager::Send(std::move(message));
}

void OnTimedBagRequest::SendOpenBag(int slotIndex) {
    req message;
    message.type = req::open_timed_bag_for_slot_request;
    message.open_timed_bag_for_slot_request_field.Make().slot = slotIndex;
    GolfNetworkManager::Send(std::move(message));
}

void OnTimedBagRequest::SendOpenBagForCash(int slotIndex) {
    req message;
    message.type = req::open_timed_bag_for_product_request;
    message.open_timed_bag_for_product_request_field.Make().slot = slotIndex;
    GolfNetworkManager::Send(std::move(message));
}

void OnTimedBagRequest::Started(const req& message) {
    if (BoxesManager* boxes = BoxesManager::Instance())
        boxes->ReceivedStartTimedBoxResponse(message.start_timed_bag_for_slot_response_field.OrDefault());
}

void OnTimedBagRequest::Opened(const req& message) {
    if (BoxesManager* boxes = BoxesManager::Instance())
        boxes->ReceivedOpenTimedBoxResponse(message.open_timed_bag_for_slot_response_field.OrDefault(),
                                            OnSessionState::IsOlderThanSession(message));
}

void OnTimedBagRequest::Paid(const req& message) {
    if (BoxesManager* boxes = BoxesManager::Instance())
        boxes->ReceivedOpenWaitingTimedBoxResponse(message.open_timed_bag_for_product_response_field.OrDefault(),
                                                   OnSessionState::IsOlderThanSession(message));
}

void OnTimedBagRequest::Updated(const req& message) {
    const golf::timed_bag_updated& slots = message.timed_bag_updated_data.OrDefault();
    if (BoxesManager* boxes = BoxesManager::Instance())
        boxes->InitTimedBoxes(slots.user_timed_bags, static_cast<int>(slots.boost_chest_remaining));
}
