#include "debug/play/UIPhysicsDiagnosticsTool.h"

#include "debug/play/BallTrace.h"
#include "debug/play/UIDebug3DPlayer.h"
#include "engine/data/Numbers.h"
#include "engine/data/Text.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/storage/Settings.h"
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

void UIPhysicsDiagnosticsTool::OnWake() {
    UIDebugPage::OnWake();
    log = &DebugConsole::On(Object(), 190);
    frameRate = std::to_string(FrameRate::Target());
}

void UIPhysicsDiagnosticsTool::OnFrame() {
    const Match* match = Match::Instance();
    GolfPlayer* player = match ? match->ThePlayer.Get() : nullptr;
    if (player && !golfPlayer) Watch(*player);
    if (hasNumbersAboveBalls) UIDebug3DPlayer::ShowForAll(true);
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
    Inputs({{"Frames a second", frameRate, [this] { SetFrameRate(); }}, {"Force", force}, {"Angle", angle}});
    Buttons({{"Hit", [this] { Hit(); }}, {"Respawn", Respawn}});
    Switch("Shots in percent, from the next match on", Settings::Player().GetInt("PowerMeter") == 1,
           [](bool on) { Settings::Player().SetInt("PowerMeter", on ? 1 : 0); });
    Switch("Numbers above the balls", hasNumbersAboveBalls, [this](bool on) { UIDebug3DPlayer::ShowForAll(hasNumbersAboveBalls = on); });
}

void UIPhysicsDiagnosticsTool::SetFrameRate() {
    FrameRate::SetTarget(Numbers::ParseInt(frameRate).value_or(0));
    log->LogOnConsole(Format("[FPS = {}]", FrameRate::Target()), "yellow");
}

void UIPhysicsDiagnosticsTool::Hit() {
    if (!golfPlayer || !golfPlayer->CanShoot()) return log->LogOnConsole("The ball can't be hit now.", "yellow");
    const float power = NumberIn(force), degrees = NumberIn(angle);
    log->LogOnConsole(Format("[FORCE = {}]\n[ANGLE = {}]", power, degrees), "white");
    golfPlayer->OnShoot(power / 100, Quaternion::AngleAxis(degrees, Vector3::up) * Vector3::forward);
}

void UIPhysicsDiagnosticsTool::Respawn() {
    const Match* match = Match::Instance();
    if (!match || !match->ThePlayer || !match->ThePlayer->CupToReach()) return;
    match->ThePlayer->StartPositionID = 1;
    match->ThePlayer->MoveToSpawnPoint();
}

void UIPhysicsDiagnosticsTool::OnStart(RigidBody& ball) {
    if (trace) trace->Begin(ball);
    log->LogOnConsole("START: " + TextOf(ball.Position()), "red");
}
void UIPhysicsDiagnosticsTool::OnImpact(const Contact& contact) {
    if (trace) trace->Mark(contact);
    log->LogOnConsole("HIT POINT: " + TextOf(contact.point), "green");
}
void UIPhysicsDiagnosticsTool::OnStop(RigidBody& ball) {
    log->LogOnConsole("STOP: " + TextOf(ball.Position()), "blue-light");
}
