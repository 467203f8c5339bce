#include "promotions/lobby/LobbyButtonChoiceApplier.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "engine/device/OutsideApps.h"

namespace Orv_LobbyButton {

static int SessionsInSheet(const char* key, int otherwise) {
    return ConfigurationHandlers::Current().GeneralConfigs->GetIntValue(key, otherwise);
}

bool LobbyButtonPromo::IsInstalled() const {
    return !applicationBundleId.empty() && OutsideApps::IsInstalled(applicationBundleId);
}

std::string LobbyButtonChoiceApplier::Choose(const std::vector<LobbyButtonPromo>& promos, const LobbyButtonPersistence& persistence) {
    const LobbyButtonChoiceApplier election(promos, persistence);
    const bool rests = election.CurrentPromoHasBeenInstalled() || election.DidHavePromoForTooManySessions() ||
                       !election.DidRestForEnoughSessionsWithoutPromo();
    return rests ? "" : election.ChosePromoAccordingToRules();
}

bool LobbyButtonChoiceApplier::CurrentPromoHasBeenInstalled() const {
    const auto current = std::ranges::find(promos, persistence.CurrentPromo(), &LobbyButtonPromo::promoId);
    return current != promos.end() && current->IsInstalled();
}

bool LobbyButtonChoiceApplier::DidHavePromoForTooManySessions() const {
    return persistence.HasCurrentPromo() &&
           persistence.NumSessionsWithVisiblePromo() >= SessionsInSheet("lobbyButtonNumSessionsWithVisiblePromo", 1);
}

bool LobbyButtonChoiceApplier::DidRestForEnoughSessionsWithoutPromo() const {
    return !persistence.HasEverSeenAny() || persistence.HasCurrentPromo() ||
           persistence.NumSessionsWithoutPromo() >= SessionsInSheet("lobbyButtonNumSessionsWithoutPromo", 3);
}

std::string LobbyButtonChoiceApplier::ChosePromoAccordingToRules() const {
    const auto isPossible = [&](const LobbyButtonPromo& promo) {
        const bool isUsedUp = promo.isOneTimeOnly && persistence.HasEverSeen(promo.promoId);
        return promo.shouldExist && !promo.IsInstalled() && (!isUsedUp || persistence.IsTheCurrentlyVisible(promo.promoId));
    };
    const auto rank = [&](const LobbyButtonPromo& promo) {
        return std::tuple(!persistence.IsTheCurrentlyVisible(promo.promoId), persistence.GetLastActivationTimestamp(promo.promoId),
                          -promo.priority, promo.remainingTime);
    };
    std::vector<LobbyButtonPromo> possible;
    std::ranges::copy_if(promos, std::back_inserter(possible), isPossible);
    const auto first = std::ranges::min_element(possible, {}, rank);
    return first == possible.end() ? "" : first->promoId;
}

}  // namespace Orv_LobbyButton
