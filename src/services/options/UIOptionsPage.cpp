#include "services/options/UIOptionsPage.h"

#include "config/ConfigurationHandlers.h"
#include "config/GeneralValues.h"
#include "config/handlers/BoxesConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "config/texts/LocalizationManager.h"
#include "core/text/Translation.h"
#include "engine/device/CompanyPages.h"
#include "menu/Menu.h"
#include "menu/UIHeader.h"
#include "menu/doors/Ads.h"
#include "menu/doors/Presence.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "presentation/CameraChoice.h"
#include "presentation/audio/GameAudioManager.h"
#include "services/consents/GolfConsents.h"
#include "services/options/UICredits.h"
#include "services/options/UILanguagePanel.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UIOptionsPage, UIPage) {
    FIELDS(scroller, audioToggle, musicToggle, automaticCameraToggle, receiveFriendsStatusToggle, sendMyOnlineStatusToggle,
           receiveStatusRow, sendStatusRow, appleRow, logoutRow, creditsRow, moreGamesRow, privacyRow, termsRow, oddsRow, targetAdsRow,
           btTargetAdsAllow, btTargetAdsDontAllow, btApple, btFacebook, tfUserId, tfVersion);
    METHODS(Signal_OnAudioSwitch, Signal_OnMusicSwitch, Signal_OnCameraSwitch, Signal_OnReceiveFriendsStatusSwitch,
            Signal_OnSendMyStatusSwitch, Signal_OnTargetAdsAllow, Signal_OnTargetAdsDontAllow, Signal_OnLanguage, Signal_OnApple,
            Signal_OnFacebook, Signal_OnLogout, Signal_OnMoreGames, Signal_OnPrivacy, Signal_OnTerms, Signal_OnCredits,
            Signal_OnBackRelease);
}

// Coming and going

void UIOptionsPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    Menu::FramePage(Translation::Text("options_title"));
    UIManager::Instance->Get<UIHeader>()->EnableCurrencyButtons(false);
    Fill();
    scroller->ScrollToTop();
    LocalizationManager::Instance()->changeLanguageDelegate.WhileActive(this, &UIOptionsPage::OnLanguageChanged);
    PlayerData::Instance()->UserInfoReceived.WhileActive(this, &UIOptionsPage::Fill);
    if (GolfConsents* consents = GolfConsents::Instance()) consents->Changed.WhileActive(this, &UIOptionsPage::UpdateTargetAds);
}

void UIOptionsPage::InvokeHideEnd() {
    UIManager::Instance->Get<UIHeader>()->EnableCurrencyButtons(true);
    Menu::UnframePage();
    UIPage::InvokeHideEnd();
}

void UIOptionsPage::PlayShowSound() {
    GameSounds::Play("menu_big_panel_open");
}

void UIOptionsPage::OnLanguageChanged() {
    Menu::FramePage(Translation::Text("options_title"));
    Fill();
}

void UIOptionsPage::Signal_OnBackRelease() {
    UIManager::Instance->Show("UIMain");
}

// What it shows

/// A button that signs in, or says that this has been done. The network alone doesn't tell: its answer may have come too late for the game.
static void ShowSignIn(Button& button, IdSource source, const char* signInKey, const char* signedInKey) {
    const bool isGuest = PlayerData::Instance()->LoginData.realm == golf::create_session::guest;
    const bool isSignedIn = !isGuest && GolfLoginFlow::Instance()->GetLoginIdSourceNetwork(source).IsLoggedIn();
    button.SetInteractable(!isSignedIn);
    button.Object().FindDeep("label")->Get<Text>()->SetKey(isSignedIn ? signedInKey : signInKey);
}

void UIOptionsPage::Fill() {
    if (const GameAudioManager* audio = GameAudioManager::Instance.Get()) {
        audioToggle->ShowOn(audio->SoundsEnabled);
        musicToggle->ShowOn(audio->MusicsEnabled);
    }
    automaticCameraToggle->ShowOn(CameraChoice::TurnsByItself());
    if (const GolfLoginFlow* login = GolfLoginFlow::Instance()) {
        appleRow->SetActive(login->CanSeeAppleLogin());
        ShowSignIn(*btApple, IdSource::Apple, "options_apple_sign_in_button_2", "options_apple_signed_in_button_2");
        ShowSignIn(*btFacebook, IdSource::Facebook, "options_bt_login", "options_facebook_logged_in");
        logoutRow->SetActive(!btApple->IsInteractable() || !btFacebook->IsInteractable());
    }
    const bool hasCompanyPages = Services::Get<CompanyPages>().AreThere();
    for (const Ref<SceneObject>& row : {moreGamesRow, privacyRow, termsRow}) row->SetActive(hasCompanyPages);
    const IPresence* presence = RoomAbove<IPresence>();
    for (const Ref<SceneObject>& row : {receiveStatusRow, sendStatusRow}) row->SetActive(presence != nullptr);
    receiveFriendsStatusToggle->ShowOn(presence && presence->ShouldReceiveFriendsStatus());
    sendMyOnlineStatusToggle->ShowOn(presence && presence->ShouldSendMyStatus());
    UpdateTargetAds();
    oddsRow->SetActive(ConfigurationHandlers::Current().OddsConfigs->IsIDEnabled("options_odds"));
    creditsRow->SetActive(GeneralValues::GetCreditsIsEnabled());
    tfUserId->SetText(PlayerData::Instance()->Id());
    if (const GolfNetworkManager* network = GolfNetworkManager::Instance()) tfVersion->SetText(network->GetGameVersionString());
}

/// Not where the question makes no sense, nor for who gets no ads.
static bool CanShowTargetedAdsRow() {
    if (PlayerData::Instance()->LoginData.offlineMode) return false;
    const GolfConsents* consents = GolfConsents::Instance();
    const IAds* ads = RoomAbove<IAds>();
    return consents && consents->HasTargetedAdsChoice() && ads && (ads->VideoAdsAreEnabled() || ads->HasInterstitials());
}

void UIOptionsPage::UpdateTargetAds() {
    targetAdsRow->SetActive(CanShowTargetedAdsRow());
    const GolfConsents* consents = GolfConsents::Instance();
    const bool isGiven = consents && consents->Ads() == GolfConsents::TargetedAds::Allowed;
    for (const auto& [button, isChosen] : {std::pair{btTargetAdsAllow, isGiven}, {btTargetAdsDontAllow, !isGiven}}) {
        button->SetInteractable(!isChosen);
        button->Object().FindDeep("icon")->SetActive(isChosen);
    }
}

// Settings

void UIOptionsPage::Signal_OnAudioSwitch(bool on) {
    if (GameAudioManager* audio = GameAudioManager::Instance.Get()) on ? audio->EnableSounds() : audio->DisableSounds();
    GameSounds::Play("click");
}

void UIOptionsPage::Signal_OnMusicSwitch(bool on) {
    if (GameAudioManager* audio = GameAudioManager::Instance.Get())
        on ? audio->EnableMusics(audio->OffgameMusicVolume) : audio->DisableMusics();
    GameSounds::Play("click");
}

void UIOptionsPage::Signal_OnCameraSwitch(bool on) {
    CameraChoice::SetTurnsByItself(on);
    GameSounds::Play("click");
}

void UIOptionsPage::Signal_OnReceiveFriendsStatusSwitch(bool on) {
    if (IPresence* presence = RoomAbove<IPresence>()) presence->SetReceiveFriendsStatus(on);
    GameSounds::Play("click");
}

void UIOptionsPage::Signal_OnSendMyStatusSwitch(bool on) {
    if (IPresence* presence = RoomAbove<IPresence>()) presence->SetSendMyStatus(on);
    GameSounds::Play("click");
}

void UIOptionsPage::Signal_OnTargetAdsAllow() {
    GolfConsents::Instance()->OptionsTargetedAdsToggle(true);
}
void UIOptionsPage::Signal_OnTargetAdsDontAllow() {
    GolfConsents::Instance()->OptionsTargetedAdsToggle(false);
}

void UIOptionsPage::Signal_OnLanguage() {
    if (UIManager::IsInputValid()) UIManager::Instance->Show<UILanguagePanel>();
}

// Account

void UIOptionsPage::Signal_OnApple() {
    if (UIManager::IsInputValid()) GolfLoginFlow::Instance()->LoginWithApple();
}

void UIOptionsPage::Signal_OnFacebook() {
    if (!UIManager::IsInputValid()) return;
    UIManager::Instance->Show("UIMain");
    GolfLoginFlow::Instance()->LoginWithFacebook();
}

void UIOptionsPage::Signal_OnLogout() {
    if (UIManager::IsInputValid()) GolfLoginFlow::Instance()->LogOut();
}

// Info

void UIOptionsPage::Signal_OnMoreGames() {
    Services::Get<CompanyPages>().Show(CompanyPage::MoreGames);
}
void UIOptionsPage::Signal_OnPrivacy() {
    Services::Get<CompanyPages>().Show(CompanyPage::PrivacyPolicy);
    if (GolfConsents* consents = GolfConsents::Instance()) consents->OnPrivacyPolicySeen();
}
void UIOptionsPage::Signal_OnTerms() {
    Services::Get<CompanyPages>().Show(CompanyPage::TermsAndConditions);
}
void UIOptionsPage::Signal_OnCredits() {
    UIManager::Instance->Show<UICredits>();
}
