#include "net/login/OnGetUserInfo.h"

#include "config/player/PlayerData.h"
#include "net/GameStatus.h"
#include "net/Question.h"
#include "protocol/Message.h"
#include "protocol/Profile.h"

static void TakeOwnProfile(const golf::user_data& profile) {
    PlayerData* player = PlayerData::Instance();
    if (profile.user_id != player->Id()) return;  // somebody else has signed in meanwhile
    player->OnUserInfoResponse(profile);
    if (GameStatus* game = GameStatus::Instance()) game->UserInfoArrived = true;
    OnGetUserInfo::OwnProfileReceived.Raise(profile);
}

void OnGetUserInfo::SendPlayerInfoRequest() {
    SendUserInfoRequest(PlayerData::Instance()->Id(), TakeOwnProfile);
}

void OnGetUserInfo::SendUserInfoRequest(const std::string& userId, Callback callback) {
    Question::Ask<golf::req::user_info_response>(golf::Message<golf::req::user_info_request>(userId), PlayerData::Instance(),
                                                 [callback = std::move(callback)](const auto& answer) {
                                                     if (const auto* found = answer.Success()) callback(found->user_data.OrDefault());
                                                 });
}
