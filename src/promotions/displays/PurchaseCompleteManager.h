#pragma once

#include <string>
#include <string_view>

#include "engine/objects/SceneObject.h"

/// A screen that lists what a purchase brought: one copy of a template for each product, whose texts and pictures fill themselves.
class PurchaseCompleteManager : public Component {
public:
    Ref<SceneObject> purchaseCompleteObject;  // the whole screen
    Ref<SceneObject> productLayoutTemplate, productLayoutsParent;

    /// Makes the screen from a layout. Null when the layout has no such manager.
    static PurchaseCompleteManager* InstantiatePurchaseComplete(const std::string& transactionId, std::string_view layout,
                                                                SceneObject* parent);

    virtual void InstantiateProductsLayouts(const std::string& transactionId);
    void OnExitButtonClick() { purchaseCompleteObject->Destroy(); }
};
