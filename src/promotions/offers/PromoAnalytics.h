#pragma once

#include "promotions/offers/PromoDelegates.h"

/// How analytics names what players see of offers and do with them.
namespace Corvalen::PromoSystem::PromoAnalytics {

enum class InteractionType { Action, Close, Cycle };
/// How it came up: by itself, because the player asked, or in its turn.
enum class DisplayGenerationType { Auto, Manual, Cycle };

/// Something of an offer that is on the screen.
struct Shown {
    const OfferConfig& offer;
    DisplayType place;
    DisplayGenerationType generation;
};

void SendImpressionEvent(AnalyticsDelegate& game, const Shown& shown);
void SendClickEvent(AnalyticsDelegate& game, const Shown& shown, InteractionType interaction);
void SendActionEvent(AnalyticsDelegate& game, const Shown& shown, const ActionConfig& action);

}  // namespace Corvalen::PromoSystem::PromoAnalytics
