#include "debug/offers/UIDebugOfferPlacesPage.h"

#include "engine/data/Text.h"
#include "engine/time/Clocks.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/displays/KrPromoBtn.h"
#include "promotions/offers/PromoManager.h"

using Corvalen::PromoSystem::Offer;
using Corvalen::PromoSystem::PromoManager;

REGISTER(UIDebugOfferPlacesPage, UIDebugPage) {}

/// The name of an offer, for three seconds.
class Turn final : public Orv_PromotionSystem::CarouselItem {
public:
    explicit Turn(const Offer& offer) : CarouselItem(offer.Name(), offer.Config->badgePriority) {}
    void NotifyActivation(bool) override { left = 3; }
    void Update(float seconds) override {
        left -= seconds;
        if (left <= 0) DeactivateImmediately();
    }
    void DeactivateImmediately() override { Deactivated(ItemId(), true); }

private:
    float left = 0;  // seconds
};

void UIDebugOfferPlacesPage::InvokeShowStart() {
    UIDebugPage::InvokeShowStart();
    carousel = Orv_PromotionSystem::Carousel();
    if (const PromoManager* engine = PromoManager::Instance())
        for (const Ref<Offer>& offer : engine->ActiveOffers()) carousel->AddItem(std::make_shared<Turn>(*offer));
    carousel->Refresh();
}

void UIDebugOfferPlacesPage::OnFrame() {
    carousel->Update(FrameTime::Delta());
    UIDebugPage::OnFrame();
}

void UIDebugOfferPlacesPage::Write() {
    Line([] { return Format("{} offers are active.", PromoManager::Instance() ? PromoManager::Instance()->ActiveOffers().size() : 0); });
    Line([this] { return "Carousel: " + (carousel->CurrentItem() ? carousel->CurrentItem()->ItemId() : "empty"); },
         {{"Back", [this] { carousel->AdvanceCurrentItem(false); }}, {"On", [this] { carousel->AdvanceCurrentItem(true); }}});
    Heading("Parts of layouts");
    Piece("sampleOfferParts").GetInChildren<KrPromoBtn>()->clickCallback.Once(this, &UIDebugOfferPlacesPage::StartOffer);
    Heading("In turn");
    Piece("sampleInTurn");
    Heading("All at once");
    Piece("sampleAllAtOnce");
}

void UIDebugOfferPlacesPage::StartOffer(const std::string& offer) {
    GolfPromoEvents::TriggerStartEvent(offer);
}
