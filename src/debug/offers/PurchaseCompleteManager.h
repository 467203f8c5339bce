#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// Lists what a purchase has brought, with a copy of the template for each thing.
class PurchaseCompleteManager final : public Component {
public:
    Ref<SceneObject> purchaseCompleteObject, productLayoutTemplate, productLayoutsParent;

    void InstantiateProductsLayouts(const std::string& transactionId);
    void OnExitButtonClick() { purchaseCompleteObject->Destroy(); }
};
