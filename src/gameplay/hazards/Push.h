#pragma once

#include "engine/math/Vector.h"

class RigidBody;
class SceneObject;
struct ForcePush;

/// A force given along the right, up and forward of a zone.
Vector3 OrientedForce(const SceneObject& zone, const Vector3& force);

/// The second push that a ball gets when it is faster than the zone wants.
void LimitSpeed(RigidBody& ball, const ForcePush& push);
