#pragma once

#include "engine/objects/Component.h"

/// On a canvas in the world: it fills what the camera of its layer sees, as a canvas of the screen does, but things may stand before it.
class FillsView final : public Component {
public:
    float distance = 14;  // from the camera, in world units

    void OnEnable() override { Fill(); }
    void OnLateFrame() override { Fill(); }

private:
    void Fill();
};
