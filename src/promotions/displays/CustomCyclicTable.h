#pragma once

#include "promotions/offers/PromotionComponent.h"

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

/// The offers in the shop, one at a time like pages of a book: the player turns them, and after a while they turn by themselves. Opens with
/// the first that he hasn't seen. Whatever comes or goes meanwhile, the page that he sees stays.
class CustomCyclicTable final : public Corvalen::PromoSystem::PromotionComponent {
public:
    using Offer = Corvalen::PromoSystem::Offer;

    int secondsForOfferCycling = 0;  // 0: only the player turns them

    /// Null while no shop is open.
    static CustomCyclicTable* Instance();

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

    void OnWake() override;
    void OnFrame() override;

private:
    void ChooseFirst();
    void Turn(int steps, bool isPlayer);
    void Show(Offer* offer, bool forward);

    Ref<IPromotionCyclicTableComponentManager> manager;
    double turnAt = 0;  // on the real clock; 0 for never
    static inline Ref<CustomCyclicTable> instance;
};
