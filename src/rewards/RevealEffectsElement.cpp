#include "rewards/RevealEffectsElement.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/picture/ParticleSystem.h"
#include "presentation/UICamera3DManager.h"

REGISTER(RevealEffectsElement::EffectStruct) {
    FIELDS(effectType, parent, particleSystem, shakeDispatcher, toDisableWhenTurned);
}
REGISTER(RevealEffectsElement) {
    FIELDS(effectList);
}

void RevealEffectsElement::OnWake() {
    for (const EffectStruct& effect : effectList)
        if (Find(effect.effectType) != &effect) Log::Error("{} has two {} effects", ObjectName(), ::Name(effect.effectType));
}

const RevealEffectsElement::EffectStruct* RevealEffectsElement::Find(RevealEffectsTypes type) const {
    auto found = std::ranges::find(effectList, type, &EffectStruct::effectType);
    return found == effectList.end() ? nullptr : &*found;
}

std::vector<Ref<ParticleSystem>> RevealEffectsElement::GetParticleSystems(RevealEffectsTypes type) const {
    const EffectStruct* effect = Find(type);
    return effect ? effect->particleSystem : std::vector<Ref<ParticleSystem>>{};
}

ShakeDispatcher* RevealEffectsElement::GetShakeDispatcher(RevealEffectsTypes type) const {
    const EffectStruct* effect = Find(type);
    return effect ? effect->shakeDispatcher.Get() : nullptr;
}

void RevealEffectsElement::SetShakeDispatcherEnable(RevealEffectsTypes type, bool on) {
    if (ShakeDispatcher* dispatcher = GetShakeDispatcher(type)) dispatcher->isEnabled = on;
}

void RevealEffectsElement::SetBackOverEnable(RevealEffectsTypes type, bool on) {
    if (const EffectStruct* effect = Find(type))
        for (const Ref<SceneObject>& object : effect->toDisableWhenTurned) object->SetActive(on);
}

void RevealEffectsElement::SetActiveEffectByType(RevealEffectsTypes type, bool on) {
    if (const EffectStruct* effect = Find(type)) effect->parent->SetActive(on);
}
