#include "promotions/GolfPromoBadgeManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/document/CellText.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "engine/storage/Settings.h"
#include "promotions/GolfPromoManager.h"

static constexpr const char *stateKey = "_ppk_smbstate", *countKey = "_ppk_mbdgactv", *mostKey = "_ppk_mbdgactvmax",
                            *activeKey = "_ppk_smbactive";

GolfPromoBadgeManager::GolfPromoBadgeManager() {
    const Settings& settings = Settings::Player();
    state = static_cast<State>(std::clamp(settings.GetInt(stateKey), 0, static_cast<int>(State::NoBadge)));
    redNotificationSessionCount = settings.GetInt(countKey);
    redNotificationMaxNum = settings.GetInt(mostKey, redNotificationMaxNum);
    for (const std::string& id : CellText::Split(settings.GetText(activeKey), ','))
        if (!id.empty() && std::ranges::find(activePromos, id) == activePromos.end()) activePromos.push_back(id);
    if (state == State::NoBadge) SetState(State::Inactive);  // no campaign is loaded yet
}

int GolfPromoBadgeManager::MaxMiniBadgeActivations() {
    const GeneralConfigHandler& values = *ConfigurationHandlers::Current().GeneralConfigs;
    const bool isPrizePromotion = GolfPromoManager::Instance() && GolfPromoManager::Instance()->Pom().ExistsActivePromo();
    return isPrizePromotion ? values.GetIntValue("pomPromoMaxMiniBadgeActivations", 10)
                            : values.GetIntValue("promoMaxMiniBadgeActivations", 5);
}

void GolfPromoBadgeManager::OnPromoActivation(const std::string& promoId) {
    if (!GolfPromoManager::IsNewDeal(promoId)) return;
    redNotificationMaxNum = MaxMiniBadgeActivations();
    Settings::Player().SetInt(mostKey, redNotificationMaxNum);
    if (std::ranges::find(activePromos, promoId) == activePromos.end()) {
        activePromos.push_back(promoId);
        SaveActivePromos();
        SetSessionCount(0);
        SetState(State::FullBadge);
    }
    Changed.Raise();
}

void GolfPromoBadgeManager::OnPromoDeactivation(const std::string& promoId) {
    std::erase(activePromos, promoId);
    SaveActivePromos();
    if (activePromos.empty()) {
        SetSessionCount(0);
        SetState(State::Inactive);
    }
    Changed.Raise();
}

void GolfPromoBadgeManager::OnShopEnter() {
    enteredInShop = true;
    if (GolfPromoManager::Instance()->TotalActiveAndWithBubbleOffers() == 0) return;
    if (state == State::FullBadge) SetState(State::MiniBadge);
    Changed.Raise();
}

void GolfPromoBadgeManager::OnSessionState() {
    enteredInShop = false;
    if (state == State::MiniBadge) {
        const bool isOld = redNotificationSessionCount + 1 > redNotificationMaxNum;
        SetSessionCount(isOld ? 0 : redNotificationSessionCount + 1);
        if (isOld) SetState(State::NoBadge);
    }
    Changed.Raise();
}

void GolfPromoBadgeManager::OnPromoSystemReset() {
    Settings& settings = Settings::Player();
    for (const char* key : {stateKey, countKey, mostKey, activeKey}) settings.Delete(key);
    enteredInShop = false;
    redNotificationSessionCount = 0;
    redNotificationMaxNum = MaxMiniBadgeActivations();
    activePromos.clear();
    state = State::Inactive;
    Changed.Raise();
}

void GolfPromoBadgeManager::SetState(State next) {
    if (std::exchange(state, next) == next) return;
    Settings::Player().SetInt(stateKey, state);
}

void GolfPromoBadgeManager::SetSessionCount(int count) {
    redNotificationSessionCount = count;
    Settings::Player().SetInt(countKey, count);
}

void GolfPromoBadgeManager::SaveActivePromos() const {
    std::string list;
    for (const std::string& id : activePromos) list += (list.empty() ? "" : ",") + id;
    Settings::Player().SetText(activeKey, list);
}
