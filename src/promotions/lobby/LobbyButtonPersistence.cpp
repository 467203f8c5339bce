#include "promotions/lobby/LobbyButtonPersistence.h"

#include "engine/data/Json.h"
#include "engine/storage/Settings.h"
#include "promotions/offers/PromoManager.h"

static constexpr const char *seenKey = "ppk_lb_sp", *lastKey = "ppk_lb_lcp", *withKey = "ppk_nswvp", *withoutKey = "ppk_nswp";

void LobbyButtonPersistence::OnNewSession(const std::string& user) {
    userId = user;
    const Settings& settings = Settings::Player();
    lastActivationTimestampByPromoIds.clear();
    const Json seen = Json::Parse(settings.GetText(userId + seenKey)).value_or(Json());
    for (const Json::Member& promo : seen.Members())
        if (!promo.name.empty()) lastActivationTimestampByPromoIds[promo.name] = promo.value.AsWhole();
    lastVisiblePromoId = settings.GetText(userId + lastKey);
    numSessionsWithVisiblePromo = settings.GetInt(userId + withKey);
    numSessionsWithoutPromo = settings.GetInt(userId + withoutKey);

    if (!HasEverSeenAny()) return;
    if (lastVisiblePromoId.empty())
        Count(withoutKey, numSessionsWithoutPromo, numSessionsWithoutPromo + 1);
    else
        Count(withKey, numSessionsWithVisiblePromo, numSessionsWithVisiblePromo + 1);
}

void LobbyButtonPersistence::Count(const char* key, int& counter, int value) const {
    counter = value;
    Settings::Player().SetInt(userId + key, value);
    Settings::Player().Save();
}

int64_t LobbyButtonPersistence::GetLastActivationTimestamp(const std::string& promoId) const {
    const auto seen = lastActivationTimestampByPromoIds.find(promoId);
    return seen == lastActivationTimestampByPromoIds.end() ? -1 : seen->second;
}

void LobbyButtonPersistence::SetPromoAsCurrent(const std::string& promoId) {
    promoId.empty() ? Count(withKey, numSessionsWithVisiblePromo, 0) : Count(withoutKey, numSessionsWithoutPromo, 0);
    lastVisiblePromoId = promoId;
    Settings::Player().SetText(userId + lastKey, promoId);
    Settings::Player().Save();
}

void LobbyButtonPersistence::OnPromoActivated(const std::string& promoId) {
    lastActivationTimestampByPromoIds[promoId] = Corvalen::PromoSystem::PromoTime::Now();
    Json seen = Json::Object();
    for (const auto& [id, time] : lastActivationTimestampByPromoIds) seen.Set(id, time);
    Settings::Player().SetText(userId + seenKey, seen.Write());
    Settings::Player().Save();
}
