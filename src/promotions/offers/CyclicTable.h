#pragma once

#include "engine/canvas/Button.h"
#include "promotions/offers/PromotionComponent.h"

namespace Corvalen::PromoSystem {

/// Where a page comes from. The one before it leaves on the other side.
enum class DisplayDirection { FromTop = 0, FromBottom = 10, FromLeft = 20, FromRight = 30 };
VALUE_NAMES(DisplayDirection, FromTop, FromBottom, FromLeft, FromRight)

/// Puts the pages of the table below on the screen.
class IPromotionCyclicTableComponentManager {
public:
    virtual ~IPromotionCyclicTableComponentManager() = default;
    virtual void SwitchDisplay(SceneObject& display, DisplayDirection direction) = 0;
    /// The last one has gone, or the player has closed it.
    virtual void RemoveTable() = 0;
    /// There are more or fewer of them.
    virtual void RefreshNavigationItems() = 0;
};

/// Its offers one at a time, like pages of a book: the player turns them, and after a while they turn by themselves. Opens with
/// the first that he hasn't seen. Whatever comes or goes meanwhile, the page that he sees stays. Where he can close it, it opens again
/// for offers that come up by themselves, and for new ones.
class CyclicTable : public PromotionComponent {
public:
    int secondsForOfferCycling = 0;  // 0: only the player turns them
    DisplayDirection previousDisplayDirection = DisplayDirection::FromLeft, nextDisplayDirection = DisplayDirection::FromRight;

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
    void OnDisable() override;

protected:
    bool IsOpen() const { return static_cast<bool>(manager); }

private:
    void ChooseFirst();
    void Turn(int steps, bool isPlayer);
    void Show(Offer* offer, DisplayDirection direction);

    Ref<IPromotionCyclicTableComponentManager> manager;
    double turnAt = 0;  // on the real clock; 0 for never
};

/// Shows the table beside it, for games without a screen of their own for it: pages slide through a place, with an arrow on each side and a
/// dot for each offer.
class DefaultCyclicTableManager final : public Component, public IPromotionCyclicTableComponentManager {
public:
    Ref<SceneObject> displayPlaceholderTransform;
    Ref<Button> previousOfferArrow, nextOfferArrow;  // there are none with a single offer
    Ref<SceneObject> dotsParentTransform, dotTemplate, selectedDotTemplate;
    float dotMargin = 25;  // canvas units between two dots

    void SwitchDisplay(SceneObject& display, DisplayDirection direction) override;
    void RemoveTable() override;
    void RefreshNavigationItems() override;

    void OnNextOfferButtonClick();
    void OnPreviousOfferButtonClick();

    void OnFrame() override;
    void OnDisable() override;

private:
    Ref<SceneObject> display, leaving, dotsPanel;
    DisplayDirection from = DisplayDirection::FromRight;
    float way = 0;  // that the display still has to go, of the whole
};

}  // namespace Corvalen::PromoSystem
