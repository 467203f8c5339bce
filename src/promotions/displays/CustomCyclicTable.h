#pragma once

#include "promotions/offers/PromotionComponent.h"

/// Where the pages of the table below are seen.
class ICyclicTableView {
public:
    virtual ~ICyclicTableView() = default;
    /// Comes from the right when `forward`, and the present one leaves to the left; null when there is none any more.
    virtual void SwitchDisplay(SceneObject* display, bool forward) = 0;
    /// There are more or fewer of them.
    virtual void RefreshSectionNavigationItems() = 0;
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
    /// Gives the present page to this view; it lives there until the next one comes.
    void Open(ICyclicTableView& view);
    void Leave() { CloseDisplay(); }
    void ShowNextOffer() { Turn(1, true); }
    void ShowPreviousOffer() { Turn(-1, true); }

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

    Ref<ICyclicTableView> view;
    double turnAt = 0;  // on the real clock; 0 for never
    static inline Ref<CustomCyclicTable> instance;
};
