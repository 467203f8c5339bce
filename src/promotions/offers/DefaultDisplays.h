#pragma once

#include <map>

#include "promotions/offers/PromotionComponent.h"

namespace Corvalen::PromoSystem {

/// Puts displays into a place of the screen, for games without a screen of their own for offers.
class DefaultSingleDisplayManager final : public Component, public IPromotionComponentManager {
public:
    Ref<SceneObject> displayPlaceholderTransform;

    bool ShowDisplay(SceneObject& display) override;
    void RemoveDisplay() override;

private:
    Ref<SceneObject> displayHolder;
};

/// Shows all its offers at once, for as long as they last.
class MultipleDisplayComponent final : public PromotionComponent {
public:
    void OnOfferDeactivated(Offer& offer) override;
    void CloseDisplay() override;
    void OnSystemGone() override;

    void OnFrame() override;

private:
    std::map<std::string, Ref<SceneObject>> displays;  // by the names of their offers
};

}  // namespace Corvalen::PromoSystem
