#include "net/login/LoginFlowSteps.h"

#include "net/login/LoginFlow.h"

namespace Corvalen::ZOLoginFlow {

void WaitingLoginFlowStep::StartTimeOut(float seconds) {
    timeOut.SetComponent(*LoginFlow::Instance());
    timeOut.SetTimeOutListener(this);
    timeOut.SetTimeOutSeconds(seconds);
    timeOut.StartTimeOut();
}

void WaitingLoginFlowStep::OnResult(std::string_view resultId) {
    StopTimeOut();
    BranchingLoginFlowStep::OnResult(resultId);
}

void WaitingLoginFlowStep::OnTimeOut(const std::string&) {
    IfStillWanted([this] { OnTimeOut(); })();
}

// EvaluatePreviousCredentials

void EvaluatePreviousCredentials::PerformStep() {
    LoginDataPersistence& persistence = LoginFlow::Instance()->Persistence();
    if (persistence.IsInitialized()) return Evaluate();
    persistence.WhenReady(IfStillWanted([this] { Evaluate(); }));
    StartTimeOut(GetTimeOutSeconds());
}

void EvaluatePreviousCredentials::Evaluate() {
    State().lastUsedIdSource = LoginFlow::Instance()->Persistence().Data().LastUsedIdSource;
    switch (State().lastUsedIdSource) {
        case IdSource::None: return OnResult("none");
        case IdSource::Guest: return OnResult("guest");
        case IdSource::Facebook: return OnResult("facebook");
        case IdSource::Apple: return OnResult("apple");
    }
}

// IdSourceNetworkLogin

static IdSourceNetwork& NetworkOf(IdSource source) {
    return LoginFlow::Instance()->GetLoginIdSourceNetwork(source);
}

void IdSourceNetworkLogin::PerformStep() {
    if (NetworkOf(State().loginTarget).IsInitialized()) return LogIn();
    StartTimeOut(GetInitializationTimeoutSeconds());
    initializationPoll = LoginFlow::Instance()->Start(PollInitialization());
}

Routine IdSourceNetworkLogin::PollInitialization() {
    while (!NetworkOf(State().loginTarget).IsInitialized()) co_await NextFrame();
    StopTimeOut();
    LogIn();
}

void IdSourceNetworkLogin::OnTimeOut() {
    initializationPoll.Stop();
    if (NetworkOf(State().loginTarget).IsInitialized())
        LogIn();
    else
        OnResult("failure");
}

void IdSourceNetworkLogin::LogIn() {
    IdSourceNetwork& network = NetworkOf(State().loginTarget);
    if (network.IsLoggedIn()) return Finish();
    network.LogIn(IfStillWanted([this] { Finish(); }));
}

void IdSourceNetworkLogin::Finish() {
    const IdSourceNetwork& network = NetworkOf(State().loginTarget);
    if (!network.IsLoggedIn()) return OnResult("failure");
    if (IsThereAnOngoingServerConnection()) return OnResult("ongoing_server_connection");
    State().serverAuthenticationToken = network.AuthenticationToken();
    OnResult("success");
}

void IdSourceNetworkLogin::PerformStepAbort() {
    WaitingLoginFlowStep::PerformStepAbort();
    initializationPoll.Stop();
}

// LinkAttempt

void LinkAttempt::PerformStep() {
    StartTimeOut(GetTimeoutSeconds());
    TriggerRequest(State().serverAuthenticationToken);
}

void LinkAttempt::OnTimeOut() {
    InvalidateRequest();
    OnResult("timeout");
}

// Steps without an answer

void ServerLogin::PerformStep() {
    LoginDataPersistence& persistence = LoginFlow::Instance()->Persistence();
    persistence.SaveSessionData(State().loginTarget, State().serverAuthenticationToken);
    if (!State().alternateToken.empty()) persistence.UpdateAlternateToken(State().alternateToken);
    DoLogin();
}

void SetLoginTargetToLastUsedCredentials(LoginFlowState& state) {
    state.loginTarget = state.lastUsedIdSource == IdSource::None ? IdSource::Guest : state.lastUsedIdSource;
}

void IdSourceNetworkLogoutNewIdentity(LoginFlowState& state) {
    NetworkOf(state.loginTarget).LogOut();
}
void IdSourceNetworkLogoutOldIdentity(LoginFlowState& state) {
    NetworkOf(state.currentIdSource).LogOut();
}

}  // namespace Corvalen::ZOLoginFlow
