#pragma once

#include <map>

#include "promotions/offers/PromotionComponent.h"

namespace Corvalen::PromoSystem {

/// Puts displays into a place of the screen, for games without a screen of their own for offers.
class DefaultSingleDisplayManager final : public Component, public IPromotionComponentManager {
public:
    Ref<SceneObject> displayPlaceholderTransform;
    Ref<SceneObject> exitButtonTemplate;  // a copy closes each display, at its upper right corner; none for displays that stay

    bool ShowDisplay(SceneObject& display) override;
    void RemoveDisplay() override;

    void OnExitButtonPress();

private:
    Ref<SceneObject> displayHolder;
};

/// Shows all its offers at once, for as long as they last.
class MultipleDisplayComponent final : public PromotionComponent {
public:
    void OnRegister(std::vector<Ref<Offer>> next) override;
    void OnOfferIsReady(Offer& offer, std::vector<Ref<Offer>> next) override;
    void OnOfferDeactivated(Offer& offer) override;
    void CloseDisplay() override;
    void OnSystemGone() override;

    void OnFrame() override;

private:
    std::map<std::string, Ref<SceneObject>> displays;  // by the names of their offers
};

}  // namespace Corvalen::PromoSystem
