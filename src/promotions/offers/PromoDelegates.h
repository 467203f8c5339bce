#pragma once

#include <string>
#include <variant>
#include <vector>

#include "engine/data/Dates.h"
#include "engine/data/Json.h"
#include "promotions/offers/OfferConfig.h"

// What the promotion engine asks of the game. As they stand here they are the answers of a game that has none.

namespace Corvalen::PromoSystem {

class Offer;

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
};

using PropertyValue = std::variant<std::monostate, bool, int, float, std::string, DateTime>;

/// What campaigns may know of the player.
class DataAccessDelegate {
public:
    virtual ~DataAccessDelegate() = default;
    /// Nothing for a property that isn't known.
    virtual PropertyValue Execute(int methodId, const std::vector<Json>& parameters) = 0;
};

/// Brings what the offers look like.
class DeliveryDelegate {
public:
    virtual ~DeliveryDelegate() = default;
    /// PromoManager::SetIsReady follows, once all of it is there. An offer whose layout can't be had never shows.
    virtual void RequestVisualAssets(OfferConfig& offer) = 0;
    /// Nobody uses anything of the campaigns any more.
    virtual void UnloadAll() = 0;
};

}  // namespace Corvalen::PromoSystem
