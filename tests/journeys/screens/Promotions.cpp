#include "engine/objects/Layout.h"
#include "journeys/screens/MenuScreens.h"
#include "promotions/displays/UIPromoGfx.h"
#include "promotions/displays/UIPromoPopup.h"
#include "ui/screens/UIManager.h"

/// A card without an offer: titles and prices of its product.
static const MenuScreens promotions = {
    {"UIPromoPopup",
     [] {
         SceneObject& card = SceneObject::Clone(*Layout::Load("promoCard"));
         auto* offer = card.Get<UIPromoGfx>();
         offer->transactionId = "promo_welcome";
         UIPromoPopup& popup = *UIManager::Instance->Get<UIPromoPopup>();
         popup.SetVisualComponentObject(card, [] {});
         UIManager::Instance->Show(popup);
     }},
};
