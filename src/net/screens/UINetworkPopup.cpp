#include "net/screens/UINetworkPopup.h"

#include "core/text/Translation.h"
#include "core/visual/UIParticlesManager.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "net/screens/UIConnectingPage.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/screens/UIFader.h"
#include "ui/screens/UIManager.h"

REGISTER(UINetworkPopup, UIPopup) {
    FIELDS(tfTitle, message, tfRetry);
    METHODS(Signal_OnBtRetryRelease);
}

void UINetworkPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    UIManager& screens = *UIManager::Instance;
    UIParticlesManager* particles = UIParticlesManager::Instance();
    if (particles && screens.FindShown("UILuckyShotInGamePage")) particles->StopAllParticles(ParticleType::LuckyShot, true);
    if (screens.Fader) screens.Fader->FadeOut(0);
    banned = false;
    if (tfTitle) tfTitle->SetKey("network_error_title");
    if (message) message->SetText(mex);
    if (tfRetry) tfRetry->SetKey("network_error_retry");
    screens.Hide<UIFeedbackMessage>();
    screens.Get<UIConnectingPage>()->SetProgressShown(false);  // nothing goes on until the player has answered
}

void UINetworkPopup::InvokeHideStart() {
    UIManager::Instance->Get<UIConnectingPage>()->SetProgressShown(true);
    UIPopup::InvokeHideStart();
}

void UINetworkPopup::SetupForBanned(const std::string& idText) {
    banned = true;
    if (tfTitle) tfTitle->SetKey("banned_title");
    if (message) message->SetText(Translation::Text("banned_text_with_id", {{"$", idText}}));
    if (tfRetry) tfRetry->SetKey("menu_continue");
}

void UINetworkPopup::Signal_OnBtRetryRelease() {
    UIManager::Instance->Hide<UINetworkPopup>();
    GolfNetworkManager& connection = *GolfNetworkManager::Instance();
    connection.networkPopupActive = false;
    if (banned) return GolfLoginFlow::Instance()->LogOutWithoutSaving();
    if (connection.ConnectionState() != ConnectionEvaluatorState::Connected) {
        GolfLoginFlow::Instance()->ClearLoginRequestForTheNextSessionState();  // it waited for the connection that has failed
        return GolfLoginFlow::Instance()->LoginWithLastUsedCredentials();
    }
    GameStatus::Instance()->ChangeState(GameStateTypes::Login);
    GameStatus::Instance()->ChangeState(GameStateTypes::Menu);
}
