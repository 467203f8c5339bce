/*
 * Plays an identity provider with one preset account, which a sign-in without error marks as
 * signed in.
 */
#include "engine/device/IdentityProvider.h"

void IdentityProviderStandIn::GetState(std::string asked, std::function<void(State)> done) {
    // An id other than the preset one is reported as signed out, even while the account is signed
    // in.
    Services::Tell(done, delay, State{errorCode, asked, signedIn && asked == userId});
}

void IdentityProviderStandIn::SignIn(std::string, std::function<void(Identity)> done) {
    Identity identity{errorCode, "", "", "", "", "", "", {}, 0};
    if (errorCode <= 0) {
        identity = {errorCode, userId, email, firstName, familyName, identityToken, authorizationCode, {0, 1}, 2};
        signedIn = true;
    }
    Services::Tell(done, delay, identity);
}

void IdentityProviderStandIn::Revoke() {
    signedIn = false;
    Services::Tell(revoked, 0);
}
