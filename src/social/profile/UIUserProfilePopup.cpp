#include "social/profile/UIUserProfilePopup.h"

#include "config/player/PlayerData.h"
#include "net/login/OnGetUserInfo.h"
#include "protocol/Profile.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIUserProfilePopup, UIPopup) {
    FIELDS(UserDataHeader, UserDataContent);
    METHODS(ShowUser);
}

void UIUserProfilePopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    UserDataHeader->ResetData();
    UserDataContent->ResetData();
    AppStateManager::ChangeMinor("UserProfilePopup");
}

void UIUserProfilePopup::InvokeHideStart() {
    userId.clear();
    AppStateManager::StepBack(false);
    UIPopup::InvokeHideStart();
}

void UIUserProfilePopup::ShowUser(const std::string& id) {
    userId = id;
    if (id == PlayerData::Instance()->Id()) return FillPlayer();
    OnGetUserInfo::SendUserInfoRequest(id, [self = Ref<UIUserProfilePopup>(this), id](const golf::user_data& profile) {
        if (self && self->userId == id) self->Fill(profile);
    });
}

void UIUserProfilePopup::FillPlayer() {
    const PlayerData& player = *PlayerData::Instance();
    UserDataHeader->FillData(*player.ActivityDetails, *player.CoreDetails);
    UserDataContent->FillData(*player.ActivityDetails, nullptr);
}

void UIUserProfilePopup::Fill(const golf::user_data& profile) {
    const UserData user(profile);
    UserDataHeader->FillData(user.ActivityDetails, user.CoreDetails);
    UserDataContent->FillData(user.ActivityDetails, &profile);
}
