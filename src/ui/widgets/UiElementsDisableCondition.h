#pragma once

#include <string>
#include <vector>

#include "engine/canvas/Button.h"

/// Switches buttons and objects on or off by what the player owns, or by whether something can be bought.
class UiElementsDisableCondition final : public Component {
public:
    enum class Condition {
        SingleItemOwned,             // off as soon as one of the items is owned
        AllItemsOwned,               // on as soon as one of the items is owned
        PurchaseProductIsAvailable,  // on while the store has the product
    };

    std::vector<Ref<Button>> buttons;
    std::vector<Ref<SceneObject>> displayObjects;
    Condition condition = Condition::SingleItemOwned;
    std::vector<int> itemsId;
    std::string purchaseProductId;
    bool IsReady = false;  // the condition has been applied

    void ReloadComponent();
    /// Takes effect when the component is reloaded.
    void SetPurchaseProductId(const std::string& value) { purchaseProductId = value; }

    void OnEnable() override { ReloadComponent(); }

private:
    void EvaluateCondition();
    void SetElements(bool on);
    bool OwnsAny() const;
};
using UiElementsCondition = UiElementsDisableCondition::Condition;
VALUE_NAMES(UiElementsCondition, SingleItemOwned, AllItemsOwned, PurchaseProductIsAvailable)
