#pragma once

#include "engine/math/Vector.h"

class Canvas;
class RectPlace;

namespace ExtensionMethods {

/// Not-a-number becomes 0.
double ConvertFloatToDouble(float value);
/// The point of the line from a to b that is closest to c, seen from above: heights don't count, the answer has none.
/// `t` tells how far along the line it lies, 0..1.
Vector3 GetSpPoint(const Vector3& c, const Vector3& a, const Vector3& b, float& t);
/// From one place to the other, seen from above; not of length 1.
Vector3 XZLookDirection(const Vector3& startPosition, const Vector3& endPosition);

}  // namespace ExtensionMethods

namespace RectTransformExtensions {

/// The nearest canvas, on the rectangle itself or upwards as long as there are rectangles.
Canvas* GetCanvas(const RectPlace& rect);
/// Distances from the anchors; an infinite left or right keeps what is there.
void SetRectTransform(RectPlace& rect, float top, float bottom, float left, float right);

}  // namespace RectTransformExtensions
