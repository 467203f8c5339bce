#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/device/Services.h"

/// Signing in with the identity that another platform's account gives. Most devices don't offer it.
class IdentityProvider : public OutsideService {
public:
    using StandIn = class IdentityProviderStandIn;

    struct Identity {
        int errorCode = 0;  // above 0: it failed
        std::string userId, email, firstName, familyName;
        std::string identityToken, authorizationCode;
        std::vector<int> scopes;
        int realUser = 0;  // 0 unsupported, 1 unknown, 2 likely
    };
    struct State {
        int errorCode = 0;
        std::string userId;
        bool signedIn = false;
    };

    virtual bool IsSupported() const = 0;
    virtual void GetState(std::string userId, std::function<void(State)> done) = 0;
    /// The user id is empty for somebody new.
    virtual void SignIn(std::string userId, std::function<void(Identity)> done) = 0;
    /// Called when the player takes the permission back outside the game.
    virtual void OnRevoked(std::function<void()> call) = 0;
};

class IdentityProviderStandIn final : public IdentityProvider {
public:
    using Interface = IdentityProvider;

    bool supported = false;
    bool signedIn = false;
    int errorCode = 0;
    std::string userId = "practice-identity", email = "robin@example.com", firstName = "Robin", familyName = "Green";
    std::string identityToken = "practice-identity-token", authorizationCode = "practice-code";
    float delay = 0;

    void Revoke();

    bool IsSupported() const override { return supported; }
    void GetState(std::string userId, std::function<void(State)> done) override;
    void SignIn(std::string userId, std::function<void(Identity)> done) override;
    void OnRevoked(std::function<void()> call) override { revoked = std::move(call); }

private:
    std::function<void()> revoked;
};
