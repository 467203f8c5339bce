#pragma once

#include "engine/objects/Component.h"
#include "net/login/AppleSignInImplementation.h"

namespace Corvalen::AppleSignInFlowWrapper {

/// The player's Apple identity, where the device offers one. Stands beside the login flow.
class AppleSignInWrapper final : public Component {
public:
    /// Null before the first scene.
    static AppleSignInWrapper* Instance();

    bool IsInitialized() const { return *implementation != nullptr; }
    bool IsLoggedIn() const { return isLoggedIn; }
    bool IsSupported() const { return IsInitialized() && (*implementation)->IsSupported(); }
    const std::string& AuthorizationCodeString() const { return credentials.AuthorizationCode; }
    const std::string& RefreshTokenString() const { return credentials.RefreshToken; }
    const std::string& FirstName() const { return credentials.FirstName; }

    void SignIn(AppleSignInImplementation::SignInCallback callback);
    void SignOut();
    /// The server has exchanged the authorization code for this token, which is good for later logins.
    void UpdateCredentials(const std::string& refreshToken);

    void OnWake() override;
    void OnStart() override;

private:
    Routine FinishSignIn(AppleSignInResponse answer, AppleSignInImplementation::SignInCallback callback);
    void Take(bool signedIn, const AppleCredentials& newCredentials);

    NotCloned<std::unique_ptr<AppleSignInImplementation>> implementation;  // from the first frame on
    bool isLoggedIn = false;
    AppleCredentials credentials;
};

}  // namespace Corvalen::AppleSignInFlowWrapper

using Corvalen::AppleSignInFlowWrapper::AppleSignInWrapper;
