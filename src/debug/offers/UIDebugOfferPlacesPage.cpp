#include "debug/offers/UIDebugOfferPlacesPage.h"

#include "core/text/Translation.h"
#include "engine/data/Text.h"
#include "engine/time/Clocks.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/PromotionsSession.h"
#include "promotions/displays/KrPromoBtn.h"
#include "promotions/offers/CyclicTable.h"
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
    if (const PromoManager* engine = PromoManager::Instance(); engine && engine->AllOffers().size() != writtenOffers) WriteAgain();
    UIDebugPage::OnFrame();
}

// What there is

static std::string Describe(Offer& offer) {
    std::string text = offer.Name();
    if (offer.HasEnd()) text += ", " + TimerDelegate().GetTimeLeftString(offer.GetRemainingActiveTime(), 2);
    if (PromoManager::IsOfferHidden(offer)) text += ", hidden";
    for (const PromotionDisplayConfig& display : offer.Config->displayConfigs)
        if (PromoManager::IsOfferInFocusForDisplayType(offer, display.Type)) text += ", held by " + Name(display.Type);
    return text;
}

/// What there is to see in a place, and until when there is nothing new.
static std::string Describe(const PromoManager& engine, DisplayType place) {
    const int64_t next = engine.GetTimeUntilNextOfferActivation(place) - PromoTime::Now();
    return Format("{}: {} new", Name(place), engine.TotalActiveReadyAndVisibleAndNotShownOffersForDisplay(place)) +
           (next > 0 ? ", the next one in " + TimerDelegate().GetTimeLeftString(next, 2) : "");
}

/// Wherever it belongs, as soon as the game lets it come up there.
static void BringUp(Offer& offer) {
    for (const PromotionDisplayConfig& display : offer.Config->displayConfigs)
        PromoManager::Instance()->ShowOfferForDisplayType(display.Type, offer);
}

static void EndSoon(Offer& offer) {
    constexpr int soon = 5;  // seconds
    offer.OverrideTimestamps(offer.Config->startDate, PromoTime::Now() + soon, offer.Config->endOfActivationDate);
}

/// As for somebody who has never seen it.
static void BeginAnew(const std::string& campaign) {
    const std::string player = PromoManager::Instance()->delegates.userId;
    PromotionsSession::EndPromotions();
    PromoManager::DeletePackFromDisk(campaign, player);
    PromotionsSession::StartPromotions(false, false);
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
    for (const auto& one : engine.AllOffers()) {
        const Ref<Offer> offer = one.get();
        Line([offer] { return offer ? Describe(*offer) : ""; },
             {{{"Shows", "show_" + offer->Name()},
               [offer] {
                   if (offer) BringUp(*offer);
               }},
              {{"Ends", "end_" + offer->Name()},
               [offer] {
                   if (offer) EndSoon(*offer);
               }},
              {{"Anew", "renew_" + offer->Name()}, [campaign = offer->Config->campaignId] { BeginAnew(campaign); }}});
    }
    for (const Ref<Offer>& offer : engine.ActiveOffers())
        for (const StoreChanges& change : offer->Config->storeChanges)
            Line(Format("{} stands for {}", *engine.TryGetReplacementProduct(change.ProductToDeactivate), change.ProductToDeactivate));
    for (const PromoManager::Notification& notice : engine.GetAllNotifications())
        Line(Format("{} tells \"{}\" in {}, by day in {}", notice.Offer, Translation::Text(notice.Message),
                    TimerDelegate().GetTimeLeftString(notice.TimeOffset, 2),
                    TimerDelegate().GetTimeLeftString(NotificationDelegate().ForceDaytime(notice.TimeOffset), 2)));
}

// Where it shows

/// Brings each offer there before its turn.
void UIDebugOfferPlacesPage::WriteChoice(const std::string& place) {
    std::vector<Deed> deeds;
    for (const Ref<Offer>& offer : PromoManager::Instance()->ActiveOffers())
        if (offer->GetDisplay(DisplayType::ShopOffersSection))
            deeds.push_back({{offer->Name(), place + "_" + offer->Name()}, [offer, place] {
                                 PromotionComponent* component = LayoutDelegate::GetActiveComponentWithName(place);
                                 if (offer && component) component->ShowOffer(*offer);
                             }});
    Buttons(deeds);
}

void UIDebugOfferPlacesPage::Write() {
    PromoManager* engine = PromoManager::Instance();
    if (!engine) return;
    writtenOffers = engine->AllOffers().size();
    WriteOffers(*engine);
    Buttons({{"Rules for test_event", [] { GolfRuledActions::Instance()->OnTestEvent(); }}});
    Line([this] { return "Carousel: " + (carousel->CurrentItem() ? carousel->CurrentItem()->ItemId() : "empty"); },
         {{"Back", [this] { carousel->AdvanceCurrentItem(false); }}, {"On", [this] { carousel->AdvanceCurrentItem(true); }}});
    Heading("Parts of layouts");
    Piece("sampleOfferParts").GetInChildren<KrPromoBtn>()->clickCallback.Once(this, &UIDebugOfferPlacesPage::StartOffer);
    Heading("In turn");
    Piece("sampleInTurn");
    WriteChoice("debug_in_turn");
    Heading("Page by page");
    Switch("Up and down", turnsUpwards);
    CyclicTable& table = *Piece("sampleTable").Get<CyclicTable>();
    if (turnsUpwards) {
        table.previousDisplayDirection = DisplayDirection::FromTop;
        table.nextDisplayDirection = DisplayDirection::FromBottom;
    }
    WriteChoice("debug_table");
    Heading("All at once");
    Piece("sampleAllAtOnce");
}

void UIDebugOfferPlacesPage::StartOffer(const std::string& offer) {
    GolfPromoEvents::TriggerStartEvent(offer);
}
