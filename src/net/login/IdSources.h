#pragma once

#include <memory>

#include "engine/objects/Event.h"
#include "net/login/IdSourceNetwork.h"
#include "net/login/LoginDataPersistence.h"

namespace Orv_ServicesUtils {
class Timer;
}

/// Where the game's players come from.
namespace GolfZoLoginFlow::IdSources {

using Corvalen::ZOLoginFlow::IdSourceNetwork;

/// Everybody is a guest; a token of the server makes it always the same one.
class Guest final : public IdSourceNetwork {
public:
    explicit Guest(const Corvalen::ZOLoginFlow::LoginDataPersistence& persistence) : persistence(persistence) {}

    bool IsInitialized() const override { return persistence.IsInitialized(); }
    bool IsLoggedIn() const override { return true; }
    std::string AuthenticationToken() const override { return persistence.Data().GuestToken; }

private:
    const Corvalen::ZOLoginFlow::LoginDataPersistence& persistence;
};

/// Somebody else has the screen while the player signs in, so the connection's time limits rest. A sign-in that gives no answer is given up
/// after a few seconds in which the game itself had the screen; what it says later still counts for the next attempt.
class OutsideIdSource : public IdSourceNetwork {
public:
    OutsideIdSource();
    ~OutsideIdSource() override;
    void LogIn(std::function<void()> done) final;

protected:
    virtual void SignIn(std::function<void()> done) = 0;

private:
    struct Attempt;
    std::shared_ptr<Attempt> attempt;  // the latest one
};

class Facebook final : public OutsideIdSource {
public:
    static inline Event<> SignedIn, SignedOut;  // the player has, just now

    Facebook();
    bool IsInitialized() const override { return *isInitialized; }
    bool IsLoggedIn() const override;
    std::string AuthenticationToken() const override;
    void LogOut() override;

private:
    void SignIn(std::function<void()> done) override;

    std::shared_ptr<bool> isInitialized = std::make_shared<bool>(false);
};

class Apple final : public OutsideIdSource {
public:
    bool IsInitialized() const override;
    bool IsLoggedIn() const override;
    std::string AuthenticationToken() const override;
    void LogOut() override;
    void UpdateRefreshToken(const std::string& refreshToken) override;

private:
    void SignIn(std::function<void()> done) override;
};

}  // namespace GolfZoLoginFlow::IdSources
