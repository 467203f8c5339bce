#include "debug/offers/UIDebugOfferPlacesPage.h"

#include "core/text/UIUtils.h"
#include "engine/data/Text.h"
#include "engine/time/Clocks.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/displays/KrPromoBtn.h"
#include "promotions/rules/GolfRuledActions.h"

using namespace Corvalen::PromoSystem;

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
    void DeactivateImmediately() override { OnDeactivated(true); }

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

/// What there is to see in a place, and until when there is nothing new.
static std::string Describe(const PromoManager& engine, DisplayType place) {
    const int64_t next = engine.GetTimeUntilNextOfferActivation(place) - PromoTime::Now();
    return Format("{}: {} new", Name(place), engine.TotalActiveReadyAndVisibleAndNotShownOffersForDisplay(place)) +
           (next > 0 ? ", the next one in " + UIUtils::SecondsToTimeStringFull(static_cast<double>(next), 2) : "");
}

void UIDebugOfferPlacesPage::WriteOffers(PromoManager& engine) {
    Line([engine = Ref<PromoManager>(&engine)] {
        return engine
                   ? Format("{} of {} active offers can be seen", engine->TotalActiveReadyAndVisibleOffers(), engine->ActiveOffers().size())
                   : "";
    });
    for (const Enumeration::Value& place : EnumerationOf(DisplayType()).Values())
        Line([engine = Ref<PromoManager>(&engine), place = static_cast<DisplayType>(place.number)] {
            return engine ? Describe(*engine, place) : "";
        });
    for (const Ref<Offer>& offer : engine.ActiveOffers())
        for (const StoreChanges& change : offer->Config->storeChanges)
            Line(Format("{} stands for {}", *engine.TryGetReplacementProduct(change.ProductToDeactivate), change.ProductToDeactivate));
}

/// Brings each offer there before its turn.
void UIDebugOfferPlacesPage::WriteChoice(PromoManager& engine) {
    std::vector<Deed> deeds;
    for (const Ref<Offer>& offer : engine.ActiveOffers())
        if (offer->GetDisplay(DisplayType::ShopOffersSection))
            deeds.push_back({offer->Name(), [offer, engine = Ref<PromoManager>(&engine)] {
                                 if (offer && engine) engine->ShowOfferForDisplayType(DisplayType::ShopOffersSection, *offer);
                             }});
    Buttons(deeds);
}

void UIDebugOfferPlacesPage::Write() {
    if (PromoManager* engine = PromoManager::Instance()) WriteOffers(*engine);
    Buttons({{"Rules for test_event", [] { GolfRuledActions::Instance()->OnTestEvent(); }}});
    Line([this] { return "Carousel: " + (carousel->CurrentItem() ? carousel->CurrentItem()->ItemId() : "empty"); },
         {{"Back", [this] { carousel->AdvanceCurrentItem(false); }}, {"On", [this] { carousel->AdvanceCurrentItem(true); }}});
    Heading("Parts of layouts");
    Piece("sampleOfferParts").GetInChildren<KrPromoBtn>()->clickCallback.Once(this, &UIDebugOfferPlacesPage::StartOffer);
    Heading("In turn");
    Piece("sampleInTurn");
    if (PromoManager* engine = PromoManager::Instance()) WriteChoice(*engine);
    Heading("Page by page");
    Piece("sampleTable");
    Heading("All at once");
    Piece("sampleAllAtOnce");
}

void UIDebugOfferPlacesPage::StartOffer(const std::string& offer) {
    GolfPromoEvents::TriggerStartEvent(offer);
}
