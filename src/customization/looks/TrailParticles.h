#pragma once

#include "engine/math/Vector.h"
#include "engine/objects/Component.h"

/// Drops particles of its object's system along the way that the object goes, none while it lies still.
class TrailParticles final : public Component {
public:
    float every = 0.1f;  // units of way

    void OnEnable() override;
    void OnLateFrame() override;

private:
    Vector3 last;
    float way = 0;  // since the last particle
};
