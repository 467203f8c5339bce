#include "promotions/displays/GolfSingleDisplayManager.h"

#include "engine/objects/TypeInfo.h"
#include "promotions/displays/PromoPanelController.h"
#include "promotions/displays/QuietMoment.h"
#include "promotions/displays/UIPromoPopup.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "ui/screens/UIManager.h"

using Corvalen::PromoSystem::PromotionComponent;

REGISTER(GolfSingleDisplayManager) {}
REGISTER(GolfShopPromoSingleDisplayManager) {}

bool OfferPopupManager::ShowDisplay(SceneObject& display) {
    if (!UIManager::Instance) return false;
    OfferPopup& popup = Popup();
    if (popup.Object().IsActive()) return false;  // that of another place is still on its way out
    popup.SetCloseCallback([component = Ref<PromotionComponent>(Get<PromotionComponent>())] {
        if (component) component->OnBackButtonPress();
    });
    popup.SetVisualComponentObject(display);
    UIManager::Instance->Show(popup);
    shown = &popup;
    if (auto* moment = Get<QuietMoment>()) moment->OnOfferShown();
    return true;
}

void OfferPopupManager::RemoveDisplay() {
    const Ref<OfferPopup> popup = std::exchange(shown, nullptr);
    if (UIManager::Instance && popup && popup->IsShown()) UIManager::Instance->Hide(*popup);
}

bool GolfSingleDisplayManager::IsOnlyPrizePopUpActive() {
    const UIPopupSystem& popups = UIManager::Instance->Popups();
    return popups.ActivePopupsCount() == 1 && dynamic_cast<const UIMultiplePrizePopup*>(popups.CurrentPopup());
}

bool GolfSingleDisplayManager::ShowDisplay(SceneObject& display) {
    UIPopup* prizes = UIManager::Instance && IsOnlyPrizePopUpActive() ? UIManager::Instance->Popups().CurrentPopup() : nullptr;
    const bool isShown = OfferPopupManager::ShowDisplay(display);
    if (isShown && prizes) UIManager::Instance->Popups().BringToTop(*prizes);
    return isShown;
}

OfferPopup& GolfSingleDisplayManager::Popup() const {
    return *UIManager::Instance->Get<UIPromoPopup>();
}
OfferPopup& GolfShopPromoSingleDisplayManager::Popup() const {
    return *UIManager::Instance->Get<PromoPanelController>();
}
