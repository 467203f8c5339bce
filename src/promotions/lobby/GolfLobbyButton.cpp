#include "promotions/lobby/GolfLobbyButton.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/GolfABTests.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;

// What the sheet knows

static const auto& LobbyButtonExtraDataById() {
    return ConfigurationHandlers::Current().lobbyButtonExtraDataHandler->lobbyButtonExtraDataByPromoId;
}

static bool ShouldExist(const LobbyButtonExtraData& data) {
    const auto& test = data.shouldExistAbtest;
    const bool isTested = test && GolfABTests::IsAbTestActive(test->AbTestName);
    return isTested ? test->GetGroupValue(GolfABTests::GetGroupForAbTest(test->AbTestName), data.shouldExist) : data.shouldExist;
}

bool GolfLobbyButton::IsEnabledByConfig() {
    return ConfigurationHandlers::Current().GeneralConfigs->GetBoolValue("lobbyButtonIsEnabled", true);
}
bool GolfLobbyButton::IsLobbyButtonPromo(const std::string& promoId) {
    return LobbyButtonExtraDataById().Has(promoId);
}
bool GolfLobbyButton::IsLobbyButtonPromo(const OfferConfig& offer) {
    return std::ranges::find(offer.displayConfigs, DisplayType::StartPageLobbyButton, &PromotionDisplayConfig::Type) !=
           offer.displayConfigs.end();
}

// Offers come and go

void GolfLobbyButton::OnSessionStateReceived(const std::string& userId) {
    persistence.OnNewSession(userId);
    didChooseInCurrentSession = false;
}

void GolfLobbyButton::OnPromoSystemReset() {
    didChooseInCurrentSession = false;
    alivePromos.clear();
    DeactivateCurrentPromo();
}

void GolfLobbyButton::OnOfferActivated(const OfferConfig& offer) {
    if (!IsLobbyButtonPromo(offer)) return;
    MergeJustBornToAlivePromos(offer);
    TryPromoElection();
    if (offer.offerId == CurrentPromoId()) Changed.Raise();
}

void GolfLobbyButton::MergeJustBornToAlivePromos(const OfferConfig& offer) {
    const Offer* alive = PromoManager::Instance()->GetOffer(offer.name);
    const LobbyButtonExtraData* data = LobbyButtonExtraDataById().Find(offer.offerId);
    const auto known = std::ranges::find(alivePromos, offer.offerId, &LobbyButtonPromo::promoId);
    LobbyButtonPromo& promo = known == alivePromos.end() ? alivePromos.emplace_back() : *known;
    promo = {.promoId = offer.offerId,
             .priority = offer.badgePriority,
             .remainingTime = alive && alive->HasEnd() ? alive->GetRemainingActiveTime() : INT64_MAX,
             .applicationBundleId = data ? data->applicationBundleId : "",
             .isOneTimeOnly = data && data->isOneTimeOnly,
             .shouldExist = data && ShouldExist(*data)};
}

void GolfLobbyButton::OnPromoDeactivated(const OfferConfig& offer) {
    if (offer.offerId == CurrentPromoId()) DeactivateCurrentPromo();
}

void GolfLobbyButton::RemoveCurrentPromoIfInstalled() {
    if (currentPromo.IsInstalled()) DeactivateCurrentPromo();
}

void GolfLobbyButton::DeactivateCurrentPromo() {
    if (!std::exchange(currentPromo, {}).promoId.empty()) Changed.Raise();
}

// The election

bool GolfLobbyButton::AreAllPromosReady() const {
    const int64_t now = PromoTime::Now();
    const auto expected = std::ranges::count_if(LobbyButtonExtraDataById(), [&](const LobbyButtonExtraData& data) {
        return data.startDateTimeStamp <= now && now <= data.endDateTimeStamp && ShouldExist(data);
    });
    return !alivePromos.empty() && std::ssize(alivePromos) >= expected;
}

void GolfLobbyButton::TryPromoElection() {
    if (!IsEnabledByConfig()) return DeactivateCurrentPromo();
    if (didChooseInCurrentSession || !AreAllPromosReady()) return;
    didChooseInCurrentSession = true;
    OnPromoChosen(Orv_LobbyButton::LobbyButtonChoiceApplier::Choose(alivePromos, persistence));
}

void GolfLobbyButton::OnPromoChosen(const std::string& chosenPromoId) {
    GolfPromoEvents::TriggerLobbyButtonsResetEvent();
    const auto chosen = std::ranges::find(alivePromos, chosenPromoId, &LobbyButtonPromo::promoId);
    currentPromo = chosen == alivePromos.end() ? LobbyButtonPromo{} : *chosen;
    persistence.SetPromoAsCurrent(chosenPromoId);
    Changed.Raise();
    if (chosenPromoId.empty()) return;
    persistence.OnPromoActivated(chosenPromoId);
    GolfPromoEvents::TriggerStartEvent(chosenPromoId);
}
