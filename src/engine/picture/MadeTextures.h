#pragma once

#include <optional>
#include <string_view>

#include "engine/picture/Image.h"

/// Pictures that need no file:
///
///     white, black, clear   one pixel
///     soft                  a white spot that fades towards its rim: glows, dust, shadows
///     dot, ring, star       other white shapes: drops, waves, sparks
///     streak                across a line: a bright middle, soft edges
///     grain                 grey noise that repeats without a seam
///     sunny                 the light on a ground that nobody has looked at (see course.mat)
///     even, dimples         slopes of a ball's skin: none, and those of a golf ball
std::optional<Image> MadeTexture(std::string_view name);
