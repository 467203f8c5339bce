#pragma once

#include <vector>

class Camera;
class FlatBatch;
class GroundLight;
class Light;
class Renderer;

/// All that is switched on and seen or needed for seeing, in the order in which it came. For this folder alone.
struct Stage {
    std::vector<Camera*> cameras;
    std::vector<Light*> lights;
    std::vector<Renderer*> renderers;
    std::vector<FlatBatch*> batches;
    std::vector<GroundLight*> grounds;

    static Stage& Current();
};
