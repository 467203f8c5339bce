#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "promotions/offers/OfferConfig.h"
#include "promotions/offers/PropertyValue.h"

class SceneObject;

// What the promotion engine asks of the game. As they stand here they are the answers of a game that has none.

namespace Corvalen::PromoSystem {

class Offer;
class PromotionComponent;

enum class ActionResult { Success, Delayed, Fail };

/// What an offer's buttons do.
class ActionDelegate {
public:
    virtual ~ActionDelegate() = default;
    virtual ActionResult RedirectToTarget(const std::string& /*target*/, Offer& /*offer*/) { return ActionResult::Fail; }
    /// Delayed: PromoManager::NotifyActionSuccess("Purchase", product, ...) follows.
    virtual ActionResult Purchase(const std::string& /*product*/) { return ActionResult::Fail; }
    virtual ActionResult OpenURL(const std::string& url);
    virtual ActionResult Dismiss() { return ActionResult::Success; }

    // By the names that campaigns use
    static bool Knows(std::string_view method);
    ActionResult Execute(std::string_view method, const std::string& parameter, Offer& offer);
};

/// What campaigns may know of the player.
class DataAccessDelegate {
public:
    virtual ~DataAccessDelegate() = default;
    /// Nothing for a property that isn't known.
    virtual PropertyValue Execute(int methodId, const std::vector<Json>& parameters) = 0;
    virtual bool Knows(int /*methodId*/) const { return true; }
};

/// Brings what the offers look like.
class DeliveryDelegate {
public:
    virtual ~DeliveryDelegate() = default;
    /// PromoManager::SetIsReady follows, once all of it is there. An offer whose layout can't be had never shows.
    virtual void RequestVisualAssets(OfferConfig& offer) = 0;
    /// The template of a layout, whose offer is ready; null when its pack has none.
    virtual SceneObject* LoadLayoutForOffer(const PromotionDisplayConfig& /*display*/) { return nullptr; }
    /// Every copy of the layout keeps this. While somebody has it, what the layout shows stays in memory until the session ends.
    virtual std::shared_ptr<const void> HoldLayout(const PromotionDisplayConfig& /*display*/) { return nullptr; }
    /// For a layout that shows something of another pack. Calls back once, when the pack is here or can't be had.
    virtual void LoadGameAsset(const std::string& /*pack*/, std::function<void()> /*answered*/) {}
    /// Nobody uses anything of the campaigns any more.
    virtual void UnloadAll() = 0;
};

/// When offers may come up by themselves.
class LayoutDelegate {
public:
    virtual ~LayoutDelegate() = default;
    /// As it stands here: one at a time of those that take turns, wherever they are.
    virtual bool CanShowPromotionDisplayForComponent(const PromotionComponent& component);
    /// What it sells can be had now. Others don't come up by themselves.
    virtual bool CanBeBought(const OfferConfig& /*offer*/) const { return true; }
    /// Null when none of that name is switched on.
    static PromotionComponent* GetActiveComponentWithName(std::string_view componentId, bool searchesAlsoComponentFamily = false);
};

/// Writes how long an offer still lasts.
class TimerDelegate {
public:
    virtual ~TimerDelegate() = default;
    /// At most so many units, the largest first. As it stands here: "01h 02m", and "1w 2d 05h" from a hundred hours on.
    virtual std::string GetTimeLeftString(int64_t seconds, int numberOfDateComponents) const;
};

/// Keeps the player's nights quiet.
class NotificationDelegate {
public:
    virtual ~NotificationDelegate() = default;
    // Hours of the local clock
    virtual int ProhibitedTimeSpanBegin() const { return 22; }
    virtual int ProhibitedTimeSpanEnd() const { return 7; }
    /// What is due in so many seconds waits for the end of the night.
    int64_t ForceDaytime(int64_t seconds) const;
};

/// Hears what players do with offers.
class AnalyticsDelegate {
public:
    virtual ~AnalyticsDelegate() = default;
    /// The second name is that of the remote switch for such events.
    virtual void PostHalvernEvent(const std::string& /*event*/, const std::string& /*switchedBy*/, const Json& /*values*/) {}
};

}  // namespace Corvalen::PromoSystem
