#pragma once

#include <functional>
#include <string>
#include <vector>

#include "net/login/LoginFlowStep.h"

namespace Corvalen::ZOLoginFlow {

/// What a device remembers of the last login. Holds secrets: no text or log line is ever made from it.
struct PersistedData {
    IdSource LastUsedIdSource = IdSource::None;
    std::string GuestToken, AlternateToken;
};

/// Keeps the login data from one start to the next; the game says where.
class LoginDataPersistence {
public:
    virtual ~LoginDataPersistence() = default;

    /// Loads the data, at once or as soon as the store is ready.
    void Initialize();
    bool IsInitialized() const { return isInitialized; }
    const PersistedData& Data() const { return data; }
    /// Called once, when the data are there. The latest registration comes first.
    void WhenReady(std::function<void()> listener) { listeners.push_back(std::move(listener)); }

    /// A session has begun, or is being asked for. Empty tokens replace nothing.
    void SaveSessionData(IdSource idSource, const std::string& authenticationToken, const std::string& alternateToken = {});
    void UpdateAlternateToken(const std::string& token);
    void ClearGuestToken();
    void OnLogOut();
    /// Another server knows none of the accounts.
    void OnHostChanged();
    /// The server refused what was kept.
    void OnIncorrectLogin(bool isGuest);

protected:
    /// Calls back once the store can be read: inside the call when it can already.
    virtual void RegisterToImplementationReady(std::function<void()> ready) = 0;
    virtual PersistedData LoadPersistedData() = 0;
    virtual void SaveLastUsedIdSource(IdSource idSource) = 0;
    virtual void SaveGuestToken(const std::string& token) = 0;
    virtual void SaveAlternateToken(const std::string& token) = 0;
    virtual void DeleteLastUsedIdSource() = 0;
    virtual void DeleteGuestToken() = 0;
    virtual void DeleteFacebookToken() = 0;
    virtual void DeleteAlternateToken() = 0;
    /// Makes the changes last.
    virtual void CommitSave() = 0;

private:
    PersistedData data;
    bool isInitialized = false;
    std::vector<std::function<void()>> listeners;
};

}  // namespace Corvalen::ZOLoginFlow
