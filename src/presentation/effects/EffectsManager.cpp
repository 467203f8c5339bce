#include "presentation/effects/EffectsManager.h"

#include <algorithm>

#include "engine/objects/Layout.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/time/Clocks.h"

REGISTER(EffectsManager) {}

SceneObject* EffectsManager::AddEffect(std::string_view name, const Vector3& position, float scale, float lifetime) {
    auto known = effects.find(name);
    if (known == effects.end()) known = effects.emplace(std::string(name), std::vector<Played>()).first;
    std::vector<Played>& all = known->second;
    std::erase_if(all, [](const Played& one) { return !one.object; });
    auto free = std::ranges::find_if(all, [](const Played& one) { return !one.object->IsActiveSelf(); });
    if (free == all.end()) {
        SceneObject* made = Layout::Create(name, &Object());
        if (!made) return nullptr;
        free = all.insert(all.end(), {made});
    }
    free->end = lifetime > 0 ? FrameTime::Now() + lifetime : 0;
    SceneObject& effect = *free->object;
    effect.SetActive(false);  // starts anew in its new place
    effect.SetPosition(position);
    effect.SetLocalScale(Vector3::one * scale);
    effect.SetActive(true);
    effect.name = std::string(name) + "_" + std::to_string(++usedEffects);
    return &effect;
}

void EffectsManager::OnFrame() {
    const auto isOver = [](const Played& one) {
        if (one.end > 0) return FrameTime::Now() >= one.end;
        const ParticleSystem* particles = one.object->GetInChildren<ParticleSystem>();
        return !particles || !particles->IsAlive();
    };
    for (auto& [name, all] : effects)
        for (const Played& one : std::vector(all))
            if (one.object && one.object->IsActiveSelf() && isOver(one)) one.object->SetActive(false);
}

void EffectsManager::ClearEffects() {
    for (auto& [name, all] : effects)
        for (const Played& one : std::vector(all))
            if (one.object) one.object->SetActive(false);
}
