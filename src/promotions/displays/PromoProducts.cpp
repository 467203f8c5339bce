#include "promotions/displays/PromoProducts.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/player/ProductIdsMapper.h"
#include "content/PackPictures.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/screens/UIClubItem.h"
#include "engine/canvas/RectPlace.h"
#include "engine/data/Numbers.h"
#include "engine/objects/Layout.h"
#include "engine/objects/TypeInfo.h"
#include "promotions/displays/PromoTexts.h"

REGISTER(SpriteComponent) {
    FIELDS(productId);
    METHODS(SetProductId);
}
REGISTER(CustomProductComponent) {
    FIELDS(productId);
    METHODS(SetProductId);
}
REGISTER(UITriggeredPromoTicket) {
    FIELDS(imgTicket, imgLoading);
}

void SpriteComponent::ReloadComponent() {
    const ProductData* product = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(TransactionOf(productId, *this));
    ImageView& image = *Get<ImageView>();
    image.SetEnabled(product != nullptr);
    if (product) image.SetSpriteNamed(product->PurchaseImage);
}

// Cards

void CustomProductComponent::ReloadComponent() {
    Clear();
    model = CustomProductManager::GetProductTransformForArenaPromo(Numbers::ParseInt(productId).value_or(-1), Object());
    if (model) RectPlace::Of(*model).SetAnchoredPosition({});
}

void CustomProductComponent::Clear() {
    if (const Ref<SceneObject> old = std::exchange(model, nullptr)) old->Destroy();
}

SceneObject* CustomProductManager::GetProductTransformForArenaPromo(int productId, SceneObject& parent) {
    if (ProductIdsMapper::ProductIsTierFreeTicket(productId)) {
        SceneObject* ticket = Layout::Create("promoTicket", &parent);
        ticket->Get<UITriggeredPromoTicket>()->Setup(productId);
        return ticket;
    }
    const Club* club = ProductIdsMapper::ProductIsClub(productId) ? ClubsManager::Instance()->GetClub(productId) : nullptr;
    if (!club) return nullptr;
    SceneObject* card = Layout::Create("clubCard", &parent);
    card->Get<UIClubItem>()->Setup(*club, false, true);
    return card;
}

void UITriggeredPromoTicket::Setup(int id) {
    if (!ProductIdsMapper::ProductIsTierFreeTicket(id)) return;
    ticketId = id;
    PackPictures::Loaded.RemoveAll(this);
    Sprite* picture = PackPictures::FreeTicket(id);
    imgTicket->SetSprite(picture);
    imgTicket->Object().SetActive(picture != nullptr);
    imgLoading->SetActive(!picture);
    if (!picture) PackPictures::Loaded.Add(this, &UITriggeredPromoTicket::OnPackLoaded);
}
