#pragma once

#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "promotions/lobby/LobbyButtonPersistence.h"
#include "promotions/offers/OfferConfig.h"

/// Chooses once a session which offer the button of the home page shows: one that the player hasn't seen, else the one that was shown
/// longest ago; after each it rests for some sessions. Another game that is installed needs no button. It waits until all offers that the
/// sheet expects are ready, then ends them and starts the chosen one again.
class GolfLobbyButton {
public:
    Event<> Changed;

    /// Empty for none.
    const std::string& CurrentPromoId() const { return currentPromoId; }
    static bool IsLobbyButtonPromo(const std::string& promoId);

    void OnSessionState(const std::string& userId);
    void TryPromoElection();
    /// It is ready to be shown.
    void OnOfferActivated(const Corvalen::PromoSystem::OfferConfig& offer);
    void OnPromoDeactivated(const Corvalen::PromoSystem::OfferConfig& offer);
    /// The player may have installed that game meanwhile.
    void RemoveCurrentPromoIfInstalled();

private:
    struct LobbyButtonPromo {
        std::string promoId;
        int priority = 0;
        int64_t remainingTime = 0;  // seconds
    };

    static bool IsLobbyButtonPromo(const Corvalen::PromoSystem::OfferConfig& offer);
    static bool IsInstalled(const std::string& promoId);
    static bool ShouldExist(const std::string& promoId);
    bool AreAllPromosReady() const;
    bool RestsNow() const;
    std::string ChoosePromo() const;
    void OnPromoChosen(const std::string& promoId);
    void SetCurrent(const std::string& promoId);

    LobbyButtonPersistence persistence;
    std::vector<LobbyButtonPromo> alivePromos;  // in the order in which they came
    std::string currentPromoId;
    bool didChooseInCurrentSession = false;
};
