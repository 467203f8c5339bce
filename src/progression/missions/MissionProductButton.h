#pragma once

#include <string>

#include "menu/UICurrencyIconConfig.h"

/// What costs a product of the missions has two buttons: one with its price, and one for whoever owns such a product already.
class MissionProductButton final : public Component {
public:
    std::string product;  // a row of the sheet "purchasesList"
    Ref<SceneObject> priced, owned;
    Ref<UICurrencyIconConfig> price;

    void Refresh();
    void OnEnable() override { Refresh(); }
};
