#include "net/login/OnDisconnect.h"

#include "config/player/PlayerData.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "ui/popups/UIFeedbackPopup.h"
#include "ui/screens/UIManager.h"

using golf::disconnect;

CALLBACK_HANDLER(OnDisconnect)

OnDisconnect::OnDisconnect() { RegisterEvent(golf::req::disconnect, &OnDisconnect::Receive); }

namespace {

constexpr const char* networkError = "network_error_descr";

GolfNetworkManager& Network() { return *GolfNetworkManager::Instance(); }
GolfLoginFlow& Login() { return *GolfLoginFlow::Instance(); }

/// The heartbeat ends, too: it would find the link dead and log in again by itself.
void Close() {
    Network().DisconnectFromServer(false);
    Network().SetConnectionState(ConnectionEvaluatorState::Disconnected);
}

}  // namespace

void OnDisconnect::Receive(const golf::req& message) {
    const disconnect& ended = message.disconnect_data.OrDefault();
    if (ended.reason == disconnect::login_elsewhere && Network().IsTryToLoginWaiting()) return;  // this very game took the place
    Login().Abort();
    GolfLoginFlow::SignOutFromIdSourceNetworks();
    Received.Raise();
    if (GameStatus* game = GameStatus::Instance()) game->IsStartedPlaying = false;
    if (!React(ended)) return;

    PlayerData::Instance()->OnDisconnectReceived();
    SessionEnded.Raise();
    Close();
    switch (ended.reason) {
        case disconnect::game_crashed:
        case disconnect::banned:  // tells the player instead of connecting
            return Network().TryToLoginToServer(false);
        case disconnect::network_error:
        case disconnect::relogin_elsewhere:
        case disconnect::reset_user:
        case disconnect::too_young:
            return Network().ShowUiConnectingPopupError(networkError);
        default:
            return;  // told already
    }
}

bool OnDisconnect::React(const disconnect& ended) {
    UIManager& screens = *UIManager::Instance;
    LoginData& login = PlayerData::Instance()->LoginData;
    switch (ended.reason) {
        case disconnect::banned:
            login.banned = true;
            login.bannedDisplayName = ended.display_name;
            screens.HideAll<UIPopup>();
            return true;
        case disconnect::incompatible_client:
            if (UIObject* popup = screens.Show("UIUpgradeGamePopup")) popup->Call("SetupPopup", false);  // it can't be skipped
            return true;
        case disconnect::incorrect_login:
            return !LogInAgain();
        case disconnect::login_elsewhere:
            LeaveGame();
            Login().LogOut();
            screens.Get<UIFeedbackPopup>()->Setup("feedback_relogin_title", "feedback_relogin_descr", "menu_continue", {}, true);
            screens.Show<UIFeedbackPopup>();
            return true;
        case disconnect::not_authorized:
            LeaveGame();
            Login().LogOutWithoutSaving();
            Network().ShowUiConnectingPopupError(networkError);
            return true;
        default:
            return true;
    }
}

/// Facebook and Apple confirm the identity anew; a guest whom the server doesn't know any more begins again. True for the former.
bool OnDisconnect::LogInAgain() {
    GameStatus::Instance()->ChangeState(GameStateTypes::Menu);
    Network().DisconnectionEventHandling("incorrect_login");
    const IdSource source = Login().GetCurrentIdSource();
    const bool isFacebook = source == IdSource::Facebook && Login().GetLoginIdSourceNetwork(source).IsInitialized();
    if (isFacebook) {
        Close();  // the next login waits for that
        Login().LoginWithFacebook();
        return true;
    }
    Login().OnIncorrectLogin();
    if (source == IdSource::Apple && Login().GetLoginIdSourceNetwork(source).IsInitialized()) {
        Close();
        Login().LoginWithApple();
        return true;
    }
    Login().LoginWithLastUsedCredentials();
    return false;
}

void OnDisconnect::LeaveGame() {
    GameStatus& game = *GameStatus::Instance();
    if (Network().IsInMatchmakingAndNotStartedPlaying()) game.LeaveMatchmaking();
    else if (game.IsPlaying()) game.QuitGameInstantly(false);
    UIManager::Instance->HideAll<UIPage>();
    UIManager::Instance->HideAll<UIPopup>();
}
