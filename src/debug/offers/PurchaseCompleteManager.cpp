#include "debug/offers/PurchaseCompleteManager.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "promotions/displays/PromoTexts.h"

REGISTER(PurchaseCompleteManager) {
    Field("purchaseCompleteObject", &PurchaseCompleteManager::purchaseCompleteObject);
    Field("productLayoutTemplate", &PurchaseCompleteManager::productLayoutTemplate);
    Field("productLayoutsParent", &PurchaseCompleteManager::productLayoutsParent);
    Method("OnExitButtonClick", &PurchaseCompleteManager::OnExitButtonClick);
}

void PurchaseCompleteManager::InstantiateProductsLayouts(const std::string& transactionId) {
    productLayoutTemplate->SetActive(false);
    const ProductData* row = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(transactionId);
    if (!row) return;
    SceneObject& copy = SceneObject::Clone(*productLayoutTemplate, productLayoutsParent.Get());
    for (ProductTextComponent* text : copy.GetAllInChildren<ProductTextComponent>(true)) {
        text->SetProductId(std::to_string(row->ProductId));
        text->SetTransactionId(transactionId);
        text->ReloadComponent();
    }
    copy.SetActive(true);
}
