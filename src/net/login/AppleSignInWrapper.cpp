#include "net/login/AppleSignInWrapper.h"

#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"

REGISTER(AppleSignInWrapper) {}

namespace Corvalen::AppleSignInFlowWrapper {

namespace {
Ref<AppleSignInWrapper> instance;
}  // namespace

AppleSignInWrapper* AppleSignInWrapper::Instance() {
    return instance.Get();
}
void AppleSignInWrapper::OnWake() {
    instance = this;
}

void AppleSignInWrapper::OnStart() {
    if (Services::Get<IdentityProvider>().IsSupported())
        implementation = std::make_unique<DeviceAppleSignInImplementation>([this] { Take(false, {}); });
    else
        implementation = std::make_unique<AppleSignInImplementation>();
    (*implementation)->GetSignInStatus([this](const AppleSignInStatusResponse& status) { Take(status.IsSignedIn, status.Credentials); });
}

void AppleSignInWrapper::Take(bool signedIn, const AppleCredentials& newCredentials) {
    isLoggedIn = signedIn;
    credentials = newCredentials;
}

void AppleSignInWrapper::SignIn(AppleSignInImplementation::SignInCallback callback) {
    if (!IsSupported()) return callback({});
    (*implementation)->SignIn([this, callback = std::move(callback)](const AppleSignInResponse& answer) {
        Start(FinishSignIn(answer, callback));
    });
}

/// The device's own screen needs a frame to go.
Routine AppleSignInWrapper::FinishSignIn(AppleSignInResponse answer, AppleSignInImplementation::SignInCallback callback) {
    co_await NextFrame();
    Take(answer.IsSuccessful, answer.Credentials);
    callback(answer);
}

void AppleSignInWrapper::SignOut() {
    if (!IsInitialized()) return;
    (*implementation)->SignOut();
    Take(false, {});
}

void AppleSignInWrapper::UpdateCredentials(const std::string& refreshToken) {
    if (!IsInitialized()) return Log::Error("AppleSignIn - Trying to update the credentials without the system being initialized.");
    credentials.RefreshToken = refreshToken;
    (*implementation)->UpdateCredentials(credentials);
}

}  // namespace Corvalen::AppleSignInFlowWrapper
