#include "net/login/OnDisconnect.h"

#include "config/player/PlayerData.h"
#include "engine/data/Log.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "protocol/Message.h"
#include "protocol/Session.h"
#include "ui/popups/UIFeedbackPopup.h"
#include "ui/screens/UIManager.h"

using golf::disconnect;

CALLBACK_HANDLER(OnDisconnect)

OnDisconnect::OnDisconnect() {
    RegisterEvent<golf::req::disconnect>(&OnDisconnect::Receive);
}

namespace {

GolfNetworkManager& Network() {
    return *GolfNetworkManager::Instance();
}
GolfLoginFlow& Login() {
    return *GolfLoginFlow::Instance();
}

constexpr int maxRefusals = 5;

/// The server turns every login away, perhaps for good. A session in between begins the count anew.
bool IsRefusedAgainAndAgain() {
    static int refusals = 0;
    const GameStatus* game = GameStatus::Instance();
    refusals = game && game->SessionStateArrived ? 0 : refusals + 1;
    if (refusals <= maxRefusals) return false;
    refusals = 0;
    return true;
}

/// Out of the match and of all screens.
void LeaveGame() {
    GameStatus& game = *GameStatus::Instance();
    if (Network().IsInMatchmakingAndNotStartedPlaying())
        game.LeaveMatchmaking();
    else if (game.IsPlaying())
        game.QuitGameInstantly(false);
    UIManager::Instance->HideAll<UIPage>();
    UIManager::Instance->HideAll<UIPopup>();
}

/// Facebook and Apple confirm the identity anew; a guest whom the server doesn't know any more begins again. True for the former.
bool LogInAgain() {
    GameStatus::Instance()->ChangeState(GameStateTypes::Menu);
    Network().DisconnectionEventHandling("incorrect_login");
    const IdSource source = Login().GetCurrentIdSource();
    const bool isFacebook = source == IdSource::Facebook && Login().GetLoginIdSourceNetwork(source).IsInitialized();
    if (isFacebook) {
        Network().DisconnectFromServer(false);  // the next login waits for that
        Login().LoginWithFacebook();
        return true;
    }
    Login().OnIncorrectLogin();
    if (source == IdSource::Apple && Login().GetLoginIdSourceNetwork(source).IsInitialized()) {
        Network().DisconnectFromServer(false);
        Login().LoginWithApple();
        return true;
    }
    Log::Info("game server: the guest of this device isn't known there, and begins anew");
    Login().LoginWithLastUsedCredentials();
    return false;
}

/// What the reason asks for. False when the player is on the way into the next session already.
bool React(const disconnect& ended) {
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
        case disconnect::incorrect_login: return !LogInAgain();
        case disconnect::login_elsewhere:
            LeaveGame();
            Login().LogOut();
            screens.Get<UIFeedbackPopup>()->Setup("feedback_relogin_title", "feedback_relogin_descr", "menu_continue", {}, true);
            screens.Show<UIFeedbackPopup>();
            return true;
        case disconnect::not_authorized:
            LeaveGame();
            Login().LogOutWithoutSaving();
            Network().ShowUiConnectingPopupError();
            return true;
        default: return true;
    }
}

}  // namespace

void OnDisconnect::Receive(const golf::disconnect& ended) {
    if (ended.reason == disconnect::login_elsewhere && Network().IsTryToLoginWaiting()) return;  // this very game took the place
    const bool isHopeless =
        IsRefusedAgainAndAgain() && (ended.reason == disconnect::game_crashed || ended.reason == disconnect::incorrect_login);
    Login().Abort();
    if (isHopeless) {
        Network().DisconnectFromServer(false);
        return Network().ShowUiConnectingPopupError();
    }
    GolfLoginFlow::SignOutFromIdSourceNetworks();
    Received.Raise();
    if (GameStatus* game = GameStatus::Instance()) game->IsStartedPlaying = false;
    if (!React(ended)) return;

    PlayerData::Instance()->OnDisconnectReceived();
    SessionEnded.Raise();
    Network().DisconnectFromServer(false);
    switch (ended.reason) {
        case disconnect::game_crashed:
        case disconnect::banned:  // tells the player instead of connecting
            return Network().TryToLoginToServer(false);
        case disconnect::incompatible_client:
        case disconnect::incorrect_login:
        case disconnect::login_elsewhere:
        case disconnect::not_authorized: return;  // told already
        default: return Network().ShowUiConnectingPopupError();
    }
}
