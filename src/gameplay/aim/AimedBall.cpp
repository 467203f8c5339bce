#include "gameplay/aim/AimedBall.h"

#include "engine/picture/Camera.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"

GolfPlayer* AimedBall::Player() {
    if (Match* match = Match::Instance()) return match->ThePlayer.Get();
    return World::Exists() ? World::Current().FindFirst<GolfPlayer>() : nullptr;
}

Vector3 AimedBall::Place(const GolfPlayer& player) {
    return player.Looks().VisiblePlace();
}

Vector2 AimedBall::OnScreen(const GolfPlayer& player) {
    const Camera* camera = Camera::Main();
    return camera ? Vector2(camera->WorldToScreen(Place(player))) : Vector2{};
}

float AimedBall::CalculateAngleRotation(Vector2 touch, Vector2 ball) {
    const float angle = Vector3::Angle({0, 1, 0}, Vector3(ball - touch));
    return touch.x < ball.x ? -angle : angle;
}
