#pragma once

#include "engine/canvas/Button.h"
#include "promotions/offers/PromotionComponent.h"

namespace Corvalen::PromoSystem {

/// Puts the pages of the table below on the screen.
class IPromotionCyclicTableComponentManager {
public:
    virtual ~IPromotionCyclicTableComponentManager() = default;
    /// Comes from the right when `forward`, and the present one leaves to the left.
    virtual void SwitchDisplay(SceneObject& display, bool forward) = 0;
    /// The last one has gone.
    virtual void RemoveTable() = 0;
    /// There are more or fewer of them.
    virtual void RefreshNavigationItems() = 0;
};

/// Its offers one at a time, like pages of a book: the player turns them, and after a while they turn by themselves. Opens with
/// the first that he hasn't seen. Whatever comes or goes meanwhile, the page that he sees stays.
class CyclicTable : public PromotionComponent {
public:
    int secondsForOfferCycling = 0;  // 0: only the player turns them

    int GetNumOffers() const { return offers.Count(); }
    int GetCurrentOfferIndex() const { return offers.CurrentIndex(); }
    /// Gives the present page to whoever shows it; it lives there until the next one comes.
    void Open(IPromotionCyclicTableComponentManager& manager);
    void ShowNextOffer() { Turn(1, true); }
    void ShowPreviousOffer() { Turn(-1, true); }

    bool TakesTurns() const override { return true; }
    bool OfferMeetsRequirementsToShow(Offer& offer) override;
    void OnRegister(std::vector<Ref<Offer>> next) override;
    void OnOfferIsReady(Offer& offer, std::vector<Ref<Offer>> next) override;
    void OnOfferDeactivated(Offer& offer) override;
    bool ShowOffer(Offer& offer) override;
    void OnSystemGone() override;
    void CloseDisplay() override;

    void OnFrame() override;

protected:
    bool IsOpen() const { return static_cast<bool>(manager); }

private:
    void ChooseFirst();
    void Turn(int steps, bool isPlayer);
    void Show(Offer* offer, bool forward);

    Ref<IPromotionCyclicTableComponentManager> manager;
    double turnAt = 0;  // on the real clock; 0 for never
};

/// Shows the table beside it, for games without a screen of their own for it: pages slide through a place, with an arrow on each side and a
/// dot for each offer.
class DefaultCyclicTableManager final : public Component, public IPromotionCyclicTableComponentManager {
public:
    Ref<SceneObject> displayPlaceholderTransform;
    Ref<Button> previousOfferArrow, nextOfferArrow;  // there are none with a single offer
    Ref<SceneObject> dotsPanel, dotTemplate, selectedDotTemplate;

    void SwitchDisplay(SceneObject& display, bool forward) override;
    void RemoveTable() override;
    void RefreshNavigationItems() override;

    void OnNextOfferButtonClick();
    void OnPreviousOfferButtonClick();

    void OnFrame() override;
    void OnDisable() override;

private:
    Ref<SceneObject> display, leaving;
    float way = 0;  // how far the display still has to go, in widths of the place; below 0 from the left
};

}  // namespace Corvalen::PromoSystem
