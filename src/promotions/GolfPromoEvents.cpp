#include "promotions/GolfPromoEvents.h"

#include "config/player/PlayerData.h"
#include "menu/doors/Purchases.h"
#include "promotions/offers/PromoManager.h"

namespace GolfPromoEvents {

static void Publish(std::string event, const std::string& value = {}) {
    if (const size_t mark = event.find('$'); mark != std::string::npos) event.replace(mark, 1, value);
    if (auto* engine = Corvalen::PromoSystem::PromoManager::Instance()) engine->Publish(event);
}

void TriggerSessionStateEvents() {
    Publish(EVENT_SESSION_STARTED);
    Publish(EVENT_USER_LOGGED_IN);
    const auto realm = PlayerData::Instance()->LoginData.realm;
    if (realm == golf::create_session::facebook) Publish(EVENT_USER_LOGGED_IN_AS_FACEBOOK);
    if (realm == golf::create_session::guest) Publish(EVENT_USER_LOGGED_IN_AS_GUEST);
    Publish(RoomAbove<IPurchases>()->HasPaid() ? EVENT_IS_PAYING_USER : EVENT_IS_NONPAYING_USER);
}

void TriggerLevelUpEvents() {
    const int level = PlayerData::Instance()->ActivityDetails->Level();
    Publish(EVENT_PLAYER_LEVEL_UP);
    Publish(EVENT_PLAYER_LEVEL_UP_NUMBER, std::to_string(level));
    Publish(level % 2 == 1 ? EVENT_PLAYER_ODD_LEVEL_UP : EVENT_PLAYER_EVEN_LEVEL_UP);
}

void TriggerShopEnterEvent() {
    Publish(EVENT_GENERIC_ENTER_SHOP);
}
void TriggerStartEvent(const std::string& promoId) {
    Publish(EVENT_SPECIFIC_ACTIVATE_PROMO, promoId);
}
void TriggerKillEvent(const std::string& promoId) {
    Publish(EVENT_SPECIFIC_KILL_PROMO, promoId);
}
static constexpr const char *killTierPromos = "KILL_ALL_TIER_PROMOS", *pomActivation = "POM_PROMO_ACTIVATION_EVENT";
void TriggerPomEventsToSuppressOtherPromos() {
    Publish(killTierPromos);
    Publish(pomActivation);
}
void TriggerLobbyButtonsResetEvent() {
    Publish(EVENT_LOBBY_BUTTONS_RESET);
}

bool IsKnown(std::string_view event, const std::function<bool(std::string_view)>& isOffer) {
    for (std::string_view ending : {EVENT_SPECIFIC_ACTIVATE_PROMO, EVENT_SPECIFIC_KILL_PROMO}) {
        ending.remove_prefix(1);
        if (event.ends_with(ending)) return isOffer(event.substr(0, event.size() - ending.size()));
    }
    for (const char* name : {EVENT_SESSION_STARTED, EVENT_USER_LOGGED_IN, EVENT_USER_LOGGED_IN_AS_FACEBOOK, EVENT_USER_LOGGED_IN_AS_GUEST,
                             EVENT_IS_PAYING_USER, EVENT_IS_NONPAYING_USER, EVENT_PLAYER_ODD_LEVEL_UP, EVENT_PLAYER_EVEN_LEVEL_UP,
                             EVENT_GENERIC_ENTER_SHOP, EVENT_LOBBY_BUTTONS_RESET, killTierPromos, pomActivation})
        if (event == name) return true;
    return event.starts_with(EVENT_PLAYER_LEVEL_UP);
}

}  // namespace GolfPromoEvents
