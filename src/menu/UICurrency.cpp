#include "menu/UICurrency.h"

#include <cmath>

#include "engine/math/Random.h"
#include "engine/time/Clocks.h"
#include "menu/UICurrencyFeedback.h"

REGISTER(UICurrency) {}

namespace {

float FlatDistance(const Vector3& a, const Vector3& b) {
    return Vector2::Distance({a.x, a.y}, {b.x, b.y});
}

}  // namespace

void UICurrency::Setup(CurrencyTypes kind, UICurrencyFeedback& owner, const Vector3& spawnPosition, const CurrencyAnimation& data) {
    Random& random = Random::Shared();
    type = kind;
    currencyFeedback = &owner;
    AnimationData = data;
    IgnoreHeaderUpdate = false;
    speed = random.Fraction(owner.SpeedMin, owner.SpeedMax);
    speedCurrent = random.Fraction(-0.8f, 0);  // below 0 it waits
    Object().SetLocalScale(IsHardCurrency() ? gemScale : startScale);
    float x = random.Fraction(-1, 1), y = random.Fraction(-0.7f, 0.7f);
    firstDestination = spawnPosition + Vector3(x, y, 0);
    reachedFirstDestination = false;
}

void UICurrency::OnFrame() {
    constexpr float turnSpeed = 300;  // degrees a second
    constexpr float hurry = 300;      // times faster after a second near its place
    constexpr float near = 8, arrived = 0.15f, atFirstDestination = 0.01f;
    const float delta = FrameTime::Delta(), turn = turnSpeed * delta;
    Object().SetLocalRotation(Object().LocalRotation() * Quaternion::Euler({turn, turn, turn}));
    Object().SetLocalScale(Vector3::Slerp(Object().LocalScale(), destScale, delta * 2));
    speedCurrent = Scalar::Lerp(speedCurrent, speed, delta * 2);

    Vector3 position = Object().Position();
    if (!reachedFirstDestination) {
        if (FlatDistance(position, firstDestination) < atFirstDestination)
            reachedFirstDestination = true;
        else
            MoveTo(Vector3::Lerp(position, firstDestination, delta * speedCurrent * 8));
        return;
    }
    MoveTo(Vector3::Slerp(position, {destination.x, destination.y, position.z}, Scalar::Clamp01(delta * speedCurrent)));
    float distance = FlatDistance(Object().Position(), destination);
    if (distance < near) speedCurrent *= std::pow(hurry, delta);
    if (distance < arrived) currencyFeedback->CurrencyArrived(*this);
}

void UICurrency::MoveTo(const Vector3& position) {
    Object().SetPosition({position.x, position.y, Object().Position().z});
}
