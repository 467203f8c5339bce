#pragma once

#include <string>

#include "engine/physics/Contact.h"
#include "gameplay/hazards/ForceZones.h"

/// The water of a pond: fast, flat balls skip over it, the others sink in.
class PondWaterBounce final : public Component, public TriggerReceiver {
public:
    void OnTriggerEnter(Collider& ball) override;
    void OnTriggerStay(Collider& ball) override;
    void OnTriggerExit(Collider& ball) override;

private:
    void Skip(GolfPlayer& player) const;
    void Sink(GolfPlayer& player) const;
};

/// Carries on a ball that has just skipped, until it touches something solid.
class PondGroundEffect final : public Component, public TriggerReceiver {
public:
    Ref<ForceTriggerData> Data;
    ForceTriggerType triggerType = ForceTriggerType::water;

    void OnTriggerEnter(Collider& ball) override { Push(ball); }
    void OnTriggerStay(Collider& ball) override { Push(ball); }
    void OnTriggerExit(Collider& ball) override;

private:
    void Push(Collider& ball) const;
};

/// Out of bounds: a ball that gets here comes back at once.
class RespawnTrigger final : public Component, public TriggerReceiver {
public:
    void OnTriggerEnter(Collider& ball) override;
};

/// A bumper: kicks off the balls that hit it.
class AddImpulseOnCollision final : public Component, public ContactReceiver {
public:
    float forceValue = 1;
    std::string soundName = "wood_bulkhead_hit";

    void OnContactBegin(const Contact& contact) override;
};
