#include "engine/picture/PictureRenderer.h"

#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"

REGISTER(PictureRenderer, FlatRenderer) {
    FIELDS(texture, area, size, pivot, color, flipX, flipY, facesCamera);
}

void PictureRenderer::Build(const Camera& eye) {
    if (!texture) return;
    const Quaternion& turn = facesCamera ? eye.Object().Rotation() : Object().Rotation();
    const Vector3& scale = Object().Scale();
    Vector3 right = turn * Vector3(size.x * scale.x / 2, 0, 0), up = turn * Vector3(0, size.y * scale.y / 2, 0);
    Vector3 center = Object().Position() + right * (1 - pivot.x * 2) + up * (1 - pivot.y * 2);
    AddQuad(center, flipX ? -right : right, flipY ? -up : up, area, ToColor32(color));
}
