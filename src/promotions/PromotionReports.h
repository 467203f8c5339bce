#pragma once

#include <string>

#include "engine/data/Json.h"
#include "engine/objects/Event.h"

/// What others may want to count.
namespace PromotionReports {

/// An offer was seen, closed or used: "promo_startpagepopup_click" and what it was.
inline Event<const std::string&, const Json&> OfferEvent;
/// The player has got the prize of this promotion.
inline Event<const std::string&> PrizeRedeemed;
/// A rule wants this counted by those who look after advertising.
inline Event<const std::string&> AttributionEvent;

}  // namespace PromotionReports
