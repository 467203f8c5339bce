#pragma once

#include <vector>

#include "core/scene/MonoEventsEngine.h"
#include "engine/data/Enumeration.h"
#include "engine/math/Curve.h"
#include "engine/objects/Asset.h"
#include "engine/physics/RigidBody.h"
#include "gameplay/hazards/MovingObject.h"

class GolfPlayer;
class ParticleSystem;

enum class ForceFieldMode { Attractive, Repulsive };
VALUE_NAMES(ForceFieldMode, Attractive, Repulsive)

/// Draws bodies to its middle or drives them off, in matches and outside.
class ForceField final : public Component, public IMonoFixedUpdate {
public:
    ForceFieldMode forceFieldMode = ForceFieldMode::Attractive;
    std::uint32_t layerMask = 0;
    float force = 5;
    float radius = 0.3f;  // the configuration has the last word
    float disactivationDistance = 0.1f;
    bool considerPositionY = false;

    bool Enabled() const override { return IsActiveAndEnabled(); }
    void MonoFixedUpdate() override;
    void OnStart() override;
    void OnDestroy() override;
};

/// How a zone pushes the balls in it. A zone that pushes on and on adds the ball's own speed too, which more than makes up for all drag:
/// it needs a MaxVelocity and a ReductionVelocity below 0.
struct ForcePush {
    ::ForceMode ForceMode = ::ForceMode::Force;
    Vector3 Force;                 // to the right, up and forward
    float MaxVelocity = 1;         // faster balls get a second push along their way:
    float ReductionVelocity = 10;  // this times the speed to the power of FrictionExponent
    float FrictionExponent = 1.2f;
    bool ContinuousForce = true;  // in every step, or once when they come in
};
class ForceTriggerData final : public Asset, public ForcePush {};

enum class ForceTriggerType { water, wind, gravity };
VALUE_NAMES(ForceTriggerType, water, wind, gravity)

/// A current or a wind along the object's axes. Nobody shoots from flowing water.
class ForceTrigger final : public Component, public TriggerReceiver {
public:
    Ref<ForceTriggerData> Data;
    ForceTriggerType triggerType = ForceTriggerType::water;

    void OnTriggerEnter(Collider& ball) override;
    void OnTriggerStay(Collider& ball) override;
    void OnTriggerExit(Collider& ball) override;
};

class ForceGeyserData final : public Asset, public ForcePush {
public:
    Curve ForceCurve;                 // over one round
    float fxTimeLoop = 4;             // seconds of a round
    float ApplyForceDelay = 0;        // where in it the match begins
    float ApplyForceLevel = 0.8f;     // from this strength on it pushes
    float EnableEffectLevel1 = 0.1f;  // above this one it warns
    float EnableEffectLevel2 = 0.6f;  // above this one it is seen to erupt
    float maxTimeForEffect2 = 0.5f;   // part of a round after which no warning begins
    bool EnableMinForce = true;       // fast balls and strong clubs get a greater push forward:
    float MinShotForce = 5, MaxShotForceClub1 = 7.2f, MaxShotForceClub2 = 10;
};

/// Throws up who stands on it, by the match's clock.
class ForceGeyser final : public MovingObject, public TriggerReceiver {
public:
    Ref<ForceGeyserData> Data;
    std::vector<Ref<ParticleSystem>> syncronizedEffectsPre, syncronizedEffects;

    void Move(float matchSeconds) override;
    void OnContactBegin(const Contact&) override {}  // balls go through it
    void OnTriggerEnter(Collider& ball) override;
    void OnTriggerStay(Collider& ball) override;
    void OnTriggerExit(Collider& ball) override;

private:
    void ShowStrength(float cursor);
    void ApplyForce(GolfPlayer& ball);
    Vector3 ForwardPush(const GolfPlayer& ball) const;
    bool IsErupting() const { return curvevalue >= Data->ApplyForceLevel; }

    float curvevalue = 0;
    std::vector<Ref<GolfPlayer>> thrown;  // who had their push and hasn't left yet
    bool isJustEntered = false, isPlayng1 = false, isPlayng2 = false;
};
