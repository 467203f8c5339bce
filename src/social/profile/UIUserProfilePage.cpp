#include "social/profile/UIUserProfilePage.h"

#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "menu/FBLoginPrizeData.h"
#include "menu/Menu.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "progression/achievements/UIAchievementsPopup.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIUserProfilePage, UIPage) {
    FIELDS(UserDataHeader, UserDataContent, loginRoot, btApple, loginPrizeText, loginCurrencyIcon);
    METHODS(Signal_OnLoginWithFacebookRelease, Signal_OnLoginWithAppleRelease, Signal_OnAchievementsRelease, Signal_OnBackRelease);
}

void UIUserProfilePage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    Menu::FramePage(Translation::Text("profile_title"));
    UserDataHeader->ResetData();
    UserDataContent->ResetData();
    Fill();
    PlayerData::Instance()->UserInfoReceived.WhileActive(this, &UIUserProfilePage::Fill);
    AppStateManager::Change(StateManager::State::User_Profile);
}

void UIUserProfilePage::InvokeHideEnd() {
    Menu::UnframePage();
    UIPage::InvokeHideEnd();
}

void UIUserProfilePage::PlayShowSound() {
    GameSounds::Play("menu_big_panel_open");
}

void UIUserProfilePage::Fill() {
    const PlayerData& player = *PlayerData::Instance();
    UserDataHeader->FillData(*player.ActivityDetails, *player.CoreDetails);
    UserDataContent->FillData(*player.ActivityDetails, nullptr);
    OfferSignIn();
}

void UIUserProfilePage::OfferSignIn() {
    const bool isGuest = PlayerData::Instance()->LoginData.realm == golf::create_session::guest;
    const GolfNetworkManager* network = GolfNetworkManager::Instance();
    loginRoot->SetActive(isGuest && network && network->IsConnected());
    btApple->SetActive(GolfLoginFlow::Instance() && GolfLoginFlow::Instance()->CanSeeAppleLogin());
    const FBLoginPrizeData prize = FBLoginPrizeData::Configured();
    loginPrizeText->SetText(prize.GetButtonTextDescription());
    loginCurrencyIcon->SetSprite(prize.GetSprite());
}

void UIUserProfilePage::Signal_OnLoginWithFacebookRelease() {
    if (UIManager::IsInputValid()) GolfLoginFlow::Instance()->LoginWithFacebook();
}

void UIUserProfilePage::Signal_OnLoginWithAppleRelease() {
    if (UIManager::IsInputValid()) GolfLoginFlow::Instance()->LoginWithApple();
}

void UIUserProfilePage::Signal_OnAchievementsRelease() {
    UIManager::Instance->Show<UIAchievementsPopup>();
}

void UIUserProfilePage::Signal_OnBackRelease() {
    if (UIManager::IsInputValid()) OnBackButton();
}
