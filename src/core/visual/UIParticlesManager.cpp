#include "core/visual/UIParticlesManager.h"

#include <algorithm>

#include "core/utils/ListExtensions.h"
#include "engine/picture/ParticleSystem.h"

REGISTER(UIParticlesManager) {}

void UIParticlesManager::SubscribeParticleSystem(ParticleSystem& system, ParticleType type) {
    ListExtensions::InsertIfNotPresent(registeredParticles[type], Ref<ParticleSystem>(&system));
}

void UIParticlesManager::UnSubscribeParticleSystem(ParticleSystem& system, ParticleType type) {
    std::erase_if(registeredParticles[type], [&](const Ref<ParticleSystem>& other) { return other == &system; });
}

std::vector<ParticleSystem*> UIParticlesManager::Living(ParticleType type) {
    std::vector<ParticleSystem*> living;
    for (const Ref<ParticleSystem>& system : registeredParticles[type])
        if (system) living.push_back(system.Get());
    return living;
}

void UIParticlesManager::StopAllParticles(ParticleType type, bool clear) {
    for (ParticleSystem* system : Living(type)) system->Stop(true, clear);
}

void UIParticlesManager::PlayAllParticles(ParticleType type) {
    for (ParticleSystem* system : Living(type)) system->Play();
}

bool UIParticlesManager::IsPlayingParticles(ParticleType type) {
    std::vector<ParticleSystem*> living = Living(type);
    return std::any_of(living.begin(), living.end(), [](ParticleSystem* system) { return system->IsPlaying(); });
}
