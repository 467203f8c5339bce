#include "customization/looks/DynamicAnimatorSyncher.h"

#include <algorithm>

#include "engine/data/Text.h"
#include "engine/objects/SceneObject.h"

REGISTER(DynamicAnimatorSyncher::LayerToLayer) {
    FIELDS(MasterLayer, SlaveLayer, AnimationsToMirror, SlaveDefaultAnimation);
}
REGISTER(DynamicAnimatorSyncher) {
    FIELDS(MasterAnimator, MasterToSlaveLayers);
}

std::string DynamicAnimatorSyncher::ToString() const {
    if (MasterToSlaveLayers.empty()) return "Not initialized";
    std::string text;
    for (const LayerToLayer& layer : MasterToSlaveLayers)
        text += Format("{}{} -> {} ({} clips)", text.empty() ? "Mirrored Layers: " : ", ", layer.MasterLayer, layer.SlaveLayer,
                       layer.AnimationsToMirror.size());
    return text;
}

void DynamicAnimatorSyncher::OnLateFrame() {
    if (!MasterAnimator) return;
    const std::vector<Animator*> masters = MasterAnimator->Object().GetAll<Animator>(), slaves = Object().GetAll<Animator>();
    const auto at = [](const std::vector<Animator*>& layers, int index) {
        return index >= 0 && index < static_cast<int>(layers.size()) ? layers[static_cast<size_t>(index)] : nullptr;
    };
    for (const LayerToLayer& layer : MasterToSlaveLayers) {
        const Animator* master = at(masters, layer.MasterLayer);
        Animator* slave = at(slaves, layer.SlaveLayer);
        if (!master || !slave) continue;
        slave->SetEnabled(master->IsEnabled());
        if (!slave->IsEnabled()) continue;
        slave->speed = master->speed;
        Follow(layer, *master, *slave);
    }
}

void DynamicAnimatorSyncher::Follow(const LayerToLayer& layer, const Animator& master, Animator& slave) {
    const std::string& state = master.CurrentState();
    if (std::ranges::find(layer.AnimationsToMirror, state) != layer.AnimationsToMirror.end()) {
        resting.erase(layer.SlaveLayer);
        if (slave.IsIn(state) && slave.NormalizedTime() == master.NormalizedTime()) return;
        slave.Play(state, master.NormalizedTime());
        slave.Update(0);
    } else if (!layer.SlaveDefaultAnimation.empty() && resting.insert(layer.SlaveLayer).second) {
        slave.Play(layer.SlaveDefaultAnimation);
        slave.Update(0);
    }
}
