#include "social/incentives/UIFacebookInviteLoginPopup.h"

#include "config/player/PlayerData.h"
#include "engine/storage/Settings.h"
#include "menu/FBLoginPrizeData.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "social/friends/UIFriendsBadge.h"
#include "social/incentives/FacebookInviteLogin.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIFacebookInviteLoginPopup, UIPopup) {
    FIELDS(tfTitle, tfSubTitle, tfDescr1, tfLoginFacebookBtnLabel, tfDescr5, prizeRoot, descr1CurrencyIcon);
    METHODS(Setup, Signal_OnLoginWithFacebookRelease, Signal_OnCloseRelease);
}

void UIFacebookInviteLoginPopup::CountAsShown() {
    Settings& settings = Settings::Player();
    UIFriendsBadge::StopTeasing();
    settings.SetInt("LastSessionWhenBadgeWasShowed", settings.GetInt("GuestSessionCounter"));
}

void UIFacebookInviteLoginPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    WriteTexts();
    FacebookInviteLogin::Instance()->SetFacebookInviteLoginAlreadyShown(PlayerData::Instance()->ActivityDetails->Level());
    CountAsShown();
    AppStateManager::ChangeMinor("FacebookInviteLoginPopup");
}

void UIFacebookInviteLoginPopup::Setup(bool isForFreeCoins) {
    forFreeCoins = isForFreeCoins;
    if (IsShown()) WriteTexts();
}

void UIFacebookInviteLoginPopup::WriteTexts() {
    GolfLoginFlow* login = GolfLoginFlow::Instance();
    const bool isWithApple = login && login->GetLoginIdSourceNetwork(IdSource::Apple).IsLoggedIn();
    const bool isForCoins = forFreeCoins && !isWithApple;
    const FBLoginPrizeData prize = FBLoginPrizeData::Configured();
    tfTitle->SetKey(isForCoins ? "fb_login_invite_title_freecoins" : "fb_login_invite_title");
    tfSubTitle->SetKey(isForCoins ? "fb_login_invite_subtitle_freecoins" : "fb_login_invite_subtitle");
    prizeRoot->SetActive(!isWithApple);
    tfDescr1->SetText(prize.GetTextDescriptionA() + " " + prize.GetTextDescriptionB());
    descr1CurrencyIcon->SetSprite(prize.GetSprite());
    tfDescr5->SetActive(isForCoins);
    tfLoginFacebookBtnLabel->SetKey(isWithApple ? "options_fb_login" : isForCoins ? "fb_login_invite_facebook_btn" : "menu_facebook");
}

void UIFacebookInviteLoginPopup::InvokeHideEnd() {
    forFreeCoins = false;
    AppStateManager::StepBack(false);
    UIPopup::InvokeHideEnd();
}

void UIFacebookInviteLoginPopup::Signal_OnLoginWithFacebookRelease() {
    if (IsAnimating()) return;
    Answered.Raise(true);
    UIManager::Instance->Hide(*this);
    if (GolfNetworkManager::Instance()->IsConnected()) GolfLoginFlow::Instance()->LoginWithFacebook();
}

void UIFacebookInviteLoginPopup::Signal_OnCloseRelease() {
    if (IsAnimating()) return;
    Answered.Raise(false);
    GameSounds::Play("click");
    UIManager::Instance->Hide(*this);
}
