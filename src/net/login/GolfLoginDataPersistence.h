#pragma once

#include "net/login/LoginDataPersistence.h"

namespace GolfZoLoginFlow {

/// The login data in the player's settings; tokens are sealed.
class GolfLoginDataPersistence final : public Corvalen::ZOLoginFlow::LoginDataPersistence {
public:
    /// What the player wanted last: to be logged out stays so after a restart.
    static bool LastChoiceWasToBeLoggedOut();
    static void SaveWhetherUserChoseToBeLoggedOut(bool choice);

private:
    using IdSource = Corvalen::ZOLoginFlow::IdSource;

    void RegisterToImplementationReady(std::function<void()> ready) override { ready(); }
    Corvalen::ZOLoginFlow::PersistedData LoadPersistedData() override;
    void SaveLastUsedIdSource(IdSource idSource) override;
    void SaveGuestToken(const std::string& token) override;
    void SaveAlternateToken(const std::string& token) override;
    void DeleteLastUsedIdSource() override;
    void DeleteGuestToken() override;
    void DeleteFacebookToken() override;
    void DeleteAlternateToken() override;
    void CommitSave() override;
};

}  // namespace GolfZoLoginFlow
