#include "promotions/lobby/GolfLobbyButton.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigurationHandlers.h"
#include "config/GolfABTests.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "engine/device/OutsideApps.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;

static const auto& Sheet() {
    return ConfigurationHandlers::Current().lobbyButtonExtraDataHandler->lobbyButtonExtraDataByPromoId;
}
static const GeneralConfigHandler& Values() {
    return *ConfigurationHandlers::Current().GeneralConfigs;
}

// What the sheet knows

bool GolfLobbyButton::IsLobbyButtonPromo(const std::string& promoId) {
    return Sheet().Has(promoId);
}
bool GolfLobbyButton::IsLobbyButtonPromo(const OfferConfig& offer) {
    return std::ranges::find(offer.displayConfigs, DisplayType::StartPageLobbyButton, &PromotionDisplayConfig::Type) !=
           offer.displayConfigs.end();
}

bool GolfLobbyButton::IsInstalled(const std::string& promoId) {
    const LobbyButtonExtraData* data = Sheet().Find(promoId);
    return data && !data->applicationBundleId.empty() && OutsideApps::IsInstalled(data->applicationBundleId);
}

bool GolfLobbyButton::ShouldExist(const std::string& promoId) {
    const LobbyButtonExtraData* data = Sheet().Find(promoId);
    if (!data || !data->shouldExistAbtest || !GolfABTests::IsAbTestActive(data->shouldExistAbtest->AbTestName)) return data && data->shouldExist;
    return data->shouldExistAbtest->GetGroupValue(GolfABTests::GetGroupForAbTest(data->shouldExistAbtest->AbTestName), data->shouldExist);
}

// Candidates

void GolfLobbyButton::OnSessionState(const std::string& userId) {
    persistence.OnNewSession(userId);
    didChooseInCurrentSession = false;
    alivePromos.clear();
    SetCurrent({});
}

void GolfLobbyButton::OnOfferActivated(const OfferConfig& offer) {
    if (!IsLobbyButtonPromo(offer)) return;
    const Offer* alive = PromoManager::Instance()->FindOffer(offer.name);
    const auto known = std::ranges::find(alivePromos, offer.offerId, &LobbyButtonPromo::promoId);
    LobbyButtonPromo& promo = known == alivePromos.end() ? alivePromos.emplace_back() : *known;
    promo = {offer.offerId, offer.badgePriority, alive && alive->HasEnd() ? alive->GetRemainingActiveTime() : INT64_MAX};
    TryPromoElection();
    if (offer.offerId == currentPromoId) Changed.Raise();
}

void GolfLobbyButton::OnPromoDeactivated(const OfferConfig& offer) {
    if (offer.offerId == currentPromoId) SetCurrent({});
}

void GolfLobbyButton::RemoveCurrentPromoIfInstalled() {
    if (IsInstalled(currentPromoId)) SetCurrent({});
}

void GolfLobbyButton::SetCurrent(const std::string& promoId) {
    if (std::exchange(currentPromoId, promoId) != promoId) Changed.Raise();
}

// The election

bool GolfLobbyButton::AreAllPromosReady() const {
    const int64_t now = PromoTime::Now();
    const auto expected = std::ranges::count_if(Sheet(), [&](const LobbyButtonExtraData& data) {
        return data.startDateTimeStamp <= now && now <= data.endDateTimeStamp && ShouldExist(data.promoId);
    });
    return !alivePromos.empty() && std::ssize(alivePromos) >= expected;
}

void GolfLobbyButton::TryPromoElection() {
    if (!Values().GetBoolValue("lobbyButtonIsEnabled", true)) return SetCurrent({});
    if (didChooseInCurrentSession || !AreAllPromosReady()) return;
    didChooseInCurrentSession = true;
    OnPromoChosen(ChoosePromo());
}

bool GolfLobbyButton::RestsNow() const {
    const std::string& last = persistence.CurrentPromo();
    if (!last.empty())
        return IsInstalled(last) ||
               persistence.NumSessionsWithVisiblePromo() >= Values().GetIntValue("lobbyButtonNumSessionsWithVisiblePromo", 1);
    return persistence.HasEverSeenAny() &&
           persistence.NumSessionsWithoutPromo() < Values().GetIntValue("lobbyButtonNumSessionsWithoutPromo", 3);
}

std::string GolfLobbyButton::ChoosePromo() const {
    if (RestsNow()) return {};
    const std::string& last = persistence.CurrentPromo();
    std::vector<LobbyButtonPromo> promos = alivePromos;
    std::erase_if(promos, [&](const LobbyButtonPromo& promo) {
        const LobbyButtonExtraData* data = Sheet().Find(promo.promoId);
        const bool isUsedUp = data && data->isOneTimeOnly && persistence.GetLastActivationTimestamp(promo.promoId) >= 0;
        return !ShouldExist(promo.promoId) || IsInstalled(promo.promoId) || (isUsedUp && promo.promoId != last);
    });
    const auto rank = [&](const LobbyButtonPromo& promo) {
        return std::tuple(promo.promoId != last, persistence.GetLastActivationTimestamp(promo.promoId), -promo.priority, promo.remainingTime);
    };
    const auto first = std::ranges::min_element(promos, {}, rank);
    return first == promos.end() ? "" : first->promoId;
}

void GolfLobbyButton::OnPromoChosen(const std::string& promoId) {
    PromoManager::Instance()->Publish(GolfPromoEvents::LobbyButtonsReset);
    persistence.SetPromoAsCurrent(promoId);
    SetCurrent(promoId);
    if (promoId.empty()) return;
    persistence.OnPromoActivated(promoId);
    PromoManager::Instance()->Publish(GolfPromoEvents::Start(promoId));
}
