#include "net/login/AppleSignInImplementation.h"

#include <utility>

#include "engine/data/Log.h"
#include "engine/objects/Ref.h"

namespace Corvalen::AppleSignInFlowWrapper {

using Self = Ref<DeviceAppleSignInImplementation>;
static IdentityProvider& Device() {
    return Services::Get<IdentityProvider>();
}

DeviceAppleSignInImplementation::DeviceAppleSignInImplementation(std::function<void()> onCredentialsRevoked)
    : currentUserId(AppleSignInPersistence::LoadCurrentUserId()) {
    Device().OnRevoked([self = Self(this), revoked = std::move(onCredentialsRevoked)] {
        if (self && self->CurrentCredentials().AreValid()) revoked();
    });
}

AppleCredentials& DeviceAppleSignInImplementation::CredentialsOf(const std::string& userId) {
    AppleCredentials& credentials = credentialsCache[userId];
    if (!credentials.AreValid() && !userId.empty()) credentials = AppleSignInPersistence::LoadCredentials(userId);
    return credentials;
}

AppleCredentials& DeviceAppleSignInImplementation::CurrentCredentials() {
    return CredentialsOf(currentUserId);
}

void DeviceAppleSignInImplementation::GetSignInStatus(StatusCallback callback) {
    if (getStatusCallback) {
        Log::Error("Apple Sign In - Trying to retrieving sign-in status while a previous operation is sill in progress.");
        return callback({});
    }
    if (!CurrentCredentials().AreValid()) return callback({});
    getStatusCallback = std::move(callback);
    Device().GetState(currentUserId, [self = Self(this)](const IdentityProvider::State& state) {
        if (self) self->OnGetSignInState(state);
    });
}

void DeviceAppleSignInImplementation::OnGetSignInState(const IdentityProvider::State& state) {
    AppleSignInStatusResponse answer;
    if (state.errorCode <= 0 && state.signedIn) answer = {.IsSignedIn = true, .Credentials = CredentialsOf(state.userId)};
    if (const StatusCallback callback = std::exchange(getStatusCallback, {})) callback(answer);
}

void DeviceAppleSignInImplementation::SignIn(SignInCallback callback) {
    if (signInCallback) {
        Log::Error("Apple Sign In - Trying to signing in while a previous Sign In operation is sill in progress.");
        return callback({});
    }
    signInCallback = std::move(callback);
    GetSignInStatus([this](const AppleSignInStatusResponse& status) {
        if (status.IsSignedIn && !status.Credentials.RefreshToken.empty())
            return std::exchange(signInCallback, {})({.IsSuccessful = true, .Credentials = status.Credentials});
        const std::string known = status.IsSignedIn ? status.Credentials.UserId : "";
        Device().SignIn(known, [self = Self(this)](const IdentityProvider::Identity& identity) {
            if (self) self->OnSignIn(identity);
        });
    });
}

void DeviceAppleSignInImplementation::OnSignIn(const IdentityProvider::Identity& identity) {
    constexpr int likelyReal = 2;
    AppleSignInResponse answer;
    if (identity.errorCode <= 0) {
        AppleCredentials& signedIn = answer.Credentials;
        signedIn.Email = identity.email;
        signedIn.FirstName = identity.firstName;
        signedIn.FamilyName = identity.familyName;
        signedIn.UserId = identity.userId;
        for (const int scope : identity.scopes) signedIn.AuthorizedScopes.insert(static_cast<AuthorizationScope>(scope));
        signedIn.IdentityToken = identity.identityToken;
        signedIn.AuthorizationCode = identity.authorizationCode;
        signedIn.IsRealUser = identity.realUser == likelyReal;
        answer.IsSuccessful = true;

        AppleCredentials& known = CredentialsOf(signedIn.UserId);
        known.UpdateFrom(signedIn);
        if (known.AreValid()) {
            currentUserId = known.UserId;
            AppleSignInPersistence::SaveCredentials(known);
            AppleSignInPersistence::SaveCurrentUserId(known.UserId);
        }
    }
    if (const SignInCallback callback = std::exchange(signInCallback, {})) callback(answer);
}

void DeviceAppleSignInImplementation::UpdateCredentials(const AppleCredentials& credentials) {
    if (!credentials.AreValid()) return;
    AppleCredentials& known = CredentialsOf(credentials.UserId);
    known.UpdateFrom(credentials);
    AppleSignInPersistence::SaveCredentials(known);
}

void DeviceAppleSignInImplementation::SignOut() {
    currentUserId.clear();
    AppleSignInPersistence::ClearCurrentUserId();
}

}  // namespace Corvalen::AppleSignInFlowWrapper
