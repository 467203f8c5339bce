#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"
#include "promotions/offers/Offer.h"
#include "promotions/offers/PromoAnalytics.h"

class Slider;
class Text;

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

/// Puts what the component beside it has chosen on the screen.
class IPromotionComponentManager {
public:
    virtual ~IPromotionComponentManager() = default;
    /// Switched off until then. False when it can't show now.
    virtual bool ShowDisplay(SceneObject& display) = 0;
    /// It leaves, and is destroyed once it is out of sight.
    virtual void RemoveDisplay() = 0;
};

/// A place that shows offers. It is there for them while it is switched on.
class PromotionComponent : public Component {
public:
    using DisplayGenerationType = PromoAnalytics::DisplayGenerationType;

    DisplayType displayType = DisplayType::StartPagePopup;
    std::string promotionComponentName, promotionComponentFamily;  // the family, else the name, is the key of its cooldown
    int numberOfDisplays = -1;                                     // the most offers that it gets; -1 for all
    int autoCooldownSeconds = 0;
    bool showsAutoDisplays = false;                                                 // without being asked
    bool sendAnalyticsEvents = true, keepInFocusIfDeactivatedWhileOnFocus = false;  // unless an offer says otherwise
    Ref<SceneObject> exitButtonTemplate;  // a copy closes each display, at its upper right corner; none for displays that stay

    bool IsShowingDisplay() const { return static_cast<bool>(currentDisplayObject); }
    /// Where the game has no rule of its own, only one of those that do shows something at a time.
    virtual bool TakesTurns() const { return false; }
    Offer* CurrentOffer() const { return offers.Current(); }

    // The engine calls these. Its offers are gone after OnSystemGone.
    virtual bool OfferMeetsRequirementsToShow(Offer& offer);
    virtual void OnRegister(std::vector<Ref<Offer>> next) { offers.Replace(std::move(next)); }
    virtual void OnOfferIsReady(Offer& /*offer*/, std::vector<Ref<Offer>> next) { offers.Replace(std::move(next)); }
    virtual void OnOfferDeactivated(Offer& offer) = 0;
    /// True keeps the offer alive until `whenLeft` is called.
    virtual bool IsOfferInFocus(Offer& offer, std::function<void()> whenLeft);
    virtual void OnSystemGone();
    /// Somebody wants to see this one. False when the place doesn't have it.
    virtual bool ShowOffer(Offer& offer);

    /// Fills a copy of an offer's layout with the offer, and has its buttons work for this place.
    static void Connect(SceneObject& copy, Offer& offer, PromotionComponent& place);

    /// What it shows counts as seen.
    virtual void CloseDisplay() = 0;
    /// The player closes it.
    void OnBackButtonPress();
    void ReportAction(const Offer& offer, const ActionConfig& action) const;

    void OnEnable() override;
    void OnDisable() override;

protected:
    /// A copy of the offer's layout, filled with the offer and still switched off; null when there is none.
    SceneObject* InstantiateTemplate(Offer& offer);
    /// It is on the screen: tells analytics, and lets the offer close it.
    void ReportShown(Offer& offer);
    void ReportClick(const Offer& offer, PromoAnalytics::InteractionType interaction) const;
    /// The player has seen it. Only for what was on the screen.
    void MarkAsShown(Offer& offer);
    /// It may end now.
    void LetGo();
    bool MayShow() const;
    /// The first that may come up by itself now: the player hasn't seen it here, and it can be had. Only triggered ones wait for no
    /// cooldown.
    Offer* NextAutoDisplay() const;
    // Between offers that nobody has triggered; kept over restarts
    bool IsCooledDown() const;
    void SaveCyclingState() const;
    const std::string& StorageKey() const { return promotionComponentFamily.empty() ? promotionComponentName : promotionComponentFamily; }

    OfferList offers;
    Ref<SceneObject> currentDisplayObject;
    DisplayGenerationType displayGenerationType = DisplayGenerationType::Auto;

private:
    void AddExitButton(SceneObject& display);
    bool Wants(TernaryBoolean PromotionDisplayConfig::*setting, const Offer& offer, bool unlessSaid) const;

    NotCloned<std::vector<std::function<void()>>> whenLeft;  // of offers that have ended while they showed
};

/// What in an offer's layout wants to know the offer.
class IOfferDependent {
public:
    virtual ~IOfferDependent() = default;
    virtual void SetOffer(Offer& offer) = 0;
};

/// A button of an offer: <button tap="ExecuteAction"><ActionComponent actionId="buy"/></button>
class ActionComponent final : public Component, public IOfferDependent {
public:
    std::string actionId;
    // How often it was used, of how many times
    Ref<Text> TextLimit;
    Ref<Slider> SliderLimit;
    std::string separator = "/";
    bool DisableOnLimit = false, DestroyOnLimit = false;

    void SetOffer(Offer& newOffer) override;
    void SetPromotionComponent(PromotionComponent& component) { promotionComponent = &component; }
    void ExecuteAction();

    void OnEnable() override { UpdateSlider(); }

private:
    void UpdateSlider();

    Ref<Offer> offer;
    Ref<PromotionComponent> promotionComponent;
};

}  // namespace Corvalen::PromoSystem
