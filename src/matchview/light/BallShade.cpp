#include "matchview/light/BallShade.h"

#include <algorithm>
#include <array>

#include "engine/physics/Physics.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/GolfPlayer.h"

REGISTER(BallShade) {
    FIELDS(ball);
}

bool BallShade::IsOverWater() const {
    const GolfPlayer* player = Get<GolfPlayer>();
    if (!player) return false;
    constexpr float above = 3, below = 20;  // a ball that touches a pond is inside of it, where no ray finds it
    std::array<RayHit, 16> hits;
    const Vector3 from = player->BallRigidbody().Object().Position() + Vector3::up * above;
    const int count = Physics::RaycastAll({from, -Vector3::up}, hits, above + below);
    return std::any_of(hits.begin(), hits.begin() + count, [](const RayHit& hit) { return hit.collider->Object().tag == "UnderWater"; });
}

ReceivedLight BallShade::Received() const {
    if (IsOverWater()) return {};
    return GroundLight::Below(ball->Object().Position()).value_or(ReceivedLight{});
}

void BallShade::OnLateFrame() {
    static const PropertyName reach = "_Reach";
    constexpr float changePerSecond = 8;
    if (!ball || !ball->IsActiveAndEnabled()) return;
    const std::shared_ptr<Material> worn = ball->SharedMaterial();
    if (!worn || !worn->HasProperty(reach)) return;
    if (seenPlace != ball->Object().PlaceVersion()) goal = Received();
    seenPlace = ball->Object().PlaceVersion();
    if (seenMaterial == worn.get() && shown.sun == goal.sun && shown.sky == goal.sky) return;

    const float step = changePerSecond * FrameTime::Delta();
    shown = {Scalar::MoveTowards(shown.sun, goal.sun, step), Scalar::MoveTowards(shown.sky, goal.sky, step)};
    const Vector4 received{shown.sun, shown.sky, 0, 0};
    if (!(worn->GetVector(reach) == received)) ball->OwnMaterial()->SetVector(reach, received);
    seenMaterial = ball->SharedMaterial().get();
}
