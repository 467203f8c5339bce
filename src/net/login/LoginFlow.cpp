#include "net/login/LoginFlow.h"

#include "engine/data/Log.h"

namespace Corvalen::ZOLoginFlow {

namespace {
Ref<LoginFlow> instance;
}  // namespace

LoginFlow* LoginFlow::Instance() {
    return instance.Get();
}

void LoginFlow::OnWake() {
    instance = this;
    persistence = CreateLoginDataPersistence();
    Persistence().Initialize();
    loginIdSources = CreateLoginIdSources();
}

IdSourceNetwork& LoginFlow::GetLoginIdSourceNetwork(IdSource source) const {
    static IdSourceNetwork unknown;
    const auto found = loginIdSources->find(source);
    return found == loginIdSources->end() ? unknown : *found->second;
}

void LoginFlow::StartLoginFlowWithLastUsedCredentials() {
    if (isInProgress) Log::Error("StartLoginFlowWithLastUsedCredentials - flow already in progress!");
    CreateLastUsedCredentialLogin(Renew()).Execute();
}

void LoginFlow::StartLoginFlow(IdSource source) {
    if (isInProgress) Log::Error("StartLoginFlow - {} - flow already in progress!", ::Name(source));
    LoginFlowGraph& next = Renew();
    next.state.loginTarget = source;
    next.state.currentIdSource = GetCurrentIdSource();
    CreateIdSourceLogin(next).Execute();
}

LoginFlowGraph& LoginFlow::Renew() {
    if (*login) (*login)->Abort();
    login = std::make_shared<LoginFlowGraph>();
    isInProgress = true;
    return **login;
}

void LoginFlow::Abort() {
    if (*login) (*login)->Abort();
    isInProgress = false;
}

void LoginFlow::OnConnectionStarted(const std::string& authenticationToken, const std::string& alternateToken,
                                    const std::string& refreshToken) {
    const IdSource source = GetCurrentIdSource();
    Persistence().SaveSessionData(source, authenticationToken, alternateToken);
    if (source == IdSource::Apple) GetLoginIdSourceNetwork(source).UpdateRefreshToken(refreshToken);
    isInProgress = false;
}

void LoginFlow::OnHostChanged() {
    Persistence().OnHostChanged();
    Abort();
}

}  // namespace Corvalen::ZOLoginFlow
