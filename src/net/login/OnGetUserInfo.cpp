#include "net/login/OnGetUserInfo.h"

#include "config/player/PlayerData.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Player.h"

CALLBACK_HANDLER(OnGetUserInfo)

OnGetUserInfo::OnGetUserInfo() {
    RegisterEvent(golf::req::user_info_response, &OnGetUserInfo::Received);
}

void OnGetUserInfo::SendPlayerInfoRequest() {
    SendRequest(PlayerData::Instance()->Id());
}

void OnGetUserInfo::SendRequest(const std::string& userId) {
    golf::req message;
    message.type = golf::req::user_info_request;
    message.user_info_request_data = userId;
    GolfNetworkManager::Send(std::move(message));
}

void OnGetUserInfo::SendUserInfoRequest(const std::string& userId, Callback callback) {
    waiting.emplace(userId, std::move(callback));
    SendRequest(userId);
}

void OnGetUserInfo::Received(const golf::req& message) {
    const golf::user_info_result& answer = message.user_info_response_data.OrDefault();
    if (answer.result != golf::user_info_result::success) return;
    const golf::user_data& profile = answer.user_data.OrDefault();
    PlayerData* player = PlayerData::Instance();
    if (!player || profile.user_id != player->Id()) {
        const auto [first, last] = waiting.equal_range(profile.user_id);
        const std::vector<std::pair<std::string, Callback>> asked(first, last);
        waiting.erase(first, last);
        for (const auto& [id, callback] : asked) callback(profile);
        return;
    }
    player->OnUserInfoResponse(profile);
    if (GameStatus* game = GameStatus::Instance()) game->UserInfoArrived = true;
    OwnProfileReceived.Raise(profile);
}
