#include "debug/play/UIDebug3DPlayer.h"

#include "engine/data/Text.h"
#include "engine/objects/Layout.h"
#include "engine/objects/World.h"
#include "engine/physics/RigidBody.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/Hole.h"

REGISTER(UIDebug3DPlayer) {
    FIELDS(text);
}

void UIDebug3DPlayer::ShowForAll(bool on) {
    for (GolfPlayer* player : World::Current().FindAll<GolfPlayer>()) {
        auto* label = player->GetInChildren<UIDebug3DPlayer>(true);
        if (on && !label) Layout::Create("debug3DPlayer", &player->Object());
        if (!on && label) label->Object().Destroy();
    }
}

void UIDebug3DPlayer::OnWake() {
    player = GetInParents<GolfPlayer>(true);
}

/// The body of a ball is higher than its picture by the level of its hole.
void UIDebug3DPlayer::OnLateFrame() {
    constexpr float above = 0.42f;
    const Hole* hole = player->CurrentHole();
    const RigidBody& ball = player->BallRigidbody();
    const float yOffset = hole ? hole->CurrentLevelOffset() : 0;
    const Vector3 place = ball.Position() - Vector3::up * yOffset;
    Object().SetPosition(place + Vector3::up * above);
    constexpr double pace = 0.2;  // seconds: faster numbers can't be read
    if (FrameTime::Now() < nextText) return;
    nextText = FrameTime::Now() + pace;
    text->SetText(Format("{:.2f} m/s, {} shots of {}\n{:.2f}  {:.2f}  {:.2f}", ball.Velocity().Length(), player->ShotsCount(),
                         player->TotalShotsCount(), place.x, place.y, place.z));
}
