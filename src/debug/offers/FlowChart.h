#pragma once

#include "debug/offers/SimulationSystem.h"
#include "engine/canvas/PointerEvents.h"
#include "engine/objects/Component.h"

/// Draws the offers of a simulation. A finger moves the boxes, or everything.
class FlowChart final : public Component, public DragHandler {
public:
    void Show(Corvalen::PromoSystem::SimulationSystem& system, const Corvalen::PromoSystem::PromoManager& engine);

    void OnFrame() override;
    void OnDragPossible(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    struct Box {
        Ref<SceneObject> object;
        const Corvalen::PromoSystem::Drawable* shows = nullptr;
    };
    SceneObject& AddBox(const char* layout, const Corvalen::PromoSystem::Drawable& drawable, const std::string& title);
    Vector2 PlaceOf(const PointerEvent& event) const;

    Ref<Corvalen::PromoSystem::SimulationSystem> system;
    Ref<Corvalen::PromoSystem::PromoManager> engine;
    std::vector<Box> boxes;
    Vector2 offset, finger;
};
