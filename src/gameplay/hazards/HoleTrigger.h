#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"

/// In the cup: a ball that falls in has finished the hole.
class HoleTrigger final : public Component, public TriggerReceiver {
public:
    void OnTriggerEnter(Collider& ball) override;
};

/// Draws balls towards a point; the nearer, the stronger.
class Magnet final : public Component, public TriggerReceiver {
public:
    float MagnetForce = 0;
    Ref<SceneObject> ForcePoint;

    void OnTriggerStay(Collider& ball) override;
};
