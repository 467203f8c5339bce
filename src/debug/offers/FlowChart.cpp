#include "debug/offers/FlowChart.h"

#include "engine/canvas/ImageView.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"
#include "engine/objects/Layout.h"

using namespace Corvalen::PromoSystem;

REGISTER(FlowChart) {}

void FlowChart::Show(SimulationSystem& shown, const PromoManager& shownEngine) {
    system = &shown;
    engine = const_cast<PromoManager*>(&shownEngine);
    for (const auto& link : system->linkedTriggers) {
        SceneObject& box = AddBox("flowLink", *link, "");
        for (const std::string& event : link->MatchedEvents) Layout::Create("flowRow", &box)->Get<Text>()->SetText(event);
    }
    for (const auto& node : system->nodes) {
        SceneObject& box = AddBox("flowNode", *node, node->offerRef->name);
        for (size_t row = 0; row < node->TriggerConfigs.size(); row++) Layout::Create("flowRow", &box);
    }
    OnFrame();
}

SceneObject& FlowChart::AddBox(const char* layout, const Drawable& drawable, const std::string& title) {
    SceneObject& object = *Layout::Create(layout, &Object());
    if (SceneObject* label = object.Find("title")) label->Get<Text>()->SetText(title);
    boxes.push_back({&object, &drawable});
    return object;
}

void FlowChart::OnFrame() {
    if (!system || !engine) return;
    for (const Box& box : boxes)
        RectPlace::Of(*box.object).SetAnchoredPosition({box.shows->rect.x + offset.x, -box.shows->rect.y - offset.y});
    const size_t links = boxes.size() - system->nodes.size();
    for (size_t i = 0; i < system->nodes.size(); i++) {
        SceneObject& object = *boxes[links + i].object;
        SimulationNode& node = *system->nodes[i];
        const Color colour = *Color::Parse(node.StyleOf(*engine));
        object.Get<ImageView>()->SetColor(node.IsSelected ? Color::Lerp(colour, Color::white, 0.25f) : colour);
        for (size_t row = 0; row < node.TriggerConfigs.size(); row++)
            object.Child(static_cast<int>(row) + 1)->Get<Text>()->SetText(node.TextOf(*node.TriggerConfigs[row], *engine));
        node.rect.height = RectPlace::Of(object).Height();
    }
}

Vector2 FlowChart::PlaceOf(const PointerEvent& event) const {
    const Rect area = RectPlace::Of(Object()).Area();
    const Vector2 point = RectPlace::Of(Object()).FromScreen(event.position);
    return {point.x - area.XMin(), area.YMax() - point.y};
}

void FlowChart::OnDragPossible(PointerEvent& event) {
    finger = PlaceOf(event);
    if (system) system->Press(finger - offset);
}

void FlowChart::OnDrag(PointerEvent& event) {
    const Vector2 way = PlaceOf(event) - finger;
    finger = finger + way;
    if (!system) return;
    if (system->IsDragging())
        system->Drag(way);
    else
        offset = offset + way;
}

void FlowChart::OnEndDrag(PointerEvent&) {
    if (system) system->Release();
}
