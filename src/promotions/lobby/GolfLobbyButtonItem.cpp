#include "promotions/lobby/GolfLobbyButtonItem.h"

#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"
#include "promotions/GolfPromoManager.h"
#include "ui/screens/UIManager.h"

using namespace Corvalen::PromoSystem;

REGISTER(LobbyButtonDisplayComponent, PromotionComponent) {}
REGISTER(GolfLobbyButtonItem) {
    FIELDS(ClickCooldown);
    METHODS(Signal_OnClick);
}

void GolfLobbyButtonItem::OnWake() {
    PromoManager* engine = PromoManager::Instance();
    Offer* offer = engine ? engine->GetOffer(GolfPromoManager::Instance()->LobbyButton().CurrentPromoId()) : nullptr;
    auto* place = GolfPromoManager::Instance()->GetInChildren<LobbyButtonDisplayComponent>();
    if (!offer || !place) return;
    PromotionComponent::Connect(Object(), *offer, *place);
    place->OnCopied(*offer);
}

void GolfLobbyButtonItem::Signal_OnClick() {
    const double now = FrameTime::Now();
    if (!UIManager::InputsEnabled() || !UIManager::IsInputValid() || (clickTime >= 0 && now - clickTime <= ClickCooldown)) return;
    clickTime = now;
    if (auto* action = GetInChildren<ActionComponent>()) action->ExecuteAction();
}
