#include "engine/device/IdentityProvider.h"

#include "engine/objects/TypeInfo.h"

REGISTER(IdentityProviderStandIn) {
    Field("supported", &IdentityProviderStandIn::supported);
    Field("signedIn", &IdentityProviderStandIn::signedIn);
    Field("errorCode", &IdentityProviderStandIn::errorCode);
    Field("userId", &IdentityProviderStandIn::userId);
    Field("email", &IdentityProviderStandIn::email);
    Field("firstName", &IdentityProviderStandIn::firstName);
    Field("familyName", &IdentityProviderStandIn::familyName);
    Field("identityToken", &IdentityProviderStandIn::identityToken);
    Field("authorizationCode", &IdentityProviderStandIn::authorizationCode);
    Field("delay", &IdentityProviderStandIn::delay);
}

std::unique_ptr<IdentityProvider> IdentityProvider::MakeStandIn() {
    return std::make_unique<IdentityProviderStandIn>();
}

void IdentityProviderStandIn::GetState(std::string asked, std::function<void(State)> done) {
    Services::Answer(
        [answer = State{errorCode, asked, signedIn && asked == userId}, done = std::move(done)] {
            if (done) done(answer);
        },
        delay);
}

void IdentityProviderStandIn::SignIn(std::string, std::function<void(Identity)> done) {
    Identity identity{errorCode, "", "", "", "", "", "", {}, 0};
    if (errorCode <= 0) {
        identity = {errorCode, userId, email, firstName, familyName, identityToken, authorizationCode, {0, 1}, 2};
        signedIn = true;
    }
    Services::Answer(
        [identity = std::move(identity), done = std::move(done)] {
            if (done) done(identity);
        },
        delay);
}

void IdentityProviderStandIn::Revoke() {
    signedIn = false;
    if (revoked) Services::Answer(revoked);
}
