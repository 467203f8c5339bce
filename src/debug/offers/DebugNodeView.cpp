#include "debug/offers/DebugNodeView.h"

#include <algorithm>

#include "core/persistence/PersistenceService.h"
#include "debug/offers/FlowChart.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/TextField.h"
#include "engine/data/Dates.h"
#include "engine/data/Text.h"
#include "promotions/GolfPromoDelegates.h"
#include "promotions/PromotionsSession.h"

using namespace Corvalen::PromoSystem;
using Corvalen::Persistence::PersistenceScope;
using Corvalen::Persistence::PersistenceService;

REGISTER(DebugNodeView, UIDebugPage) {}

static constexpr const char* nobody = "simulation";  // whose offers these are
static constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;

/// Nothing is sold here, and nothing comes up.
class QuietLayout final : public LayoutDelegate {
    bool CanShowPromotionDisplayForComponent(const PromotionComponent&) override { return false; }
};

static std::string TextOf(int64_t moment) {
    return DateTime::FromUnixSeconds(static_cast<double>(moment)).Text("yyyy-MM-dd HH:mm:ss");
}

void DebugNodeView::InvokeShowStart() {
    UIDebugPage::InvokeShowStart();
    startTimestamp = PromoTime::Now();
    endTimestamp = static_cast<int64_t>(DateTime::FromUnixSeconds(static_cast<double>(startTimestamp)).AddMonths(2).UnixSeconds());
    Begin();
}

void DebugNodeView::InvokeHideEnd() {
    UIDebugPage::InvokeHideEnd();
    End();
    PromotionsSession::StartPromotions(false, false);
}

void DebugNodeView::Begin() {
    PromotionsSession::EndPromotions();
    currentTimestamp = startTimestamp;
    *simulation = std::make_unique<SimulationSystem>();
    auto content = std::make_unique<GolfDeliveryDelegate>();
    GolfDeliveryDelegate& delivery = *content;
    PromoManager::Delegates delegates{std::make_unique<ActionDelegate>(), std::make_unique<GolfDataAccessDelegate>(), std::move(content),
                                      nobody, std::make_unique<QuietLayout>()};
    delegates.clock = [this] { return currentTimestamp; };
    *engine = std::make_unique<PromoManager>(std::move(delegates));
    (*engine)->PublishQueuedEvents();
    delivery.RequestPromoConfiguration(**engine);
}

void DebugNodeView::End() {
    simulation->reset();
    engine->reset();
    for (const std::string& domain : PersistenceService::GetDomains(PersistenceScope::User, nobody))
        PersistenceService::DeleteDomain(domain, PersistenceScope::User, nobody);
}

void DebugNodeView::GoTo(int64_t moment) {
    currentTimestamp = std::clamp(moment, currentTimestamp, endTimestamp);  // offers only go forward
}

void DebugNodeView::ReadDate(const std::string& text, int64_t& timestamp) {
    if (const std::optional<DateTime> date = DateTime::Parse(text)) timestamp = static_cast<int64_t>(date->UnixSeconds());
    WriteAgain();
}

void DebugNodeView::OnFrame() {
    if (*engine) {
        (*engine)->SetCurrentTimestamp(currentTimestamp);
        if ((*engine)->AllOffers().size() != Simulation().nodes.size()) {
            Simulation().Initialize(**engine);
            WriteAgain();
        }
    }
    UIDebugPage::OnFrame();
    if (currentField && !currentField->HasFocus()) currentField->SetText(TextOf(currentTimestamp));
}

void DebugNodeView::Write() {
    startText = TextOf(startTimestamp);
    endText = TextOf(endTimestamp);
    Inputs({{{"Start", "startDate"}, startText, [this] { ReadDate(startText, startTimestamp); }},
            {{"End", "endDate"}, endText, [this] { ReadDate(endText, endTimestamp); }}});
    Slider& clock = *Piece("flowClock").Get<Slider>();
    clock.SetLeast(0);
    clock.SetMost(static_cast<float>(endTimestamp - startTimestamp));
    clock.ShowValue(static_cast<float>(currentTimestamp - startTimestamp));
    clock.Changed.Do(this, [this](float seconds) { GoTo(startTimestamp + static_cast<int64_t>(seconds)); });
    Inputs({{{"Now", "currentDate"}, currentText, [this] {
                 int64_t moment = currentTimestamp;
                 ReadDate(currentText, moment);
                 GoTo(moment);
             }}});
    currentField = content->FindDeep("currentDate")->Get<TextField>();
    Buttons({{"+1 minute", [this] { MoveBy(minute); }},
             {"+1 hour", [this] { MoveBy(hour); }},
             {"+1 day", [this] { MoveBy(day); }},
             {"Reset", [this] { End(), Begin(); }}});

    const Names& events = Simulation().KnownEvents;
    if (std::ranges::find(events, selectedEvent) == events.end()) selectedEvent = events.empty() ? "" : events.front();
    Choice("Event", events, selectedEvent, [this](const std::string& event) { selectedEvent = event; });
    Buttons({{"Post", [this] {
                  if (!selectedEvent.empty()) (*engine)->Publish(selectedEvent);
              }}});
    Piece("flowLegend");
    Piece("flowChart").Get<FlowChart>()->Show(Simulation(), **engine);
}
