#pragma once

#include <optional>
#include <string>
#include <vector>

#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "engine/objects/Event.h"
#include "promotions/offers/OfferConfig.h"

/// The prize promotion: "own all of these, and a box is yours". The sheets know the products and the prize; an offer of the same name
/// tells when it runs, and sells the products. It stays for some sessions after the prize, then it is over.
class GolfPom {
public:
    using PomPromotion = Orv_Pom::PomPromotion;
    using PomPromoItem = Orv_Pom::PomPromoItem;

    std::optional<PomPromotion> activePromo;
    Event<> OnPomPurchaseCollcted;  // who hears it opens the boxes that came with it, see BoxesManager
    Event<> OnPomDeactivated;

    bool ExistsActivePromo() const { return activePromo.has_value(); }
    static int NumOwnedItems(const PomPromoItem& item);
    static bool OwnsAllRequired(const PomPromoItem& item) { return NumOwnedItems(item) >= item.numRequiredItems; }
    int OwnCards() const;  // products that the player has enough of
    /// The player has the prize.
    bool HasBeenUnlocked() const;
    bool IsElegibleForFinalPrize() const;

    /// With each start of the game.
    void OnNewRun();
    void OnPromoSystemReset();
    void OnPomActivated(const Corvalen::PromoSystem::OfferConfig& offer);
    void OnPromoDeactivated(const std::string& promoId);

    /// The player has taken what he bought in an offer.
    void OnPurchaseCollected();
    /// The box is open: asks for what is in it.
    void ClaimFinalPrize();

private:
    static void SetSessionsWithClaimedPrize(int count);
    void EvaluatePromoShutDown();
};
