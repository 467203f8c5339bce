#include "customization/looks/TrailParticles.h"

#include "engine/objects/SceneObject.h"
#include "engine/picture/ParticleSystem.h"

REGISTER(TrailParticles) {
    FIELDS(every);
}

namespace {

constexpr float farthestStep = 2;  // whoever goes farther in one frame was put there

}  // namespace

void TrailParticles::OnEnable() {
    last = Object().Position();
    way = 0;
}

void TrailParticles::OnLateFrame() {
    const Vector3 here = Object().Position();
    const float step = (here - last).Length();
    last = here;
    if (step > farthestStep || every <= 0) return;
    way += step;
    const int count = static_cast<int>(way / every);
    way -= static_cast<float>(count) * every;
    ParticleSystem* particles = count > 0 ? Get<ParticleSystem>() : nullptr;
    if (particles) particles->Emit(count);
}
