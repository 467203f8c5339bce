// The two logins of the game, step by step.
#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/platform/PluginsUtils.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/login/AppleSignInWrapper.h"
#include "net/login/GolfLoginFlow.h"
#include "net/login/LoginFlowSteps.h"
#include "net/login/OnUpgradeGuest.h"
#include "net/screens/UIWaitConnectPopup.h"
#include "net/session/OnSessionState.h"
#include "ui/popups/UIFeedbackButtonsPopup.h"
#include "ui/screens/UIManager.h"

using namespace Corvalen::ZOLoginFlow;
using golf::create_session;
using FinalFeedback = GolfLoginFlow::FinalFeedback;

namespace {

constexpr float secondsOfLastWords = 1;

GolfLoginFlow& Flow() {
    return *GolfLoginFlow::Instance();
}
GolfNetworkManager& Network() {
    return *GolfNetworkManager::Instance();
}

float ConfiguredSeconds(const char* key, float otherwise) {
    const ConfigurationManager* configuration = ConfigurationManager::Instance();
    if (!configuration || !configuration->DataReady) return otherwise;
    return ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue(key, otherwise);
}

// Where the player comes from

class GolfEvaluatePreviousCredentials final : public EvaluatePreviousCredentials {
    float GetTimeOutSeconds() const override { return ConfiguredSeconds("loginFlowEvaluatePreviousCredentialsTimeoutSeconds", 15); }
};

class GolfIdSourceNetworkLogin final : public IdSourceNetworkLogin {
    float GetInitializationTimeoutSeconds() const override { return ConfiguredSeconds("loginFlowIdSourceNetworkLoginTimeoutSeconds", 5); }
    bool IsThereAnOngoingServerConnection() const override {
        const bool isOutside = State().loginTarget == IdSource::Facebook || State().loginTarget == IdSource::Apple;
        return isOutside && Network().GetNetworkManager().GetConnectionStatus(NetworkManager::ConnectionType::Tcp) == NetStatus::Connecting;
    }
};

// Linking the present account with the new identity

class GolfLinkAttempt final : public LinkAttempt {
    float GetTimeoutSeconds() const override { return ConfiguredSeconds("loginFlowLinkAttemptTimeoutSeconds", 5); }
    void InvalidateRequest() override { OnUpgradeGuest::InvalidateUpgradeGuestRequest(); }

    void TriggerRequest(const std::string& token) override {
        const IdSource target = State().loginTarget;
        if (target == IdSource::Guest || target == State().currentIdSource) return OnResult("skip");
        // Without a link nothing can be linked. In the middle of the game the login ends here: the next step would open another account.
        const bool hasAccount = !UIManager::Instance->FindShown("UILoginPage");
        if (!Network().IsConnected()) return OnResult(hasAccount ? "abort" : "skip");
        const std::string firstName = target == IdSource::Apple ? AppleSignInWrapper::Instance()->FirstName() : "";
        OnUpgradeGuest::Send({target, token, firstName}, IfStillWanted([this](const golf::upgrade_guest_result& answer) { Take(answer); }));
    }

    void Take(const golf::upgrade_guest_result& answer) {
        const IdSource target = State().loginTarget;
        const bool isLinked = answer.result == golf::upgrade_guest_result::success;
        const bool isLinkedElsewhere = answer.result_details == "domain_account_linked";
        if (isLinked && Flow().GetCurrentIdSource() == IdSource::Guest) Flow().Persistence().ClearGuestToken();
        if (isLinked || isLinkedElsewhere) {
            if (target == IdSource::Apple) AppleSignInWrapper::Instance()->UpdateCredentials(answer.refresh_token);
            State().alternateToken = answer.alternate_token;
        }

        if (isLinked)
            Finish(FinalFeedback::AccountLinked, "success");
        else if (isLinkedElsewhere)
            Finish(FinalFeedback::AccountRestored, "failure");
        else if (answer.result_details == "same_domain_account_linked")
            Finish(FinalFeedback::AccountRestored, "success");
        else
            OnResult(answer.result_details == "no_account_linked" ? "not_linked_to_any_account" : "abort");
    }
    void Finish(FinalFeedback feedback, const char* result) {
        Flow().SetFinalFeedback(feedback, State().loginTarget);
        OnResult(result);
    }
};

/// The new identity has an account of its own: whether the player wants to go on with that one.
class GolfConfirmIdentityChange final : public BranchingLoginFlowStep {
    void PerformStep() override {
        const IdSource target = State().loginTarget;
        const std::string suffix = GolfLoginFlow::TextEnding(target);
        const auto change = IfStillWanted([this, target] {
            Flow().SetFinalFeedback(FinalFeedback::AccountRestored, target);
            OnResult("continue");
        });
        const auto stay = IfStillWanted([this, target] {
            Flow().SetFinalFeedback(FinalFeedback::None, target);
            State().alternateToken.clear();
            OnResult("abort");
        });
        UIFeedbackButtonsPopup::SetupAndShow("confirm_identity_change_popup_message" + suffix, "menu_continue", "menu_cancel", change, stay,
                                             false, "confirm_identity_change_popup_title" + suffix);
    }
};

/// The server knows neither of the identities: whether the player wants to choose a login anew.
class GolfConfirmLogoutAndTryAgain final : public BranchingLoginFlowStep {
    void PerformStep() override {
        const auto answer = [this](const char* result) {
            return IfStillWanted([this, result] {
                Flow().SetFinalFeedback(FinalFeedback::None, IdSource::None);
                OnResult(result);
            });
        };
        UIFeedbackButtonsPopup::SetupAndShow("confirm_logout_and_try_logging_again_popup_message", "menu_continue", "menu_cancel",
                                             answer("logout_and_try_again"), answer("abort"), false,
                                             "confirm_logout_and_try_logging_again_popup_title");
    }
};

// To the server

class GolfServerLogin final : public ServerLogin {
    void DoLogin() override {
        Network().DisconnectFromServer(false);  // the new connection would wait for the end of an old one for ever
        SetupLoginData();
        if (GameStatus* game = GameStatus::Instance()) {
            if (game->IsInReward()) game->ChangeState(GameStateTypes::Login);  // the new session has no match to go on with
            game->TriggerLoginGameEvent();
        }
        Network().TryToLoginToServer(true);
    }

    void SetupLoginData() {
        const create_session::realm_enum previousRealm = PlayerData::Instance()->LoginData.realm;
        LoginData login{
            .push_notification_token = PluginsUtils::GetRemoteNotificationToken(),
            .authentication_token = State().serverAuthenticationToken,
            .alternate_token = Flow().Persistence().Data().AlternateToken,
        };
        if (State().loginTarget == IdSource::Facebook) login.realm = create_session::facebook;
        if (State().loginTarget == IdSource::Apple) {
            const AppleSignInWrapper& apple = *AppleSignInWrapper::Instance();
            login.realm = create_session::apple;
            login.firstName = apple.FirstName();
            login.refresh_token = apple.RefreshTokenString();
            if (!login.refresh_token.empty()) login.authentication_token.clear();
        }
        if (login.realm != create_session::guest && login.realm != previousRealm) OnSessionState::ShouldRequestUserAvatarAgain = true;
        PlayerData::Instance()->LoginData = std::move(login);
    }
};

void GolfServerLogout(LoginFlowState&) {
    Network().DisconnectFromServer(false);
}

// Ends without a new session

void GolfShowLoginErrorUI(LoginFlowState& state) {
    if (state.loginTarget != IdSource::Apple && state.loginTarget != IdSource::Facebook) return;
    UIManager::Instance->Show<UIWaitConnectPopup>();  // gone already when the connection was lost meanwhile
    UIWaitConnectPopup::ShowCustomMessageToBeClosedAfterDelay(
        state.loginTarget == IdSource::Apple ? "login_apple_failed" : "fb_login_failed", secondsOfLastWords);
}

void GolfDismissConnectionUI(LoginFlowState&) {
    UIWaitConnectPopup* popup = UIManager::Instance->Get<UIWaitConnectPopup>();
    if (popup->IsShown()) popup->CloseAfterDelaySeconds(secondsOfLastWords);
}

void GolfAbortLogin(LoginFlowState&) {
    Flow().ClearLoginRequestForTheNextSessionState();
    Flow().Abort();
    Flow().ReturnToInterruptedSession();
}

void GolfAbortLastUsedCredentialLogin(LoginFlowState&) {
    UIManager::Instance->Hide<UIWaitConnectPopup>();
    Flow().ShowUiLoginPage();
    Flow().Abort();
}

void GolfHandleOngoingServerConnection(LoginFlowState& state) {
    Flow().RequestLoginAtNextSessionState(state.loginTarget);
    Flow().Abort();
}

void GolfTerminateFlowWithoutChangingCredentials(LoginFlowState&) {
    UIManager::Instance->Hide<UIWaitConnectPopup>();
    if (Flow().ReturnToInterruptedSession()) return;
    UIManager::Instance->Show("UIMain");
    Flow().ShowLoginFinalFeedbackPopup();
    Flow().Abort();
}

void GolfAbortCurrentFlowAndLogout(LoginFlowState&) {
    Flow().Abort();
    UIManager::Instance->Hide<UIWaitConnectPopup>();
    UIManager::SetInputsEnabled(true);
    Flow().LogOut();
}

void GolfShowWaitConnectionPanel(LoginFlowState& state) {
    switch (state.loginTarget) {
        case IdSource::Guest: return UIWaitConnectPopup::ShowConnectingMessage(ConnectionSituation::Guest);
        case IdSource::Facebook: return UIWaitConnectPopup::ShowConnectingMessage(ConnectionSituation::Facebook);
        case IdSource::Apple: return UIWaitConnectPopup::ShowConnectingMessage(ConnectionSituation::Apple);
        case IdSource::None: return UIWaitConnectPopup::ShowConnectingMessage(ConnectionSituation::None);
    }
}

}  // namespace

LoginFlowStep& GolfLoginFlow::CreateLastUsedCredentialLogin(LoginFlowGraph& login) {
    auto& evaluatePreviousCredentials = login.Add<GolfEvaluatePreviousCredentials>();
    auto& setLoginTargetToLastUsedCredentials = login.Add(&SetLoginTargetToLastUsedCredentials);
    auto& showWaitConnectionPanel = login.Add(&GolfShowWaitConnectionPanel);
    auto& idSourceNetworkLogin = login.Add<GolfIdSourceNetworkLogin>();
    auto& serverLogin = login.Add<GolfServerLogin>();
    auto& abort = login.Add(&GolfAbortLastUsedCredentialLogin);
    auto& handleOngoingServerConnection = login.Add(&GolfHandleOngoingServerConnection);

    evaluatePreviousCredentials.SetSuccessors({{"none", &setLoginTargetToLastUsedCredentials},
                                               {"guest", &setLoginTargetToLastUsedCredentials},
                                               {"facebook", &setLoginTargetToLastUsedCredentials},
                                               {"apple", &setLoginTargetToLastUsedCredentials},
                                               {"timeout", &abort}});
    setLoginTargetToLastUsedCredentials.SetNext(showWaitConnectionPanel);
    showWaitConnectionPanel.SetNext(idSourceNetworkLogin);
    idSourceNetworkLogin.SetSuccessors(
        {{"success", &serverLogin}, {"failure", &abort}, {"ongoing_server_connection", &handleOngoingServerConnection}});
    return evaluatePreviousCredentials;
}

LoginFlowStep& GolfLoginFlow::CreateIdSourceLogin(LoginFlowGraph& login) {
    auto& idSourceNetworkLogin = login.Add<GolfIdSourceNetworkLogin>();
    auto& linkAttempt = login.Add<GolfLinkAttempt>();
    auto& serverLogout = login.Add(&GolfServerLogout);
    auto& serverLogin = login.Add<GolfServerLogin>();
    auto& evaluatePreviousCredentials = login.Add<GolfEvaluatePreviousCredentials>();
    auto& confirmIdentityChange = login.Add<GolfConfirmIdentityChange>();
    auto& idSourceNetworkLogoutNewIdentity = login.Add(&IdSourceNetworkLogoutNewIdentity);
    auto& idSourceNetworkLogoutOldIdentity = login.Add(&IdSourceNetworkLogoutOldIdentity);
    auto& loginErrorUi = login.Add(&GolfShowLoginErrorUI);
    auto& abortLogin = login.Add(&GolfAbortLogin);
    auto& handleOngoingServerConnection = login.Add(&GolfHandleOngoingServerConnection);
    auto& dismissConnectionUi = login.Add(&GolfDismissConnectionUI);
    auto& terminateFlowWithoutChangingCredentials = login.Add(&GolfTerminateFlowWithoutChangingCredentials);
    auto& confirmLogoutAndTryAgain = login.Add<GolfConfirmLogoutAndTryAgain>();
    auto& logoutAndShowLoginPage = login.Add(&GolfAbortCurrentFlowAndLogout);

    idSourceNetworkLogin.SetSuccessors(
        {{"success", &linkAttempt}, {"failure", &loginErrorUi}, {"ongoing_server_connection", &handleOngoingServerConnection}});
    linkAttempt.SetSuccessors({{"success", &evaluatePreviousCredentials},
                               {"failure", &confirmIdentityChange},
                               {"not_linked_to_any_account", &confirmLogoutAndTryAgain},
                               {"timeout", &loginErrorUi},
                               {"abort", &loginErrorUi},
                               {"skip", &serverLogin}});
    evaluatePreviousCredentials.SetSuccessors({{"guest", &serverLogout},
                                               {"apple", &serverLogout},
                                               {"facebook", &terminateFlowWithoutChangingCredentials},
                                               {"timeout", &loginErrorUi}});
    confirmIdentityChange.SetSuccessors({{"continue", &idSourceNetworkLogoutOldIdentity}, {"abort", &idSourceNetworkLogoutNewIdentity}});
    confirmLogoutAndTryAgain.SetSuccessors(
        {{"logout_and_try_again", &logoutAndShowLoginPage}, {"abort", &idSourceNetworkLogoutNewIdentity}});

    idSourceNetworkLogoutOldIdentity.SetNext(serverLogout);
    serverLogout.SetNext(serverLogin);
    idSourceNetworkLogoutNewIdentity.SetNext(dismissConnectionUi);
    dismissConnectionUi.SetNext(abortLogin);
    loginErrorUi.SetNext(abortLogin);
    return idSourceNetworkLogin;
}
