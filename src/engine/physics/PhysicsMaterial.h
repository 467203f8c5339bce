#pragma once

#include "engine/data/Enumeration.h"
#include "engine/objects/Asset.h"

/// What counts when two materials meet. When they disagree, the later one in this list decides.
enum class MaterialMix { Average, Minimum, Multiply, Maximum };
VALUE_NAMES(MaterialMix, Average, Minimum, Multiply, Maximum)

/// How a surface slides and bounces.
class PhysicsMaterial final : public Asset {
public:
    float friction = 0.6f;
    float bounciness = 0;  // part of the speed that is left after a bounce
    MaterialMix frictionMix = MaterialMix::Average;
    MaterialMix bounceMix = MaterialMix::Average;
};
