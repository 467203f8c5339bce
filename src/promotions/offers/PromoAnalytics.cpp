#include "promotions/offers/PromoAnalytics.h"

#include <array>

#include "engine/data/Utf8.h"

namespace Corvalen::PromoSystem::PromoAnalytics {

static std::string NameOf(DisplayGenerationType type) {
    return std::array{"auto", "manual", "cycle"}.at(static_cast<size_t>(type));
}
static std::string NameOf(InteractionType type) {
    return std::array{"action", "close", "cycle"}.at(static_cast<size_t>(type));
}
static std::string NameOf(const std::string& method) {
    for (const auto& [name, type] :
         {std::pair{"RedirectToTarget", "redirect"}, {"Purchase", "purchase"}, {"OpenURL", "url"}, {"Dismiss", "dismiss"}})
        if (method == name) return type;
    return method;
}

static Json Describe(const Shown& shown) {
    return Json::Object({{"offer_id", shown.offer.offerId},
                         {"family_id", shown.offer.familyId},
                         {"sub_family_id", shown.offer.subFamilyId},
                         {"generation_type", NameOf(shown.generation)}});
}

static void Post(AnalyticsDelegate& game, const Shown& shown, const std::string& type, const Json& values) {
    const std::string event = Utf8::Lower(::Name(shown.place)) + "_" + type;
    game.PostHalvernEvent("promo_" + event, "krhalvern_" + event + "_event_enabled", values);
}

void SendImpressionEvent(AnalyticsDelegate& game, const Shown& shown) {
    Post(game, shown, "impression", Describe(shown));
}

void SendClickEvent(AnalyticsDelegate& game, const Shown& shown, InteractionType interaction) {
    Json values = Describe(shown);
    values.Set("interaction_type", NameOf(interaction));
    Post(game, shown, "click", values);
}

void SendActionEvent(AnalyticsDelegate& game, const Shown& shown, const ActionConfig& action) {
    Json values = Describe(shown);
    values.Set("action_id", action.ActionId);
    values.Set("action_type", NameOf(action.MethodName));
    values.Set("action_target", action.Parameter);
    values.Set("interaction_type", NameOf(InteractionType::Action));
    Post(game, shown, "click", values);
}

}  // namespace Corvalen::PromoSystem::PromoAnalytics
