#pragma once

#include "engine/canvas/ScrollView.h"

namespace Corvalen::PromoSystem {

/// A screen for places that show offers, in games without a shop of their own. It opens at its beginning, on the left.
class ShopManager final : public Component {
public:
    Ref<SceneObject> shopObject;  // the whole screen
    Ref<ScrollView> scrollRect;

    void OnExitButtonClick() { shopObject->Destroy(); }
    void OnStart() override { scrollRect->SetNormalizedPosition({0, 0}); }
};

}  // namespace Corvalen::PromoSystem
