#pragma once

#include "core/visual/UIParticlesManager.h"

/// The shop's effects are drawn over flat pictures: a popup that covers the shop switches them off while it is up.
namespace ShopParticles {

inline void Stop() {
    if (UIParticlesManager* particles = UIParticlesManager::Instance()) particles->StopAllParticles(ParticleType::Shop, true);
}
inline void Play() {
    if (UIParticlesManager* particles = UIParticlesManager::Instance()) particles->PlayAllParticles(ParticleType::Shop);
}

}  // namespace ShopParticles
