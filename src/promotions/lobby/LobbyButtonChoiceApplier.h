#pragma once

#include <string>
#include <vector>

#include "promotions/lobby/LobbyButtonPersistence.h"

namespace Orv_LobbyButton {

/// An offer that may stand behind the button of the home page.
struct LobbyButtonPromo {
    std::string promoId;
    int priority = 0;
    int64_t remainingTime = 0;        // seconds
    std::string applicationBundleId;  // of the game that it is about; may be empty
    bool isOneTimeOnly = false, shouldExist = false;

    bool IsInstalled() const;
};

/// One election: one that the player hasn't seen, else the one that was shown longest ago; after each the button rests for some sessions.
/// Another game that is installed needs no button.
class LobbyButtonChoiceApplier {
public:
    /// The id of one of them, which stand in the order in which they came; empty for none.
    static std::string Choose(const std::vector<LobbyButtonPromo>& promos, const LobbyButtonPersistence& persistence);

private:
    LobbyButtonChoiceApplier(const std::vector<LobbyButtonPromo>& promos, const LobbyButtonPersistence& persistence)
        : promos(promos), persistence(persistence) {}

    bool CurrentPromoHasBeenInstalled() const;
    bool DidHavePromoForTooManySessions() const;
    bool DidRestForEnoughSessionsWithoutPromo() const;
    std::string ChosePromoAccordingToRules() const;

    const std::vector<LobbyButtonPromo>& promos;
    const LobbyButtonPersistence& persistence;
};

}  // namespace Orv_LobbyButton
