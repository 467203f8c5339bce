#include "matchview/light/BallShade.h"

#include "engine/picture/GroundLight.h"

REGISTER(BallShade) {
    Field("ball", &BallShade::ball);
}

void BallShade::OnLateFrame() {
    static const PropertyName reach = "_Reach";
    if (!ball || !ball->IsActiveAndEnabled()) return;
    const std::shared_ptr<Material> shown = ball->SharedMaterial();
    if (!shown || !shown->HasProperty(reach)) return;
    if (seenPlace == ball->Object().PlaceVersion() && seenMaterial == shown.get()) return;

    const ReceivedLight light = GroundLight::Below(ball->Object().Position()).value_or(ReceivedLight{});
    const Vector4 received{light.sun, light.sky, 0, 0};
    if (!(shown->GetVector(reach) == received)) ball->OwnMaterial()->SetVector(reach, received);
    seenPlace = ball->Object().PlaceVersion();
    seenMaterial = ball->SharedMaterial().get();
}
