#include "debug/play/UIPhysicsDiagnosticsTool.h"

#include "debug/play/BallTrace.h"
#include "engine/data/Numbers.h"
#include "engine/data/Text.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/time/FrameRate.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"

REGISTER(UIPhysicsDiagnosticsTool, UIDebugPage) {}

static std::string TextOf(const Vector3& place) {
    return Format("X: {:.3f}  Y: {:.3f}  Z: {:.3f}", place.x, place.y, place.z);
}
static float NumberIn(const std::string& text) {
    return static_cast<float>(Numbers::ParseFraction(text).value_or(0));
}

void UIPhysicsDiagnosticsTool::OnFrame() {
    const Match* match = Match::Instance();
    GolfPlayer* player = match ? match->ThePlayer.Get() : nullptr;
    if (player && !golfPlayer) Watch(*player);
    UIDebugPage::OnFrame();
}

void UIPhysicsDiagnosticsTool::Watch(GolfPlayer& player) {
    golfPlayer = &player;
    trace = &SceneObject::Create("BallTrace").Add<BallTrace>();
    if (Collider* collider = player.GetInChildren<Collider>(true))
        collider->Object().Add<Sensor>().CollisionEnter.Add(this, &UIPhysicsDiagnosticsTool::OnImpact);
    auto& movement = player.Object().Add<RigidbodyDiagnostics>();
    movement.StartMoving.Add(this, &UIPhysicsDiagnosticsTool::OnStart);
    movement.StopMoving.Add(this, &UIPhysicsDiagnosticsTool::OnStop);
}

void UIPhysicsDiagnosticsTool::Write() {
    Input("Frames a second", std::to_string(FrameRate::Target()), [this](const std::string& text) {
        FrameRate::SetTarget(Numbers::ParseInt(text).value_or(0));
        Log(Format("[FPS = {}]", FrameRate::Target()), "yellow");
    });
    Input("Force", Format("{}", force), [this](const std::string& text) { force = NumberIn(text); });
    Input("Angle", Format("{}", angle), [this](const std::string& text) { angle = NumberIn(text); });
    Buttons({{"Hit", [this] { Hit(); }}, {"Respawn", Respawn}});
    Line([this] {
        if (!golfPlayer) return std::string("There is no ball yet.");
        const RigidBody& ball = golfPlayer->BallRigidbody();
        return Format("{}  {:.2f} m/s", TextOf(ball.Position()), ball.Velocity().Length());
    });
    if (const Match* match = Match::Instance())
        for (const Ref<GolfPlayer>& player : match->GetPlayers())
            Line([player] {
                if (!player) return std::string("gone");
                return Format("{}: hole {}, {:.1f} m to go, {:.2f} m/s", player->PlayerDisplayName(), player->HoleCounter + 1,
                              player->DistanceFromGoal(), player->BallRigidbody().Velocity().Length());
            });
    for (const LogLine& line : lines) Line(line.text, line.colour);
}

void UIPhysicsDiagnosticsTool::Hit() {
    if (!golfPlayer || !golfPlayer->CanShoot()) return Log("The ball can't be hit now.", "yellow");
    Log(Format("[FORCE = {}]  [ANGLE = {}]", force, angle), "white");
    golfPlayer->OnShoot(force / 100, Quaternion::AngleAxis(angle, Vector3::up) * Vector3::forward);
}

void UIPhysicsDiagnosticsTool::Respawn() {
    const Match* match = Match::Instance();
    if (!match || !match->ThePlayer || !match->ThePlayer->CupToReach()) return;
    match->ThePlayer->StartPositionID = 1;
    match->ThePlayer->MoveToSpawnPoint();
}

void UIPhysicsDiagnosticsTool::OnStart(RigidBody& ball) {
    if (trace) trace->Begin(ball);
    Log("START: " + TextOf(ball.Position()), "red");
}
void UIPhysicsDiagnosticsTool::OnImpact(const Contact& contact) {
    if (trace) trace->Mark(contact);
    Log("HIT POINT: " + TextOf(contact.point), "green");
}
void UIPhysicsDiagnosticsTool::OnStop(RigidBody& ball) {
    Log("STOP: " + TextOf(ball.Position()), "blue-light");
}

void UIPhysicsDiagnosticsTool::Log(const std::string& text, const std::string& colour) {
    constexpr size_t most = 60;
    lines.push_front({text, colour});
    if (lines.size() > most) lines.pop_back();
    WriteAgain();
}
