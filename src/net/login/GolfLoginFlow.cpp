#include "net/login/GolfLoginFlow.h"

#include "config/player/PlayerData.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/TypeInfo.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/login/AppleSignInWrapper.h"
#include "net/login/GolfLoginDataPersistence.h"
#include "net/login/IdSources.h"
#include "net/login/UILoginPage.h"
#include "net/screens/UIWaitConnectPopup.h"
#include "ui/popups/UIFeedbackPopup.h"
#include "ui/screens/UIManager.h"

using GolfZoLoginFlow::GolfLoginDataPersistence;

REGISTER(GolfLoginFlow) {}

GolfLoginFlow* GolfLoginFlow::Instance() {
    return static_cast<GolfLoginFlow*>(LoginFlow::Instance());
}

void GolfLoginFlow::OnWake() {
    Object().Add<AppleSignInWrapper>();
    LoginFlow::OnWake();
}

std::unique_ptr<Corvalen::ZOLoginFlow::LoginDataPersistence> GolfLoginFlow::CreateLoginDataPersistence() {
    return std::make_unique<GolfLoginDataPersistence>();
}

GolfLoginFlow::IdSources GolfLoginFlow::CreateLoginIdSources() {
    IdSources sources;
    sources[IdSource::Guest] = std::make_unique<GolfZoLoginFlow::IdSources::Guest>(Persistence());
    sources[IdSource::Facebook] = std::make_unique<GolfZoLoginFlow::IdSources::Facebook>();
    sources[IdSource::Apple] = std::make_unique<GolfZoLoginFlow::IdSources::Apple>();
    return sources;
}

IdSource GolfLoginFlow::ConvertRealmToIdSource(golf::create_session::realm_enum realm) {
    switch (realm) {
        case golf::create_session::guest: return IdSource::Guest;
        case golf::create_session::facebook: return IdSource::Facebook;
        case golf::create_session::apple: return IdSource::Apple;
        default: return IdSource::None;
    }
}

IdSource GolfLoginFlow::GetCurrentIdSource() const {
    const PlayerData* player = PlayerData::Instance();
    return player ? ConvertRealmToIdSource(player->LoginData.realm) : IdSource::None;
}

// Logging in

void GolfLoginFlow::InitialLogin() {
    if (GolfLoginDataPersistence::LastChoiceWasToBeLoggedOut())
        ShowUiLoginPage();
    else
        LoginWithLastUsedCredentials();
}

void GolfLoginFlow::LoginWithLastUsedCredentials() {
    LoginFlow::Abort();
    if (loginAtNextSessionState) return;
    if (Persistence().Data().LastUsedIdSource == IdSource::None)
        LoginAsGuest();
    else
        StartLoginFlowWithLastUsedCredentials();
}

void GolfLoginFlow::LoginAsGuest() {
    UIWaitConnectPopup::ShowConnectingMessage(ConnectionSituation::Guest);
    StartWrappedLoginFlow(IdSource::Guest);
}

void GolfLoginFlow::LoginWithFacebook() {
    UIWaitConnectPopup::ShowConnectingMessage(ConnectionSituation::Facebook);
    StartWrappedLoginFlow(IdSource::Facebook);
}

void GolfLoginFlow::LoginWithApple() {
    UIWaitConnectPopup::ShowConnectingMessage(ConnectionSituation::Apple);
    StartWrappedLoginFlow(IdSource::Apple);
}

void GolfLoginFlow::StartWrappedLoginFlow(IdSource source) {
    GolfLoginDataPersistence::SaveWhetherUserChoseToBeLoggedOut(false);
    StartLoginFlow(source);
}

void GolfLoginFlow::Abort() {
    SetFinalFeedback(FinalFeedback::None, IdSource::None);
    LoginFlow::Abort();
}

static bool IsSessionInterrupted() {
    const GolfNetworkManager& connection = *GolfNetworkManager::Instance();
    const GameStatus* game = GameStatus::Instance();
    return connection.ConnectionState() == ConnectionEvaluatorState::Connected && game && !game->SessionStateArrived;
}

bool GolfLoginFlow::ReturnToInterruptedSession() {
    if (!IsSessionInterrupted()) return false;
    Start(LogInAfterLastWords());
    return true;
}

/// The popup that tells why the login failed would go with the first step of the next one.
Routine GolfLoginFlow::LogInAfterLastWords() {
    while (UIManager::Instance->FindShown("UIWaitConnectPopup")) co_await NextFrame();
    if (IsSessionInterrupted()) LoginWithLastUsedCredentials();
}

// Logging out

void GolfLoginFlow::LogOut() {
    LoginFlow::LogOut();
    GolfLoginDataPersistence::SaveWhetherUserChoseToBeLoggedOut(true);
    LogOutWithoutSaving();
}

void GolfLoginFlow::LogOutWithoutSaving() {
    LoggedOut.Raise();
    GolfNetworkManager::Instance()->DisconnectFromServer(false);
    SignOutFromIdSourceNetworks();
    ShowUiLoginPage();
}

void GolfLoginFlow::SignOutFromIdSourceNetworks() {
    for (const IdSource source : {IdSource::Apple, IdSource::Facebook}) Instance()->GetLoginIdSourceNetwork(source).LogOut();
}

// What the player sees

void GolfLoginFlow::ShowUiLoginPage() {
    UIManager& screens = *UIManager::Instance;
    screens.Hide<UIWaitConnectPopup>();
    for (const char* ofMenu : {"UIFooter", "UIHeader"}) screens.Hide(ofMenu);
    if (GameStatus* game = GameStatus::Instance()) game->ChangeState(GameStateTypes::Login);
    screens.Show<UILoginPage>();
}

bool GolfLoginFlow::CanSeeAppleLogin() const {
    const AppleSignInWrapper* apple = AppleSignInWrapper::Instance();
    return apple && apple->IsSupported();
}

std::string GolfLoginFlow::TextEnding(IdSource source) {
    return source == IdSource::Apple ? "_apple" : source == IdSource::Facebook ? "_facebook" : "_";
}

void GolfLoginFlow::ShowLoginFinalFeedbackPopup() {
    const auto [feedback, source] = std::exchange(finalFeedback, {});
    if (feedback == FinalFeedback::None || (source != IdSource::Facebook && source != IdSource::Apple)) return;
    if (PlayerData::Instance()->FacebookLoginPrize.IsAvailable) return;  // its own popup says enough
    const std::string what = feedback == FinalFeedback::AccountLinked ? "account_linked" : "account_restored";
    UIFeedbackPopup* popup = UIManager::Instance->Get<UIFeedbackPopup>();
    popup->Setup(what + "_title", what + "_message" + TextEnding(source), "menu_continue", {}, false, false);
    UIManager::Instance->Show<UIFeedbackPopup>();
}
