#pragma once

#include <functional>
#include <string>

namespace Corvalen::ZOLoginFlow {

/// Where an identity comes from. This one never signs anybody in: it stands for those that the game doesn't know.
class IdSourceNetwork {
public:
    virtual ~IdSourceNetwork() = default;

    virtual bool IsInitialized() const { return true; }
    virtual bool IsLoggedIn() const { return false; }
    virtual std::string AuthenticationToken() const { return {}; }
    /// Calls back once, when the attempt has ended; IsLoggedIn tells how.
    virtual void LogIn(std::function<void()> done) { done(); }
    virtual void LogOut() {}
    virtual void UpdateRefreshToken(const std::string& /*refreshToken*/) {}
};

}  // namespace Corvalen::ZOLoginFlow
