#include "matchview/camera/BallGhost.h"

#include <algorithm>
#include <array>

#include "engine/objects/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/picture/Camera.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/GolfPlayer.h"

REGISTER(BallGhost) {
    FIELDS(ball, ghost, opacity);
}

void BallGhost::OnStart() {
    player = Get<GolfPlayer>();
}

bool BallGhost::IsBallHidden() const {
    const Camera* camera = Camera::Main();
    if (!camera || !player->IsPlayer() || player->IsInHole || player->IsInHoleTrigger()) return false;
    if (player->HasCompletedShootout()) return false;  // it may lie in the cup
    // What is solid stands higher than its picture.
    const Vector3 body = player->BallRigidbody().Object().Position(), level = body - player->Looks().VisiblePlace();
    const Vector3 eye = camera->Object().Position() + level;
    constexpr float farthest = 12;  // nobody looks for it from far away
    if (Vector3::Distance(eye, body) > farthest) return false;
    const float radius = player->BallRadius();
    const auto isHidden = [&](float height) {
        const Vector3 way = body + Vector3::up * (height * radius) - eye;
        return static_cast<bool>(Physics::Raycast({eye, way.Normalized()}, way.Length() - 1.2f * radius,
                                                  Layers::Mask("Ground", "Environment"), Triggers::Ignore));
    };
    return isHidden(0) || isHidden(0.8f) || isHidden(-0.5f);
}

void BallGhost::Dress() {
    static const std::array<PropertyName, 8> values{"_Color",     "_SpecularColor", "_Gloss", "_Reach",
                                                    "_ShiftTime", "_Tint1",         "_Tint2", "_Tint3"};
    static const std::array<PropertyName, 3> textures{"_MainTex", "_Normal", "_ChannelMask"};
    const std::shared_ptr<Material> worn = ball->SharedMaterial(), own = ghost->OwnMaterial();
    if (!worn || !own) return;
    for (const PropertyName& value : values)
        if (worn->HasProperty(value)) own->SetVector(value, worn->GetVector(value));
    for (const PropertyName& texture : textures)
        if (worn->HasProperty(texture)) own->SetTexture(texture, worn->GetTexture(texture));
    own->SetMainColor(worn->MainColor().WithAlpha(shown * opacity));
}

void BallGhost::OnLateFrame() {
    constexpr float changePerSecond = 6;
    if (!player || !ball || !ghost) return;
    shown = Scalar::MoveTowards(shown, IsBallHidden() ? 1.0f : 0.0f, changePerSecond * FrameTime::Delta());
    ghost->Object().SetActive(shown > 0);
    if (shown > 0) Dress();
}
