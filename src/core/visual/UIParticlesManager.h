#pragma once

#include <map>
#include <vector>

#include "core/scene/Manager.h"
#include "engine/data/Enumeration.h"

class ParticleSystem;

enum class ParticleType { Shop = 0, LuckyShot = 1 };
VALUE_NAMES(ParticleType, Shop, LuckyShot)

/// Groups of particle systems that stop while something opens over them.
class UIParticlesManager final : public Manager<UIParticlesManager> {
public:
    void SubscribeParticleSystem(ParticleSystem& system, ParticleType type);
    void UnSubscribeParticleSystem(ParticleSystem& system, ParticleType type);
    void StopAllParticles(ParticleType type, bool clear);
    void PlayAllParticles(ParticleType type);
    bool IsPlayingParticles(ParticleType type);

private:
    /// Those that are left of a group.
    std::vector<ParticleSystem*> Living(ParticleType type);

    std::map<ParticleType, std::vector<Ref<ParticleSystem>>> registeredParticles;
};
