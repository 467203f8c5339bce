#include "promotions/lobby/LobbyButtonPersistence.h"

#include "engine/data/Json.h"
#include "engine/storage/Settings.h"
#include "promotions/offers/PromoManager.h"

namespace Orv_LobbyButton {

static constexpr const char *seenKey = "ppk_lb_sp", *lastKey = "ppk_lb_lcp", *withKey = "ppk_nswvp", *withoutKey = "ppk_nswp";

void LobbyButtonPersistence::OnNewSession(const std::string& user) {
    userId = user;
    LoadSeenPromos();
    LoadLastPromoParameters();
    IncrementSessionCounters();
}

void LobbyButtonPersistence::LoadSeenPromos() {
    lastActivationTimestampByPromoIds.clear();
    const Json seen = Json::Parse(Settings::Player().GetText(userId + seenKey)).value_or(Json());
    for (const Json::Member& promo : seen.Members())
        if (!promo.name.empty()) lastActivationTimestampByPromoIds[promo.name] = promo.value.AsWhole();
}

void LobbyButtonPersistence::LoadLastPromoParameters() {
    const Settings& settings = Settings::Player();
    lastVisiblePromoId = settings.GetText(userId + lastKey);
    numSessionsWithVisiblePromo = settings.GetInt(userId + withKey);
    numSessionsWithoutPromo = settings.GetInt(userId + withoutKey);
}

void LobbyButtonPersistence::IncrementSessionCounters() {
    if (!HasEverSeenAny()) return;
    if (HasCurrentPromo())
        UpdateNumSessionsWithVisiblePromo(numSessionsWithVisiblePromo + 1);
    else
        UpdateNumSessionsWithoutPromo(numSessionsWithoutPromo + 1);
}

void LobbyButtonPersistence::UpdateNumSessionsWithVisiblePromo(int count) {
    numSessionsWithVisiblePromo = count;
    Settings::Player().SetInt(userId + withKey, count);
}
void LobbyButtonPersistence::UpdateNumSessionsWithoutPromo(int count) {
    numSessionsWithoutPromo = count;
    Settings::Player().SetInt(userId + withoutKey, count);
}

int64_t LobbyButtonPersistence::GetLastActivationTimestamp(const std::string& promoId) const {
    const auto seen = lastActivationTimestampByPromoIds.find(promoId);
    return seen == lastActivationTimestampByPromoIds.end() ? -1 : seen->second;
}

void LobbyButtonPersistence::SetPromoAsCurrent(const std::string& promoId) {
    promoId.empty() ? UpdateNumSessionsWithVisiblePromo(0) : UpdateNumSessionsWithoutPromo(0);
    lastVisiblePromoId = promoId;
    Settings::Player().SetText(userId + lastKey, promoId);
}

void LobbyButtonPersistence::OnPromoActivated(const std::string& promoId) {
    lastActivationTimestampByPromoIds[promoId] = Corvalen::PromoSystem::PromoTime::Now();
    Json seen = Json::Object();
    for (const auto& [id, time] : lastActivationTimestampByPromoIds) seen.Set(id, time);
    Settings::Player().SetText(userId + seenKey, seen.Write());
}

}  // namespace Orv_LobbyButton
