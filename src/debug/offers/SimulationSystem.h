#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Rect.h"
#include "promotions/offers/PromoManager.h"
#include "promotions/offers/TriggerConfig.h"

namespace Corvalen::PromoSystem {

/// Something on the chart that a finger can move. Places are canvas units from its upper left corner, y grows downwards.
struct Drawable {
    Rect rect;

    void AddOffset(Vector2 offset) { rect.x += offset.x, rect.y += offset.y; }
    bool OverlapsPosition(Vector2 position) const { return rect.Contains(position); }
};

/// One offer with a row for each of its triggers.
class SimulationNode final : public Drawable {
public:
    SimulationNode(Rect place, OfferConfig& offer);

    Ref<OfferConfig> offerRef;
    std::vector<std::shared_ptr<TriggerConfig>> TriggerConfigs;
    bool IsSelected = false;

    void UpdateTriggerConfigs();
    /// The name of its colour: interrupted and unknown offers share one.
    std::string StyleOf(const PromoManager& engine) const;
    std::string TextOf(const TriggerConfig& trigger, const PromoManager& engine) const;
};

/// The names by which one trigger sets off another one.
class SimulationLink final : public Drawable {
public:
    const SimulationNode *StartNode = nullptr, *EndNode = nullptr;
    std::shared_ptr<TriggerConfig> StartTrigger;
    std::shared_ptr<TriggerOnEventConfig> EndTrigger;
    std::vector<std::string> MatchedEvents;
};

/// A chart of offers: what each of them waits for, and which of them sets off which.
class SimulationSystem final : public Tracked {
public:
    /// With a box for each offer that has none yet.
    void Initialize(PromoManager& engine);
    /// After triggers have changed.
    void Refresh();

    // A finger on the chart
    void Press(Vector2 place);
    void Drag(Vector2 way);
    void Release() { draggingDrawable = nullptr; }
    bool IsDragging() const { return draggingDrawable; }

    std::vector<std::string> KnownEvents;  // in the order in which they were found, each once
    std::vector<std::unique_ptr<SimulationNode>> nodes;
    std::vector<std::unique_ptr<SimulationLink>> linkedTriggers;

private:
    void Link(const SimulationNode& from, const SimulationNode& to);
    void Learn(const std::vector<std::string>& events);

    SimulationNode* selectedNode = nullptr;
    Drawable* draggingDrawable = nullptr;
};

}  // namespace Corvalen::PromoSystem
