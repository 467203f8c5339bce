#pragma once

#include <optional>
#include <string>
#include <vector>

#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "engine/objects/Event.h"
#include "promotions/offers/OfferConfig.h"

namespace golf {
struct item_won;
}

namespace Orv_Pom {

/// Starts of the game since the player got the prize. Kept for the device.
class PomPersistence {
public:
    static int NumSessionsCounterWithClaimedPrize();
    static void OnNewSession() { Set(NumSessionsCounterWithClaimedPrize() + 1); }
    static void Reset() { Set(0); }

private:
    static void Set(int count);
};

}  // namespace Orv_Pom

/// The prize promotion: "own all of these, and a box is yours". The sheets know the products and the prize; an offer of the same name
/// tells when it runs, and sells the products. It stays for some sessions after the prize, then it is over.
class GolfPom {
public:
    using PomPromotion = Orv_Pom::PomPromotion;
    using PomPromoItem = Orv_Pom::PomPromoItem;

    std::optional<PomPromotion> activePromo;
    Event<> OnPomPurchaseCollcted;  // who hears it opens the boxes that came with it, see BoxesManager
    Event<> OnPomDeactivated;

    static bool IsPomEnabled();
    static int NumMaxSessionsWithClaimedPrize();

    bool ExistsActivePromo() const { return activePromo.has_value(); }
    int GetNumAvailablePromoItems() const { return activePromo ? static_cast<int>(activePromo->items.size()) : 0; }
    std::string GetPrizeBagCategory() const { return activePromo ? activePromo->bagCategory : ""; }
    static int NumOwnedItems(const PomPromoItem& item);
    static bool OwnsAllRequired(const PomPromoItem& item) { return NumOwnedItems(item) >= item.numRequiredItems; }
    int OwnCards() const;  // products that the player has enough of
    /// The player has the prize.
    bool HasBeenUnlocked() const;
    bool IsElegibleForFinalPrize() const;

    static void ResetSessionsCounterWithClaimedPrize() { Orv_Pom::PomPersistence::Reset(); }
    void OnPromoSystemReset();
    void OnPomActivated(const Corvalen::PromoSystem::OfferConfig& offer);
    void OnPromoDeactivated(const std::string& promoId);

    /// The player has taken what he bought in an offer.
    void OnPomPurchaseCollectedHandler();
    /// The box is open: asks for what is in it.
    void ClaimFinalPrize();

private:
    void EvaluatePromoShutDown();
    void OnPrizesReceived(const std::vector<golf::item_won>& items) const;
};
