#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/picture/GroundLight.h"
#include "engine/picture/MeshRenderer.h"

/// Lets the shade of trees and rocks fall on a ball that rolls through it.
class BallShade final : public Component {
public:
    Ref<MeshRenderer> ball;

    void OnLateFrame() override;

private:
    ReceivedLight Received() const;
    /// There the ground that the light was found for is the bottom: what floats above shades it, and not the ball.
    bool IsOverWater() const;

    uint32_t seenPlace = 0;
    const Material* seenMaterial = nullptr;
    ReceivedLight goal, shown;
};
