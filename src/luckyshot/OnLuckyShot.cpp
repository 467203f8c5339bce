#include "luckyshot/OnLuckyShot.h"

#include "luckyshot/LuckyShotManager.h"
#include "net/GolfNetworkManager.h"
#include "net/session/OnSessionState.h"

CALLBACK_HANDLER(OnLuckyShot)

OnLuckyShot::OnLuckyShot() {
    RegisterEvent(golf::req::lucky_shot_update_response, &OnLuckyShot::ReceiveStatus);
    RegisterEvent(golf::req::minigame_response, &OnLuckyShot::ReceivePrize);
}

void OnLuckyShot::SendUpdateRequest() {
    golf::req message;
    message.type = golf::req::lucky_shot_update_request;
    GolfNetworkManager::Send(std::move(message));
}

void OnLuckyShot::SendShotTaken() {
    golf::req message;
    message.type = golf::req::minigame_request;
    GolfNetworkManager::Send(std::move(message));
}

void OnLuckyShot::SendResult(int prize, int holeId) {
    golf::req message;
    message.type = golf::req::minigame_result;
    golf::minigame_result result;
    result.result = prize;
    result.secondary_id = holeId;
    message.minigame_result_data = result;
    GolfNetworkManager::Send(std::move(message));
}

void OnLuckyShot::ReceiveStatus(const golf::req& message) {
    LuckyShotManager* manager = LuckyShotManager::Instance();
    if (manager && message.lucky_shot_update_response_data) manager->OnDataReceived(*message.lucky_shot_update_response_data);
}

void OnLuckyShot::ReceivePrize(const golf::req& message) {
    LuckyShotManager* manager = LuckyShotManager::Instance();
    if (manager && message.minigame_response_data)
        manager->OnReceivePrize(*message.minigame_response_data, OnSessionState::IsOlderThanSession(message));
}
