#pragma once

#include "engine/math/Vector.h"
#include "engine/objects/Component.h"

/// Keeps the particles below it around whoever looks: snowflakes, seeds, dust. They fly on where they are.
class AirAround final : public Component {
public:
    float ahead = 7;  // of the camera, level

    void OnLateFrame() override;

private:
    Vector3 lastPlace{0, -1000, 0};
};
