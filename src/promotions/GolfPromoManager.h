#pragma once

#include <memory>
#include <optional>

#include "core/scene/Manager.h"
#include "menu/doors/Promotions.h"
#include "promotions/GolfPromoBadgeManager.h"
#include "promotions/lobby/GolfLobbyButton.h"
#include "promotions/offers/PromoManager.h"
#include "promotions/prize/GolfPom.h"

class GolfDeliveryDelegate;

/// Runs the promotion engine for the game: a new one for each session, which plays the campaigns that the content server has. Tells it what
/// happens in the game, and the rest of the game what offers there are.
class GolfPromoManager final : public Manager<GolfPromoManager>, public IPromotions {
public:
    using OfferConfig = Corvalen::PromoSystem::OfferConfig;

    int LastNotAffordableTierId = 0;  // campaigns ask for it

    // A session
    /// Before the player is another one: what is known of the old one's offers is kept for him.
    void SaveAllDataAndCleanUp() { engine->reset(); }
    void OnSessionState();
    void ResetPromotionsAndBadgesState(bool userChanged, bool isFirstLogin);
    /// The game may not come back.
    void SavePromoData();

    GolfPom& Pom() { return pom; }
    GolfLobbyButton& LobbyButton() { return lobbyButton; }
    void OnShopEnter() { badge->OnShopEnter(); }

    int TotalActiveAndWithBubbleOffers() const;
    /// The shop's badge counts it.
    static bool IsNewDeal(const std::string& promoId);

    // For rooms below
    ShopBadge GetShopBadge() const override;
    bool IsOfferActive(const std::string& offer) const override;
    bool WantsStartPagePopup() const override;
    std::string LobbyButtonLayout() const override;
    bool OfferCoins() override;
    void ClaimFinalPrize() override { pom.ClaimFinalPrize(); }
    bool HasShopOffer() const override;
    std::optional<std::string> TryGetReplacementProduct(const std::string& product) const override;
    std::string PrizePromotion() const override { return pom.ExistsActivePromo() ? pom.activePromo->promoId : ""; }
    bool AreLoaded() const override;
    std::vector<std::string> ActiveAndWithBubbleOffers() const override;

    void OnWake() override;
    void OnFrame() override;
    void OnPause(bool paused) override;
    void OnQuit() override;
    void OnDestroy() override;

private:
    Corvalen::PromoSystem::PromoManager* Engine() const { return engine->get(); }
    void CreatePromoSystem();
    Routine UnloadLayouts();
    /// What it shows is there.
    void OnOfferActivated(OfferConfig& offer);
    void OnOfferSetStateActive(OfferConfig& offer);
    void OnOfferDeactivated(OfferConfig& offer);
    static void RefreshShop(const OfferConfig& offer);
    void OnPurchaseSettled(const std::string& product, bool isBought);
    void OnLevelUp();
    void OnShopShown();

    NotCloned<std::unique_ptr<Corvalen::PromoSystem::PromoManager>> engine;  // none before the first session
    GolfDeliveryDelegate* delivery = nullptr;                                // the engine's
    RoutineHandle unloading;
    std::optional<GolfPromoBadgeManager> badge;  // from the first moment on
    GolfLobbyButton lobbyButton;
    GolfPom pom;
    double startedAt = 0;  // the session, on the real clock
    bool areEventsHeld = false;
};
