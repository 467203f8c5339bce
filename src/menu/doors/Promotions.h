#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"

/// Offers.
class IPromotions {
public:
    struct ShopBadge {
        enum State { Inactive, FullBadge, MiniBadge, NoBadge };
        State state = Inactive;
        int activePromotions = 0;
        bool hasEnteredShop = false;  // the player has seen the offers
        std::string shopSection;      // that the full badge leads to: "Pom", "Promo" or none
    };
    virtual ~IPromotions() = default;
    virtual ShopBadge GetShopBadge() const = 0;
    Event<> ShopBadgeChanged;
    virtual bool IsOfferActive(const std::string& offer) const = 0;
    /// An offer waits for the place over the home page.
    virtual bool WantsStartPagePopup() const = 0;
    /// What the lobby's button shows: the name of a layout. Empty for nothing.
    virtual std::string LobbyButtonLayout() const = 0;
    Event<> LobbyButtonChanged;

    /// The player can't pay the next match. True when an offer is on the screen now; otherwise the shop helps.
    virtual bool OfferCoins() { return false; }
    /// The box of the prize promotion is being opened. Its contents come like those of any box.
    virtual void ClaimFinalPrize() {}

    /// An offer stands in the shop's section "Promo".
    virtual bool HasShopOffer() const { return false; }
    /// What the shop sells in place of this product while an offer wants it so; nothing for most.
    virtual std::optional<std::string> TryGetReplacementProduct(const std::string& /*product*/) const { return {}; }
    /// The prize promotion that runs, which has the section "Pom"; empty for none.
    virtual std::string PrizePromotion() const { return {}; }

    /// All campaigns are there, or can't be had. Daily deals wait for it, and step back for offers with a bubble.
    virtual bool AreLoaded() const { return true; }
    virtual std::vector<std::string> ActiveAndWithBubbleOffers() const { return {}; }
    Event<const std::string&> OfferWithBubbleBegan, OfferEnded;
};
