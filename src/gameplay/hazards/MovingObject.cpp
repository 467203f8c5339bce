#include "gameplay/hazards/MovingObject.h"

#include <cmath>

#include "engine/time/Clocks.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/BallSounds.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/state/MatchTime.h"

namespace {

constexpr float loudestImpact = 7;  // units a second
constexpr long mostStepsOff = 3;

}  // namespace

REGISTER(MovingObjectData) {
    FIELDS(Center, IsMoving, Speed, BounceForce, TotalDistance, AnimationCurve);
}
REGISTER(MonkeyMovingObstacleData) {
    FIELDS(Id, AnimationCursor, Direction);
}
REGISTER(MovingObject) {
    FIELDS(Gfx, MovingData, MonkeyData);
}
REGISTER(MovingCube, MovingObject) {}
REGISTER(RotatingObject, MovingObject) {
    FIELDS(doors);
}
REGISTER(PendulumObject, MovingObject) {
    FIELDS(maxHalfAngle);
}
REGISTER(MovingOBJManager) {}
REGISTER(MovingElementTrigger) {
    FIELDS(Id, ObstaclesThreshold, movingElements, focusWayPoints);
}

void MovingObject::OnEnable() {
    if (MovingOBJManager* manager = MovingOBJManager::Instance()) manager->Subscribe(*this);
}
void MovingObject::OnDisable() {
    if (MovingOBJManager* manager = MovingOBJManager::Instance()) manager->UnSubscribe(*this);
}
void MovingObject::OnFixedStep() {
    if (!MovingOBJManager::Instance()) Move(static_cast<float>(FrameTime::Now()));
}

void MovingObject::SyncGfx() {
    const Pose next{Object().Position(), Object().Rotation()};
    before = steppedAt < 0 ? next : now;
    now = next;
    steppedAt = FrameTime::Now();
}

void MovingObject::OnFrame() {
    if (!Gfx || steppedAt < 0) return;
    const float part = Scalar::Clamp01(static_cast<float>(FrameTime::Now() - steppedAt) / FrameTime::FixedStep());
    const Vector3 place = Vector3::Lerp(before.position, now.position, part);
    Gfx->SetPosition({place.x, Gfx->Position().y, place.z});
    Gfx->SetRotation(Quaternion::Slerp(before.rotation, now.rotation, part));
}

/// Off the obstacle: a ball that it runs into from behind goes on, the others turn round.
void MovingObject::OnContactBegin(const Contact& contact) {
    const GolfPlayer* player = GolfPlayer::Of(contact.other);
    if (!player) return;
    const Vector3 offTheObstacle = -contact.normal;
    Vector3 direction = player->Ground().LastVelocity.Normalized();
    if (Vector3::Dot(direction, offTheObstacle) < 0) direction = Vector3::Reflect(direction, offTheObstacle);
    const float volume = Scalar::Clamp01(player->BallRigidbody().Velocity().Length() / loudestImpact);
    player->BallRigidbody().AddForce(direction * MovingData.BounceForce, ForceMode::Impulse);
    if (Object().tag != "Ice") BallSound(*player, "wood_bulkhead_hit", 0, volume, volume);
}

void MovingCube::Initialize() {
    if (MovingData.Center)
        Object().SetPosition(MovingData.Center->Position() - MovingData.Speed.Normalized() * (MovingData.TotalDistance / 2));
}

void MovingCube::Move(float matchSeconds) {
    if (!MovingData.Center) return;
    const Vector3 way = Object().ToWorldVector(MovingData.Speed * matchSeconds);
    const Vector3 reach = way.Normalized() * (MovingData.TotalDistance / 2);
    const float legs = reach == Vector3::zero ? 0 : way.Length() / (2 * reach.Length());
    const float leg = std::floor(legs);
    const float side = std::fmod(leg, 2.0f) == 0 ? 1.0f : -1.0f;
    MonkeyData.AnimationCursor = legs - leg;
    MonkeyData.Direction = side > 0;
    const float eased = MovingData.AnimationCurve.At(MonkeyData.AnimationCursor);
    Object().SetPosition(MovingData.Center->Position() + reach * (side * (2 * eased - 1)));
    SyncGfx();
}

void RotatingObject::Move(float matchSeconds) {
    Object().SetLocalEulerAngles(MovingData.Speed * matchSeconds);
    const float sector = 360.0f / static_cast<float>(std::max(1, doors));
    MonkeyData.AnimationCursor = Scalar::Clamp01(Scalar::Repeat(MovingData.Speed.Length() * matchSeconds, sector) / sector);
    SyncGfx();
}

void PendulumObject::Initialize() {
    MonkeyData.Direction = true;
    Object().SetLocalEulerAngles(MovingData.Speed.Normalized() * maxHalfAngle);
}

void PendulumObject::Move(float matchSeconds) {
    const float swings = maxHalfAngle > 0 ? MovingData.Speed.Length() * matchSeconds / (2 * maxHalfAngle) : 0;
    const float cursor = (MovingData.AnimationCurve.At(Scalar::PingPong(swings, 1)) - 0.5f) * 2;
    Object().SetLocalEulerAngles(MovingData.Speed.Normalized() * (maxHalfAngle * cursor));
    MonkeyData.AnimationCursor = cursor;
    MonkeyData.Direction = cursor > prevCursor;
    prevCursor = cursor;
    SyncGfx();
}

void MovingOBJManager::Subscribe(MovingObject& obstacle) {
    movingObjectList.emplace_back(&obstacle);
}
void MovingOBJManager::UnSubscribe(MovingObject& obstacle) {
    std::erase_if(movingObjectList, [&](const Ref<MovingObject>& other) { return !other || other == &obstacle; });
}

void MovingOBJManager::OnMatchStart(const MatchTime& clock) {
    matchTime = &clock;
    steps = 0;
    for (const Ref<MovingObject>& obstacle : std::vector(movingObjectList))
        if (obstacle) obstacle->Initialize();
}
void MovingOBJManager::OnMatchEnded() {
    matchTime = nullptr;
}

/// Steps of physics are evenly apart, frames aren't. Obstacles go with the steps: so a shot ends where it ended before, however fast the
/// pictures come.
void MovingOBJManager::MonoFixedUpdate() {
    if (!*matchTime) return;
    const float now = static_cast<float>(++steps) * FrameTime::FixedStep();
    for (size_t i = 0; i < movingObjectList.size(); ++i)
        if (movingObjectList[i]) movingObjectList[i]->Move(now);
}

/// The match's clock sets them right when steps were lost, in a pause or in a very slow frame: they stand alike for everybody.
/// Those of a frame that took long come in the next one, and aren't lost.
void MovingOBJManager::OnFrame() {
    if (!*matchTime) return;
    const long due = std::lround(std::floor((*matchTime)->MatchTimeSEC() / FrameTime::FixedStep()));
    const bool isOff = std::abs(steps - due) > mostStepsOff;
    if (std::exchange(wasOff, isOff) && isOff) steps = due;
}

void MovingOBJManager::OnStart() {
    MonoEventsEngine::Add(*this);
}
void MovingOBJManager::OnDestroy() {
    MonoEventsEngine::Remove(*this);
    Manager::OnDestroy();
}

std::vector<MonkeyMovingObstacleData> MovingElementTrigger::GetMovingCubeDataArray() const {
    std::vector<MonkeyMovingObstacleData> phases;
    for (const Ref<MovingObject>& obstacle : movingElements) {
        if (!obstacle) return {};
        phases.push_back(obstacle->MonkeyData);
    }
    return phases;
}
