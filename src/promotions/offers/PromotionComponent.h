#pragma once

#include <functional>
#include <vector>

#include "engine/objects/Component.h"
#include "promotions/offers/Offer.h"

namespace Corvalen::PromoSystem {

/// The offers of one place, and the present one among them. Knows it by itself, not by a number: whatever comes or goes, it stays the same.
class OfferList {
public:
    bool IsEmpty() const { return offers.empty(); }
    int Count() const { return static_cast<int>(offers.size()); }
    const std::vector<Ref<Offer>>& All() const { return offers; }
    Offer* Current() const { return current.Get(); }
    int CurrentIndex() const;  // -1 for none

    void Replace(std::vector<Ref<Offer>> next);  // the present one stays, if it is among them
    void Remove(const Offer& offer);
    void SetCurrent(Offer* offer) { current = offer; }
    /// Round the end; the first one when there is no present one. Null when there is none at all.
    Offer* After(int steps) const;

private:
    std::vector<Ref<Offer>> offers;
    Ref<Offer> current;
};

/// A place that shows offers. It is there for them while it is switched on.
class PromotionComponent : public Component {
public:
    DisplayType displayType = DisplayType::StartPagePopup;

    // The engine calls these. Its offers are gone after OnSystemGone.
    virtual bool OfferMeetsRequirementsToShow(Offer& offer);
    virtual void OnRegister(std::vector<Ref<Offer>> offers) = 0;
    virtual void OnOfferIsReady(Offer& offer, std::vector<Ref<Offer>> offers) = 0;
    virtual void OnOfferDeactivated(Offer& offer) = 0;
    /// True keeps the offer alive until `whenLeft` is called.
    virtual bool IsOfferInFocus(Offer& /*offer*/, std::function<void()> /*whenLeft*/) { return false; }
    virtual void OnSystemGone();

    virtual void CloseDisplay() = 0;

    void OnEnable() override;
    void OnDisable() override;

protected:
    /// The player has seen it. Only for what was on the screen.
    void MarkAsShown(Offer& offer);

    OfferList offers;
};

}  // namespace Corvalen::PromoSystem
