#include "presentation/stage/FillsView.h"

#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/RectPlace.h"
#include "engine/math/Scalar.h"
#include "engine/objects/TypeInfo.h"
#include "engine/picture/Camera.h"

REGISTER(FillsView) {
    FIELDS(distance);
}

void FillsView::Fill() {
    const Camera* eye = Camera::Seeing(Object().layer);
    if (!eye) return;
    const Vector2 size = Canvas::SizeOnScreen();
    const float height = 2 * distance * std::tan(eye->fieldOfView / 2 * Scalar::degreesToRadians);
    SceneObject& object = Object();
    RectPlace::Of(object).SetSize(size);
    object.SetPosition(eye->Object().Position() + eye->Object().Forward() * distance);
    object.SetRotation(eye->Object().Rotation());
    object.SetLocalScale(Vector3::one * (height / size.y));
}
