#include "presentation/effects/VFXHandler.h"

#include "engine/picture/ParticleSystem.h"

REGISTER(VFXSandImpact) {}
REGISTER(VFXSandTrail) {}
REGISTER(VFXHandler) {
    FIELDS(vfxSandImpactTemplate, vfxSandTrailTemplate);
}

void VFX::OnWake() {
    particleSystem = Get<ParticleSystem>();
    originalScale = Object().LocalScale();
}

bool VFX::IsAlive() const {
    return particleSystem && particleSystem->IsAlive();
}

void VFX::Play() {
    if (particleSystem) particleSystem->Play();
}

void VFX::Stop() {
    if (particleSystem) particleSystem->Stop();
}

void VFX::SetScaleByCoeff(float scale) {
    Object().SetLocalScale(originalScale * scale);
}

void VFXSandImpact::OnFrame() {
    if (!IsAlive() && VFXHandler::instance) VFXHandler::instance->Recycle(*this);
}

void VFXHandler::OnWake() {
    if (instance) return Object().Destroy();
    instance = this;
    if (vfxSandImpactTemplate) Register(*vfxSandImpactTemplate);
    if (vfxSandTrailTemplate) Register(*vfxSandTrailTemplate);
}

void VFXHandler::OnDestroy() {
    if (instance == this) instance = nullptr;
}
