#include "promotions/displays/GolfSingleDisplayManager.h"

#include "engine/objects/TypeInfo.h"
#include "promotions/displays/UIPromoPopup.h"
#include "ui/screens/UIManager.h"

using Corvalen::PromoSystem::PromotionComponent;

REGISTER(GolfSingleDisplayManager) {}

bool GolfSingleDisplayManager::ShowDisplay(SceneObject& display) {
    if (!UIManager::Instance) return false;
    UIPromoPopup& popup = *UIManager::Instance->Get<UIPromoPopup>();
    if (popup.Object().IsActive()) return false;  // that of another place is still on its way out
    popup.SetVisualComponentObject(display, [component = Ref<PromotionComponent>(Get<PromotionComponent>())] {
        if (component) component->OnBackButtonPress();
    });
    UIManager::Instance->Show(popup);
    return true;
}

void GolfSingleDisplayManager::RemoveDisplay() {
    if (UIManager::Instance && UIManager::Instance->FindShown("UIPromoPopup")) UIManager::Instance->Hide<UIPromoPopup>();
}
