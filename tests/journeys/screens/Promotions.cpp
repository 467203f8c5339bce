#include "engine/objects/Layout.h"
#include "journeys/screens/MenuScreens.h"
#include "promotions/displays/PromoPanelController.h"
#include "promotions/displays/UIPromoGfx.h"
#include "promotions/displays/UIPromoPopup.h"
#include "ui/screens/UIManager.h"

/// A card without an offer: titles and prices of its product.
template <typename Popup>
static void ShowCard() {
    SceneObject& card = SceneObject::Clone(*Layout::Load("promoCard"));
    card.Get<UIPromoGfx>()->transactionId = "promo_welcome";
    Popup& popup = *UIManager::Instance->Get<Popup>();
    popup.SetVisualComponentObject(card);
    UIManager::Instance->Show(popup);
}

static const MenuScreens promotions = {
    {"UIPromoPopup", ShowCard<UIPromoPopup>},
    {"PromoPanelController", ShowCard<PromoPanelController>},
};
