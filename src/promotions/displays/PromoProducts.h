#pragma once

#include <string>

#include "engine/canvas/ImageView.h"
#include "promotions/offers/PromoSetComponent.h"

// Pictures in the layouts of offers, which fill themselves:
//
//     <image><SpriteComponent productId="gems_1"/></image>
//     <place size="192 290"><CustomProductComponent productId="500"/></place>

/// What a row of the sheet "purchasesList" looks like in the shop, on the image beside it; hidden when there is no such row.
class SpriteComponent final : public Component, public Corvalen::PromoSystem::IReloadableComponent {
public:
    std::string productId;  // empty for what the offer sells

    void SetProductId(const std::string& value) { productId = value; }
    void ReloadComponent() override;
    void OnEnable() override { ReloadComponent(); }
};

/// A thing that has a card of its own: a club or a ticket, by its product id. Nothing for all others.
class CustomProductComponent final : public Component, public Corvalen::PromoSystem::IReloadableComponent {
public:
    std::string productId;

    void SetProductId(const std::string& value) { productId = value; }
    void ReloadComponent() override;
    void OnEnable() override { ReloadComponent(); }
    void OnDisable() override { Clear(); }

private:
    void Clear();

    Ref<SceneObject> model;
};

namespace CustomProductManager {

/// A new card below `parent`, filled in; null for a product that has none.
SceneObject* GetProductTransformForArenaPromo(int productId, SceneObject& parent);

}  // namespace CustomProductManager

/// A free ticket of a tier, with its picture as soon as that is there.
class UITriggeredPromoTicket final : public Component {
public:
    Ref<ImageView> imgTicket;
    Ref<SceneObject> imgLoading;  // until then

    void Setup(int id);

private:
    void OnPackLoaded(const std::string& /*pack*/) { Setup(ticketId); }

    int ticketId = -1;
};
