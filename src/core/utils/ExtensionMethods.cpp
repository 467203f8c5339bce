#include "core/utils/ExtensionMethods.h"

#include <cmath>
#include <limits>

#include "engine/canvas/Canvas.h"
#include "engine/objects/SceneObject.h"

namespace ExtensionMethods {

double ConvertFloatToDouble(float value) {
    return std::isnan(value) ? 0 : value;
}

Vector3 GetSpPoint(const Vector3& c, const Vector3& a, const Vector3& b, float& t) {
    Vector2 direction{b.x - a.x, b.z - a.z};
    Vector2 toPoint{c.x - a.x, c.z - a.z};
    float length = direction.SquaredLength();
    t = length > 0 ? Scalar::Clamp01(Vector2::Dot(toPoint, direction) / length) : 0;
    return {a.x + direction.x * t, 0, a.z + direction.y * t};
}

Vector3 XZLookDirection(const Vector3& startPosition, const Vector3& endPosition) {
    return {endPosition.x - startPosition.x, 0, endPosition.z - startPosition.z};
}

}  // namespace ExtensionMethods

namespace RectTransformExtensions {

Canvas* GetCanvas(const RectPlace& rect) {
    for (const SceneObject* object = &rect.Object(); object && RectPlace::Find(*object); object = object->Parent())
        if (Canvas* canvas = object->Get<Canvas>()) return canvas;
    return nullptr;
}

void SetRectTransform(RectPlace& rect, float top, float bottom, float left, float right) {
    constexpr float Keep = std::numeric_limits<float>::infinity();
    rect.SetOffsetMin({left == Keep ? rect.OffsetMin().x : left, bottom});
    rect.SetOffsetMax({right == Keep ? rect.OffsetMax().x : -right, -top});
}

}  // namespace RectTransformExtensions
