#pragma once

#include <map>
#include <memory>

#include "engine/objects/Component.h"
#include "net/login/IdSourceNetwork.h"
#include "net/login/LoginDataPersistence.h"

namespace Corvalen::ZOLoginFlow {

/// Signs the player in, one login at a time. The game says which steps a login has, where identities come from and what is remembered.
class LoginFlow : public Component {
public:
    /// Null before the first scene and in tests of single features.
    static LoginFlow* Instance();

    bool ExecutionIsInProgress() const { return isInProgress; }
    LoginDataPersistence& Persistence() const { return **persistence; }
    /// Never signs in for an identity that the game doesn't know.
    IdSourceNetwork& GetLoginIdSourceNetwork(IdSource source) const;

    // A new login takes the place of one that runs.
    void StartLoginFlowWithLastUsedCredentials();
    void StartLoginFlow(IdSource source);
    virtual void Abort();
    /// A session has begun: the login is over, and what it brought is kept for the next one.
    void OnConnectionStarted(const std::string& authenticationToken, const std::string& alternateToken, const std::string& refreshToken);

    virtual void LogOut() { Persistence().OnLogOut(); }
    void OnHostChanged();
    void OnIncorrectLogin() { Persistence().OnIncorrectLogin(GetCurrentIdSource() == IdSource::Guest); }

    void OnWake() override;

protected:
    using IdSources = std::map<IdSource, std::unique_ptr<IdSourceNetwork>>;

    virtual std::unique_ptr<LoginDataPersistence> CreateLoginDataPersistence() = 0;
    virtual IdSources CreateLoginIdSources() = 0;
    /// Of the present session.
    virtual IdSource GetCurrentIdSource() const = 0;
    // Each fills the graph and returns its first step.
    virtual LoginFlowStep& CreateLastUsedCredentialLogin(LoginFlowGraph& login) = 0;
    virtual LoginFlowStep& CreateIdSourceLogin(LoginFlowGraph& login) = 0;

private:
    LoginFlowGraph& Renew();

    NotCloned<std::unique_ptr<LoginDataPersistence>> persistence;
    NotCloned<IdSources> loginIdSources;
    NotCloned<std::shared_ptr<LoginFlowGraph>> login;  // the latest; after a session start it may still wait for an answer
    bool isInProgress = false;
};

}  // namespace Corvalen::ZOLoginFlow
