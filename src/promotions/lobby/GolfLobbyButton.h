#pragma once

#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "promotions/lobby/LobbyButtonChoiceApplier.h"
#include "promotions/offers/OfferConfig.h"

/// Which offer the button of the home page shows, chosen once a session. It waits until all offers that the sheet expects are ready, then
/// ends them and starts the chosen one again.
class GolfLobbyButton {
public:
    using OfferConfig = Corvalen::PromoSystem::OfferConfig;

    Event<> Changed;

    static bool IsEnabledByConfig();
    static bool IsLobbyButtonPromo(const std::string& promoId);
    static bool IsLobbyButtonPromo(const OfferConfig& offer);
    /// Empty for none.
    const std::string& CurrentPromoId() const { return currentPromo.promoId; }

    void OnSessionStateReceived(const std::string& userId);
    void OnPromoSystemReset();
    void TryPromoElection();
    /// It is ready to be shown.
    void OnOfferActivated(const OfferConfig& offer);
    void OnPromoDeactivated(const OfferConfig& offer);
    /// The player may have installed that game meanwhile.
    void RemoveCurrentPromoIfInstalled();

private:
    using LobbyButtonPromo = Orv_LobbyButton::LobbyButtonPromo;

    void MergeJustBornToAlivePromos(const OfferConfig& offer);
    bool AreAllPromosReady() const;
    void OnPromoChosen(const std::string& chosenPromoId);
    void DeactivateCurrentPromo();

    Orv_LobbyButton::LobbyButtonPersistence persistence;
    std::vector<LobbyButtonPromo> alivePromos;  // in the order in which they came
    LobbyButtonPromo currentPromo;              // without an id when there is none
    bool didChooseInCurrentSession = false;
};
