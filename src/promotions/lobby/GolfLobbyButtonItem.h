#pragma once

#include "promotions/offers/PromotionComponent.h"

/// The place for the offer behind the button of the home page. It shows nothing itself: the page makes a copy of the elected offer's
/// layout.
class LobbyButtonDisplayComponent final : public Corvalen::PromoSystem::PromotionComponent {
public:
    using Offer = Corvalen::PromoSystem::Offer;

    LobbyButtonDisplayComponent() { displayGenerationType = DisplayGenerationType::Manual; }

    /// A copy of its layout is on the page.
    void OnCopied(Offer& offer) { ReportShown(offer); }
    void OnOfferDeactivated(Offer& offer) override { offers.Remove(offer); }
    void CloseDisplay() override {}
};

/// The root of such a layout: finds its offer by itself, and does what that says when it is tapped.
class GolfLobbyButtonItem final : public Component {
public:
    float ClickCooldown = 0.6f;  // seconds

    void Signal_OnClick();

    void OnWake() override;

private:
    double clickTime = -1;
};
