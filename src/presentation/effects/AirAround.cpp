#include "presentation/effects/AirAround.h"

#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"
#include "engine/picture/ParticleSystem.h"

REGISTER(AirAround) {
    FIELDS(ahead);
}

void AirAround::OnLateFrame() {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const Vector3 place = camera->Object().Position();
    Object().SetPosition(place + camera->Object().Forward().Flat().Normalized() * ahead);

    constexpr float jump = 6, filled = 8;  // units in a frame; seconds that it takes until the air is full
    const bool hasJumped = Vector3::Distance(place, lastPlace) > jump;
    lastPlace = place;
    if (!hasJumped) return;
    for (ParticleSystem* system : Object().GetAllInChildren<ParticleSystem>()) {
        system->Simulate(filled, false);
        system->Play(false);
    }
}
