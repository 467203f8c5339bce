#include "core/visual/CanvasLooks.h"

#include <algorithm>

#include "engine/canvas/ImageView.h"

REGISTER(ImageColor) {
    FIELDS(ImgColor);
}
REGISTER(CustomContentSizeFitter) {
    FIELDS(maxSize);
}
REGISTER(UIGradient) {
    FIELDS(GradientType, Offset);
    Field("startColor", &UIGradient::SetStartColor);
    Field("endColor", &UIGradient::SetEndColor);
}

void ImageColor::OnFrame() {
    if (auto* image = Get<ImageView>(); image && image->GetColor() != ImgColor) image->SetColor(ImgColor);
}

void CustomContentSizeFitter::OnFrame() {
    RectPlace& place = RectPlace::Of(Object());
    float width = std::min(place.PreferredWidth(), maxSize);
    if (width != place.SizeDelta().x) place.SetSizeDelta({width, place.SizeDelta().y});
}

void UIGradient::SetStartColor(const Color& value) {
    startColor = value;
    MarkForRebuild();
}

void UIGradient::SetEndColor(const Color& value) {
    endColor = value;
    MarkForRebuild();
}

void UIGradient::Change(CanvasMesh& mesh) {
    if (mesh.vertices.empty()) return;
    float Vector2::*axis = GradientType == Type::Vertical ? &Vector2::y : &Vector2::x;
    auto [least, most] = std::minmax_element(mesh.vertices.begin(), mesh.vertices.end(), [&](const CanvasVertex& a, const CanvasVertex& b) {
        return a.position.*axis < b.position.*axis;
    });
    float start = least->position.*axis, length = most->position.*axis - start;
    if (length <= 0) return;
    for (CanvasVertex& vertex : mesh.vertices)
        vertex.color = ToColor32(Color::Lerp(endColor, startColor, (vertex.position.*axis - start) / length - Offset));
}
