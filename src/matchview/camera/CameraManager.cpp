#include "matchview/camera/CameraManager.h"

#include "config/handlers/HoleConfigHandler.h"
#include "core/platform/PluginsUtils.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/match/Match.h"
#include "gameplay/state/GameConstants.h"
#include "matchview/camera/CameraAutoTracking.h"
#include "matchview/camera/CameraGoAway.h"
#include "matchview/camera/CameraGround.h"
#include "matchview/camera/CameraShake.h"
#include "net/GameStatus.h"
#include "presentation/CameraChoice.h"

namespace {

/// How the camera comes from the cup to the player: close by, or from farther away for those who shall see more.
struct Flight {
    float distance, height, wait, speed;
};
constexpr Flight usualFlight{2, 3, 0.5f, 1}, distantFlight{7, 4, 0.8f, 0.8f};
constexpr float shootoutWait = 2;

/// Starts and ends slowly.
float Softly(float share) {
    return share * share * (3 - 2 * share);
}

}  // namespace

REGISTER(CameraManager) {
    FIELDS(CameraContainer, Follow, Rotator, AutoTracking, GoAway, Ground, Shake, ShakeReach, MainCamera, Ears, RotationSettings);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Life

void CameraManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IMatchCamera>(this);
    RegisterStates();
    if (!PluginsUtils::IsAndroid64Bit()) return;
    UseLateUpdate = false;
    Follow->UseSpeedOffset = false;
}

void CameraManager::RegisterStates() {
    using State = GameplaycameraState;
    fsm.Target = this;
    fsm.AddState(State::Gameplay,
                 [](CameraManager&) {
                     if (InputsManager* inputs = InputsManager::Instance()) inputs->SetInputEnabled(true);
                 },
                 {}, {}, {});
    fsm.AddState(
        State::Aereal,
        [](CameraManager& self) {
            const Match* match = Match::Instance();
            self.aerealInShootoutHole = match && match->IsInShootoutHole();
            self.risenFor = 0;
        },
        [](CameraManager& self) { self.RiseAfterHole(); }, {}, {});
}

void CameraManager::OnStart() {
    if (StageManager* stage = StageManager::Instance()) {
        stage->CurrentHoleAssigned.Once(this, &CameraManager::OnHoleAssigned);
        stage->OnSceneMirroredModeChanged.Once(this, &CameraManager::Mirror);
    }
    if (Match* match = Match::Instance()) match->HoleOpened.Once(this, &CameraManager::OnHoleOpened);
    if (GolfPlayer* player = AimedBall::Player()) player->Spawned.Once(this, &CameraManager::OnSpawned);
    const InputsManager* inputs = InputsManager::Instance();
    if (inputs && inputs->InputBall) inputs->InputBall->Shot.Once(this, &CameraManager::OnShot);
    Initialize();
}

void CameraManager::Initialize() {
    GolfPlayer* player = AimedBall::Player();
    if (!player) return;
    MainCamera->Object().SetLocalPosition(player->Constants().CameraPositionOffset);
    if (!Rotator->Target) Rotator->Target = player->Looks().BallGfxTransform;
    if (!flight) Follow->Target = Rotator->Target;
    Follow->rb = &player->BallRigidbody();
    const InputsManager* inputs = InputsManager::Instance();
    const size_t gesture = inputs ? static_cast<size_t>(inputs->CurrentInputType) : RotationSettings.size();
    if (gesture < RotationSettings.size()) Rotator->SetDefaultParameter(RotationSettings[gesture]);
    originalPosition = GoAway->OriginalMainCameraLocalPosition = MainCamera->Object().LocalPosition();
    SetGameCameraState(GameplaycameraState::Gameplay);
}

void CameraManager::OnHoleAssigned(bool success) {
    if (!success) return;
    Initialize();
    SetGameplayCameraEnabled(true);
    Follow->CanMove = true;
}

void CameraManager::SetGameplayCameraEnabled(bool enabled) {
    MainCamera->SetEnabled(enabled);
}

bool CameraManager::EnableCameraRotation() const {
    return CameraChoice::TurnsByItself();
}

void CameraManager::SetGameCameraState(GameplaycameraState state) {
    fsm.SetState(state);
}

void CameraManager::SetGameCameraStateWithDelay(float seconds, GameplaycameraState state) {
    Start(SwitchDelayed(seconds, state));
}

Routine CameraManager::SwitchDelayed(float seconds, GameplaycameraState state) {
    co_await Seconds(seconds);
    SetGameCameraState(state);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// A frame

void CameraManager::OnFixedStep() {
    if (!UseLateUpdate) InternalUpdate();
}

void CameraManager::OnLateFrame() {
    if (UseLateUpdate) InternalUpdate();
}

void CameraManager::InternalUpdate() {
    if (!MainCamera->IsEnabled()) return;
    const float seconds = FrameTime::Delta();
    const bool snaps = Follow->SnapInstantly;
    fsm.Update();
    GoAway->DoUpdate(seconds);
    Follow->DoUpdate(seconds);
    Rotator->DoUpdate(seconds);
    AutoTracking->DoUpdate(seconds);
    if (Ground) Ground->DoUpdate(seconds, snaps);
    if (Shake) Shake->Object().SetLocalPosition(Shake->Noise() * ShakeReach);
    if (isMirrored) ApplyMirror();
}

void CameraManager::RiseAfterHole() {
    const GolfPlayer* player = AimedBall::Player();
    if (!player) return;
    const GameConstantsSO& values = player->Constants();
    const bool missesTarget = GameStatus::Is(GameStateTypes::PlayingLuckyShot) && !player->IsInHole;
    const Vector3 offset = missesTarget           ? values.GoToAirAfterHoleTarget_Position
                           : aerealInShootoutHole ? values.GoToAirAfterHole_ShootoutPosition
                                                  : values.GoToAirAfterHole_Position;
    constexpr float gettingGoing = 0.6f;  // seconds
    risenFor += FrameTime::Delta();
    const float rate = values.GoToAirAfterHole_lerpSpeed * std::min(1.0f, risenFor / gettingGoing);
    SceneObject& camera = MainCamera->Object();
    camera.SetLocalPosition(Vector3::Lerp(camera.LocalPosition(), originalPosition + offset, rate * FrameTime::Delta()));
}

Vector3 CameraManager::LookDirection() const {
    return Rotator->Object().Forward();
}

void CameraManager::OnSpawned(const Vector3& direction) {
    if (OverrideInLuckyShotMode) return;
    CameraContainer->SetForward(direction.Flat());
    Rotator->Object().SetLocalEulerAngles({});
}

bool CameraManager::IsTurning() const {
    return AutoTracking->IsTurning();
}

/// A hard hit is felt.
void CameraManager::OnShot(float power, const Vector3&) {
    constexpr float hard = 0.8f, lasting = 0.1f, dyingAway = 0.08f;  // seconds
    if (Shake && power > hard) Shake->StartShake(ShakeTypes::MoreDown, power, lasting, 0, dyingAway);
}

void CameraManager::Mirror(bool mirrored) {
    isMirrored = Rotator->IsInputInverted = mirrored;
    if (Ears) Ears->SetLocalEulerAngles({0, 0, mirrored ? 180.0f : 0.0f});
    MainCamera->ResetProjection();
    if (mirrored) ApplyMirror();
}

/// Anew in every frame: the window may have another shape by now.
void CameraManager::ApplyMirror() {
    Matrix4 flip;
    flip(0, 0) = -1;
    MainCamera->ResetProjection();
    MainCamera->SetProjection(MainCamera->Projection() * flip);
}

void CameraManager::PreRenderScene(const Vector3& from) {
    Start(DrawOnceFrom(from));
}

Routine CameraManager::DrawOnceFrom(Vector3 place) {
    SceneObject& camera = MainCamera->Object();
    const float farClip = MainCamera->farClip;
    const Vector3 position = camera.LocalPosition();
    const Quaternion rotation = camera.LocalRotation();
    MainCamera->SetEnabled(true);
    camera.SetPosition(place);
    camera.LookAt(place - Vector3::up, Vector3::forward);
    MainCamera->farClip = 3000;
    co_await EndOfFrame();
    MainCamera->farClip = farClip;
    MainCamera->Object().SetLocalPosition(position);
    MainCamera->Object().SetLocalRotation(rotation);
    MainCamera->SetEnabled(false);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// The flight that opens a hole

void CameraManager::OnHoleOpened() {
    Rotator->ResetValues();
    const GolfPlayer* player = AimedBall::Player();
    if (!player || !player->CurrentHole()) return;
    if (!GameStatus::Is(GameStateTypes::PlayingStandard) && !(GameStatus::Is(GameStateTypes::PlayingRush) && player->HoleCounter == 0))
        return;
    EndFlight();
    flight = Start(FlyFromCupToPlayer());
}

Routine CameraManager::FlyFromCupToPlayer() {
    const Match& match = *Match::Instance();
    const Hole& hole = *AimedBall::Player()->CurrentHole();
    const Flight way = match.CAMERA_INTRO_MORE_DISTANT ? distantFlight : usualFlight;
    const float wait = match.IsInShootoutHole() ? shootoutWait : way.wait;
    const float turn = match.CAMERA_INTRO_MORE_DISTANT && hole.Config() ? hole.Config()->CamStartRotation : 0;

    const Vector3 cup = hole.GetHoleGfxPosition(), player = Follow->TargetPlace();
    const Vector3 fromCup = Quaternion::AngleAxis(turn, Vector3::up) * (player - cup).Normalized();
    const Vector3 begin = cup + fromCup * way.distance + Vector3::up * way.height;
    const Quaternion end = Quaternion::Euler(0, Rotator->Object().LocalEulerAngles().y, 0);

    Rotator->SetEnabled(false);
    Rotator->Object().SetForward(-Vector3(fromCup.x, 0, fromCup.z));
    const Quaternion look = Rotator->Object().LocalRotation();
    BeginFlight(begin);
    co_await Seconds(wait);
    for (float t = 0; t < 1; t += FrameTime::Delta() * way.speed) {
        flightHandle->SetPosition(Vector3::Lerp(begin, player, Softly(t)));
        Rotator->Object().SetLocalRotation(Quaternion::Slerp(look, end, Softly(t)));
        co_await NextFrame();
    }
    Rotator->Object().SetLocalRotation(end);
    EndFlight();
}

Routine CameraManager::ShowAndReturn(Vector3 place, float wait, float seconds) {
    EndFlight();
    SetGameCameraState(GameplaycameraState::Gameplay);
    BeginFlight(place);
    co_await Seconds(wait);
    constexpr float overFlag = 2.5f, rising = 0.2f;  // units, and the part of the flight that it takes
    const Quaternion heading = CameraContainer->Rotation(), turned = Rotator->Object().LocalRotation();
    for (float t = 0; t < 1 && flightHandle; t += FrameTime::Delta() / seconds) {
        const Vector3 ball = AimedBall::Place(*AimedBall::Player());
        const float height = overFlag * Softly(std::min({t / rising, (1 - t) / rising, 1.0f}));
        flightHandle->SetPosition(Vector3::Lerp(place, ball, Softly(t)) + Vector3::up * height);
        const Hole* hole = AimedBall::Player()->CurrentHole();
        if (hole) TurnTowards(hole->GetHolePos() - ball, heading, turned, Softly(t));
        co_await NextFrame();
    }
    EndFlight();
}

/// From where the player left the camera.
void CameraManager::TurnTowards(Vector3 goal, const Quaternion& heading, const Quaternion& turned, float share) {
    goal.y = 0;
    if (goal == Vector3::zero) return;
    CameraContainer->SetRotation(Quaternion::Slerp(heading, Quaternion::LookRotation(goal), share));
    Rotator->Object().SetLocalRotation(Quaternion::Slerp(turned, Quaternion::identity, share));
}

void CameraManager::BeginFlight(const Vector3& from) {
    Match::Instance()->IsStartCameraAnimationActive = true;
    flightTarget = Follow->Target;
    flightHandle = &SceneObject::Create("Camera Handle");
    flightHandle->KeepAcrossScenes();
    flightHandle->SetPosition(from);
    Follow->Target = flightHandle;
    Follow->SnapInstantly = true;
}

void CameraManager::EndFlight() {
    if (!flightHandle) return;
    Follow->Target = flightTarget;
    Rotator->SetEnabled(true);
    flightHandle->Destroy();
    flightHandle = nullptr;
    if (Match* match = Match::Instance()) match->IsStartCameraAnimationActive = false;
    flight.Stop();
}

void CameraManager::OnDisable() {
    EndFlight();
}
