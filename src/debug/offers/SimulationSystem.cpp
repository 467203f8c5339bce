#include "debug/offers/SimulationSystem.h"

#include <algorithm>

#include "engine/data/Text.h"
#include "promotions/offers/Trigger.h"

namespace Corvalen::PromoSystem {

static std::shared_ptr<TriggerOnEventConfig> AsEventTrigger(const std::shared_ptr<TriggerConfig>& trigger) {
    return std::dynamic_pointer_cast<TriggerOnEventConfig>(trigger);
}

// One offer

SimulationNode::SimulationNode(Rect place, OfferConfig& offer) : Drawable{place}, offerRef(&offer) {
    UpdateTriggerConfigs();
}

void SimulationNode::UpdateTriggerConfigs() {
    const OfferConfig& offer = *offerRef;
    TriggerConfigs = {offer.startTriggerConfig,  offer.badgeEndTriggerConfig, offer.wakeUpTriggerConfig, offer.interruptTriggerConfig,
                      offer.resumeTriggerConfig, offer.popupTriggerConfig,    offer.resetTriggerConfig,  offer.killTriggerConfig};
    std::erase(TriggerConfigs, nullptr);
}

std::string SimulationNode::StyleOf(const PromoManager& engine) const {
    const Offer* offer = engine.GetOffer(offerRef->name);
    if (!offer || offer->IsInterrupted()) return "yellow-deep";
    switch (offer->State()) {
        case OfferState::NotStarted: return "grey-deep";
        case OfferState::WaitStartTrigger: return "blue-deep";
        case OfferState::Active: return "green-deep";
        case OfferState::WaitWakeUpTrigger: return "purple-deep";
        case OfferState::Killed: return "red-deep";
    }
    return "grey-deep";
}

std::string SimulationNode::TextOf(const TriggerConfig& trigger, const PromoManager& engine) const {
    const Offer* offer = engine.GetOffer(offerRef->name);
    const Trigger* live = offer ? offer->TriggerOf(trigger) : nullptr;
    if (!live) return trigger.TriggerName;
    if (dynamic_cast<const TriggerOnEventConfig*>(&trigger))
        return Format("{} (evtCount: {} | activations: {} )", trigger.TriggerName, live->EventCount(), live->Activations());
    return Format("{} (time: {} )", trigger.TriggerName, live->TimeOfNextActivation());
}

// All of them

void SimulationSystem::Initialize(PromoManager& engine) {
    constexpr float width = 290, height = 230;
    for (const auto& offer : engine.AllOffers()) {
        const auto shows = [&](const auto& node) { return node->offerRef == offer->Config; };
        if (std::ranges::any_of(nodes, shows)) continue;
        const auto place = static_cast<float>(nodes.size());
        const float column = nodes.size() % 2 == 0 ? 0.0f : 1.0f;
        nodes.push_back(std::make_unique<SimulationNode>(Rect{10 + column * (width + 20), 10 + (place - column) / 2 * height, width, 100},
                                                         *offer->Config));
    }
    Refresh();
}

void SimulationSystem::Refresh() {
    linkedTriggers.clear();
    draggingDrawable = nullptr;
    for (const auto& node : nodes) node->UpdateTriggerConfigs();
    for (const auto& from : nodes)
        for (const auto& to : nodes) Link(*from, *to);
    for (const auto& node : nodes)
        for (const auto& trigger : node->TriggerConfigs) {
            Learn(trigger->OnActivateEvents);
            if (const auto waits = AsEventTrigger(trigger)) Learn(waits->activationEventConfig.EventsNames);
        }
}

void SimulationSystem::Learn(const std::vector<std::string>& events) {
    for (const std::string& event : events)
        if (std::ranges::find(KnownEvents, event) == KnownEvents.end()) KnownEvents.push_back(event);
}

void SimulationSystem::Link(const SimulationNode& from, const SimulationNode& to) {
    for (const auto& source : from.TriggerConfigs)
        for (const auto& target : to.TriggerConfigs) {
            const auto waits = AsEventTrigger(target);
            if (!waits) continue;
            std::vector<std::string> matched;
            for (const std::string& event : source->OnActivateEvents)
                for (const std::string& wanted : waits->activationEventConfig.EventsNames)
                    if (event == wanted) matched.push_back(event);
            if (matched.empty()) continue;
            auto link = std::make_unique<SimulationLink>();
            link->rect = {(from.rect.x + to.rect.x) / 2, (from.rect.y + to.rect.y) / 2, 100, 50};
            link->StartNode = &from;
            link->EndNode = &to;
            link->StartTrigger = source;
            link->EndTrigger = waits;
            link->MatchedEvents = std::move(matched);
            linkedTriggers.push_back(std::move(link));
        }
}

void SimulationSystem::Press(Vector2 place) {
    if (selectedNode) selectedNode->IsSelected = false;
    selectedNode = nullptr;
    const auto isThere = [place](const auto& one) { return one->OverlapsPosition(place); };
    if (const auto node = std::ranges::find_if(nodes, isThere); node != nodes.end()) {
        draggingDrawable = selectedNode = node->get();
        selectedNode->IsSelected = true;
    } else if (const auto link = std::ranges::find_if(linkedTriggers, isThere); link != linkedTriggers.end())
        draggingDrawable = link->get();
}

void SimulationSystem::Drag(Vector2 way) {
    if (draggingDrawable) draggingDrawable->AddOffset(way);
}

}  // namespace Corvalen::PromoSystem
