#include "promotions/offers/PromoAnalytics.h"

#include <array>

#include "engine/data/Utf8.h"

namespace Corvalen::PromoSystem::PromoAnalytics {

static std::string GetDisplayGenerationType(DisplayGenerationType type) {
    return std::array{"auto", "manual", "cycle"}.at(static_cast<size_t>(type));
}
static std::string GetDisplayInteractionType(InteractionType type) {
    return std::array{"action", "close", "cycle"}.at(static_cast<size_t>(type));
}
static std::string MapActionTypeName(const std::string& method) {
    for (const auto& [name, type] :
         {std::pair{"RedirectToTarget", "redirect"}, {"Purchase", "purchase"}, {"OpenURL", "url"}, {"Dismiss", "dismiss"}})
        if (method == name) return type;
    return method;
}

static Json GenerateImpressionEventData(const Shown& shown) {
    return Json::Object({{"offer_id", shown.offer.offerId},
                         {"family_id", shown.offer.familyId},
                         {"sub_family_id", shown.offer.subFamilyId},
                         {"generation_type", GetDisplayGenerationType(shown.generation)}});
}

static void Post(AnalyticsDelegate& game, const Shown& shown, const std::string& type, const Json& values) {
    const std::string event = Utf8::Lower(::Name(shown.place)) + "_" + type;
    game.PostHalvernEvent("promo_" + event, "krhalvern_" + event + "_event_enabled", values);
}

void SendImpressionEvent(AnalyticsDelegate& game, const Shown& shown) {
    Post(game, shown, "impression", GenerateImpressionEventData(shown));
}

void SendClickEvent(AnalyticsDelegate& game, const Shown& shown, InteractionType interaction) {
    Json values = GenerateImpressionEventData(shown);
    values.Set("interaction_type", GetDisplayInteractionType(interaction));
    Post(game, shown, "click", values);
}

void SendActionEvent(AnalyticsDelegate& game, const Shown& shown, const ActionConfig& action) {
    Json values = GenerateImpressionEventData(shown);
    values.Set("action_id", action.ActionId);
    values.Set("action_type", MapActionTypeName(action.MethodName));
    values.Set("action_target", action.Parameter);
    values.Set("interaction_type", GetDisplayInteractionType(InteractionType::Action));
    Post(game, shown, "click", values);
}

}  // namespace Corvalen::PromoSystem::PromoAnalytics
