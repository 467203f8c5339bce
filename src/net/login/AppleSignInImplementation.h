#pragma once

#include <functional>
#include <map>
#include <memory>

#include "engine/device/IdentityProvider.h"
#include "engine/objects/Tracked.h"
#include "net/login/AppleCredentials.h"

namespace Corvalen::AppleSignInFlowWrapper {

struct AppleSignInResponse {
    bool IsSuccessful = false;
    AppleCredentials Credentials;
};
struct AppleSignInStatusResponse {
    bool IsSignedIn = false;
    AppleCredentials Credentials;
};

/// How a device signs in with Apple. This one can't.
class AppleSignInImplementation {
public:
    using SignInCallback = std::function<void(const AppleSignInResponse&)>;
    using StatusCallback = std::function<void(const AppleSignInStatusResponse&)>;

    virtual ~AppleSignInImplementation() = default;
    virtual bool IsSupported() const { return false; }
    virtual void SignIn(SignInCallback callback) { callback({}); }
    virtual void SignOut() {}
    virtual void GetSignInStatus(StatusCallback callback) { callback({}); }
    virtual void UpdateCredentials(const AppleCredentials& /*credentials*/) {}
};

/// On devices that offer it. One sign-in and one question about the state at a time; a second one is refused.
class DeviceAppleSignInImplementation final : public AppleSignInImplementation, public Tracked {
public:
    /// The player may take the permission back outside the game.
    explicit DeviceAppleSignInImplementation(std::function<void()> onCredentialsRevoked);

    bool IsSupported() const override { return true; }
    void SignIn(SignInCallback callback) override;
    void SignOut() override;
    void GetSignInStatus(StatusCallback callback) override;
    void UpdateCredentials(const AppleCredentials& credentials) override;

private:
    void OnSignIn(const IdentityProvider::Identity& identity);
    void OnGetSignInState(const IdentityProvider::State& state);
    AppleCredentials& CurrentCredentials();
    /// From the cache, or else from the settings.
    AppleCredentials& CredentialsOf(const std::string& userId);

    std::string currentUserId;
    std::map<std::string, AppleCredentials> credentialsCache;  // by user id
    SignInCallback signInCallback;
    StatusCallback getStatusCallback;
};

}  // namespace Corvalen::AppleSignInFlowWrapper
