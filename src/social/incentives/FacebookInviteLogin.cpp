#include "social/incentives/FacebookInviteLogin.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "engine/storage/Settings.h"
#include "menu/Menu.h"
#include "menu/UIPopupPriorityManager.h"
#include "menu/doors/Facebook.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "protocol/Message.h"
#include "protocol/Request.h"
#include "rewards/match/UIRewardPage.h"
#include "social/friends/FriendsManager.h"

REGISTER(FacebookInviteLogin) {}

static std::string ShownKey(int level) {
    return PlayerData::Instance()->Id() + "_fb_InviteLogin_" + std::to_string(level);
}

void FacebookInviteLogin::OnWake() {
    Manager::OnWake();
    UIRewardPage::PodiumReached.Once(this, &FacebookInviteLogin::OnMatchWon);
    if (FriendsManager* friends = FriendsManager::Instance()) friends->ListReceived.Once(this, &FacebookInviteLogin::AskForRewards);
}

void FacebookInviteLogin::AskForRewards() {
    IFacebook* network = RoomAbove<IFacebook>();
    if (!network || !Menu::IsSignedInWithFacebook()) return;
    network->InvitesAnswered.Once(this, &FacebookInviteLogin::OnRewardFacebookReferrals);
    network->AskForPendingApprequests();
}

void FacebookInviteLogin::OnRewardFacebookReferrals(const std::vector<std::string>& requestIds) {
    if (requestIds.empty()) return;
    GolfNetworkManager::Send(golf::Message<golf::req::reward_facebook_referrals>(requestIds));
}

void FacebookInviteLogin::OnMatchWon(int level) {
    const bool isGuest = PlayerData::Instance()->LoginData.realm == golf::create_session::guest;
    const GolfLoginFlow* login = GolfLoginFlow::Instance();
    if (!isGuest || !login || login->Persistence().Data().LastUsedIdSource == IdSource::Facebook) return;
    const std::vector<int> levels = ConfigurationHandlers::Current().GeneralConfigs->GetIntArray("facebookInviteLoginLevels", ',');
    if (std::ranges::find(levels, level) != levels.end() && !FacebookInviteLoginAlreadyShown(level))
        UIPopupPriorityManager::GetOrCreate(true)->ShowFacebookInviteLogin();
}

bool FacebookInviteLogin::FacebookInviteLoginAlreadyShown(int level) const {
    return Settings::Player().GetInt(ShownKey(level)) == 1;
}

void FacebookInviteLogin::SetFacebookInviteLoginAlreadyShown(int level) {
    Settings::Player().SetInt(ShownKey(level), 1);
}
