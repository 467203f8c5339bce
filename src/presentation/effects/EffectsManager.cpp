#include "presentation/effects/EffectsManager.h"

#include <algorithm>

#include "engine/objects/Layout.h"
#include "engine/picture/ParticleSystem.h"

REGISTER(EffectsManager) {}

SceneObject* EffectsManager::AddEffect(std::string_view name, const Vector3& position, float scale) {
    auto known = instances.find(name);
    if (known == instances.end()) known = instances.emplace(std::string(name), std::vector<Ref<SceneObject>>()).first;
    std::vector<Ref<SceneObject>>& all = known->second;
    std::erase_if(all, [](const Ref<SceneObject>& effect) { return !effect; });
    auto free = std::ranges::find_if(all, [](const Ref<SceneObject>& effect) { return !effect->IsActiveSelf(); });
    SceneObject* effect = free != all.end() ? free->Get() : Layout::Create(name, &Object());
    if (!effect) return nullptr;
    if (free == all.end()) all.emplace_back(effect);
    effect->SetActive(false);  // starts anew in its new place
    effect->SetPosition(position);
    effect->SetLocalScale(Vector3::one * scale);
    effect->SetActive(true);
    effect->name = std::string(name) + "_" + std::to_string(++usedEffects);
    return effect;
}

void EffectsManager::OnFrame() {
    for (auto& [name, all] : instances)
        for (const Ref<SceneObject>& effect : std::vector(all)) {
            if (!effect || !effect->IsActiveSelf()) continue;
            const ParticleSystem* particles = effect->GetInChildren<ParticleSystem>();
            if (!particles || !particles->IsAlive()) effect->SetActive(false);
        }
}

void EffectsManager::ClearEffects() {
    for (auto& [name, all] : instances)
        for (const Ref<SceneObject>& effect : std::vector(all))
            if (effect) effect->SetActive(false);
}
