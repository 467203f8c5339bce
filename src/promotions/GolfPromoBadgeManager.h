#pragma once

#include <string>
#include <vector>

#include "menu/doors/Promotions.h"

/// What the shop's button says of offers: a new one first, then their number, and nothing more once the player has started the game a few
/// times since he saw them. Kept for the device.
class GolfPromoBadgeManager {
public:
    using State = IPromotions::ShopBadge::State;

    /// A badge of offers that have ended meanwhile counts as none.
    GolfPromoBadgeManager();

    Event<> Changed;

    State GetState() const { return state; }
    bool EnteredInShop() const { return enteredInShop; }

    void OnSessionState();
    /// The player sees the offers in the shop.
    void OnShopEnter();
    void OnPromoActivation(const std::string& promoId);
    void OnPromoDeactivation(const std::string& promoId);
    /// Another player.
    void OnPromoSystemReset();

private:
    static int MaxMiniBadgeActivations();
    void SetState(State next);
    void SetSessionCount(int count);
    void SaveActivePromos() const;

    State state = State::Inactive;
    bool enteredInShop = false;           // in this session
    int redNotificationSessionCount = 0;  // sessions that began with the small badge
    int redNotificationMaxNum = 5;
    std::vector<std::string> activePromos;  // that raised it
};
