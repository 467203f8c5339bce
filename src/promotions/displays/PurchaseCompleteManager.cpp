#include "promotions/displays/PurchaseCompleteManager.h"

#include "engine/canvas/Sprite.h"
#include "engine/data/Numbers.h"
#include "engine/objects/Layout.h"
#include "promotions/displays/PromoTexts.h"
#include "promotions/offers/AssetComponent.h"
#include "rewards/prizes/ProductPicture.h"

using namespace Corvalen::PromoSystem;

REGISTER(PurchaseCompleteManager) {
    FIELDS(purchaseCompleteObject, productLayoutTemplate, productLayoutsParent);
    METHODS(OnExitButtonClick);
}

PurchaseCompleteManager* PurchaseCompleteManager::InstantiatePurchaseComplete(const std::string& transactionId, std::string_view layout,
                                                                              SceneObject* parent) {
    SceneObject* screen = Layout::Create(layout, parent);
    auto* manager = screen ? screen->GetInChildren<PurchaseCompleteManager>(true) : nullptr;
    if (manager) manager->InstantiateProductsLayouts(transactionId);
    return manager;
}

static void Show(IReloadableComponent& part, const std::string& transactionId, const std::string& productId) {
    if (auto* text = dynamic_cast<ProductTextComponent*>(&part)) {
        text->SetProductId(productId);
        text->SetTransactionId(transactionId);
    } else if (auto* picture = dynamic_cast<AssetComponent*>(&part)) {
        const Sprite* sprite = ProductPicture::Of(Numbers::ParseInt(productId).value_or(0)).sprite;
        picture->SetAssetName(sprite ? sprite->name : "");
    } else {
        return;
    }
    part.ReloadComponent();
}

void PurchaseCompleteManager::InstantiateProductsLayouts(const std::string& transactionId) {
    productLayoutTemplate->SetActive(false);
    for (const std::string& productId : GolfProductInfoDelegate::GetTransactionProductIds(transactionId)) {
        SceneObject& copy = SceneObject::Clone(*productLayoutTemplate, productLayoutsParent.Get());
        for (IReloadableComponent* part : copy.GetAllInChildren<IReloadableComponent>(true)) Show(*part, transactionId, productId);
        copy.SetActive(true);
    }
}
