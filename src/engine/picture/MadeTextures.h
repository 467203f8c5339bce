#pragma once

#include <string_view>

#include "engine/picture/Image.h"

/// A picture that needs no file, but some time to make:
///
///     white, black, clear   one pixel
///     soft                  a white spot that fades towards its rim: glows, dust, shadows
///     dot, ring, star       other white shapes: drops, waves, sparks
///     streak                across a line: a bright middle, soft edges
///     grain                 grey noise that repeats without a seam
///     sunny                 the light on a ground that nobody has looked at (see course.mat)
///     even, dimples         slopes of a ball's skin: none, and those of a golf ball
struct MadeTexture {
    std::string_view name;
    int width, height;
    Image (*make)();

    /// Null when no such picture is known.
    static const MadeTexture* Find(std::string_view name);
};
