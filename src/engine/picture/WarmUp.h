#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/picture/Figure.h"

struct Eye;

/// Draws a speck with one more shader in each of the first frames. A shader is compiled when it is first drawn: without this, the frame
/// that opens a course would compile a dozen at once, and stand still. For this folder alone.
class WarmUp {
public:
    /// Before every frame; nothing once all are known.
    void Step(const Eye& eye);
    bool IsDone() const { return generation == Gpu::Generation() && left.empty(); }

private:
    std::vector<std::string> left;  // shaders
    std::unique_ptr<Figure> speck;
    unsigned generation = 0;  // of the renderer
};
