#pragma once

#include <functional>
#include <vector>

#include "MeshBuilder.h"

// What buildings are put together from, beside the solids of a MeshBuilder.

using Paint = std::function<Color(int side, int ring)>;
Paint Stripes(const Color& first, const Color& second);
Paint Bands(const Color& first, const Color& second);

/// A round thing in facets. The profile leads upwards: radius and height.
void Turned(MeshBuilder& mesh, const Vector3& foot, const std::vector<Vector2>& profile, int sides, const Paint& paint);

/// A saddle roof along x, open below.
void Roof(MeshBuilder& mesh, float halfLength, float eaves, float ridge, float reach, const Color& front, const Color& back);
