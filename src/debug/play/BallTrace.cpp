#include "debug/play/BallTrace.h"

#include "engine/objects/SceneObject.h"
#include "engine/physics/RigidBody.h"

REGISTER(Sensor) {}
REGISTER(RigidbodyDiagnostics) {}
REGISTER(BallTrace) {}

void RigidbodyDiagnostics::OnWake() {
    rigidbody = GetInChildren<RigidBody>(true);
}

void RigidbodyDiagnostics::OnFrame() {
    if (!rigidbody) return;
    const bool isSleeping = rigidbody->Velocity() == Vector3::zero;
    if (isSleeping == wasSleeping) return;
    wasSleeping = isSleeping;
    (isSleeping ? StopMoving : StartMoving).Raise(*rigidbody);
}

LineRenderer& BallTrace::Draw(const char* name, const Color& color) {
    LineRenderer& line = SceneObject::Create(name, &Object()).Add<LineRenderer>();
    line.widthMultiplier = width;
    line.colors = Gradient(color, color);
    return line;
}

void BallTrace::Begin(RigidBody& newBall) {
    while (Object().ChildCount() > 0) Object().Child(0)->DestroyNow();
    marks.clear();
    ball = &newBall;
    way = &Draw("way", Color{1, 0.85f, 0.2f, 1});
    speed = &Draw("speed", Color{1, 0.3f, 0.2f, 1});
    way->points = {newBall.Position()};
}

void BallTrace::Mark(const Contact& contact) {
    constexpr size_t most = 100;
    if (marks.size() >= most) return;
    LineRenderer& line = Draw("impact", Color{0.3f, 1, 0.3f, 1});
    line.points = {contact.point, contact.point + contact.normal * 0.5f};
    marks.emplace_back(&line.Object());
}

void BallTrace::OnFrame() {
    constexpr float secondsAhead = 0.2f, shortest = 0.02f;
    constexpr size_t most = 5000;
    if (!ball || !way) return;
    const Vector3 place = ball->Position();
    speed->points = {place, place + ball->Velocity() * secondsAhead};
    if ((place - way->points.back()).Length() > shortest && way->points.size() < most) way->points.push_back(place);
}
