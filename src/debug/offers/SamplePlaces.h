#pragma once

#include <map>

#include "promotions/offers/PromotionComponent.h"

// Places for offers that a game may have and this one doesn't. What is seen there doesn't count as seen by the player.

namespace Corvalen::PromoSystem {

/// Shows all its offers at once.
class MultipleDisplayComponent final : public PromotionComponent {
public:
    void OnRegister(std::vector<Ref<Offer>> next) override { Take(std::move(next)); }
    void OnOfferIsReady(Offer&, std::vector<Ref<Offer>> next) override { Take(std::move(next)); }
    void OnOfferDeactivated(Offer& offer) override;
    void CloseDisplay() override;

private:
    void Take(std::vector<Ref<Offer>> next);
    std::map<std::string, Ref<SceneObject>> displays;  // by offer
};

/// Shows its offers in turn. Goes on with the one that was seen last, also after a restart, and not before its time is over.
class AutoRotatingDisplaysComponent final : public PromotionComponent {
public:
    void OnRegister(std::vector<Ref<Offer>> next) override;
    void OnOfferIsReady(Offer& offer, std::vector<Ref<Offer>> next) override;
    void OnOfferDeactivated(Offer& offer) override;
    void CloseDisplay() override;
    void OnFrame() override;

private:
    void LoadCyclingState();
    void SaveCyclingState() const;

    double turnAt = 0;  // on the real clock
};

/// Puts each display into a cell of its own.
class MultipleDisplayComponentManager final : public Component, public IPromotionComponentManager {
public:
    bool ShowDisplay(SceneObject& display) override;
    void RemoveDisplay() override {}  // each goes with its offer
};

/// Lets displays come and go by their own animators.
class DefaultAutoRotatingDisplaysManager final : public Component, public IPromotionComponentManager {
public:
    bool ShowDisplay(SceneObject& display) override;
    void RemoveDisplay() override;

private:
    Ref<SceneObject> displayHolder;
};

}  // namespace Corvalen::PromoSystem
