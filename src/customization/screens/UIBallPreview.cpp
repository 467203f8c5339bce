#include "customization/screens/UIBallPreview.h"

#include "customization/screens/BallUiMainCustomization.h"
#include "engine/canvas/RectPlace.h"
#include "engine/objects/Layout.h"
#include "engine/picture/RenderTexture.h"

REGISTER(UIBallPreview) {
    FIELDS(stage, pixels, rolls);
}

void UIBallPreview::OnStart() {
    SceneObject* made = Layout::Create(stage);
    ball = made ? made->GetInChildren<BallUiMainCustomization>(true) : nullptr;
    Camera* camera = made ? made->GetInChildren<Camera>(true) : nullptr;
    ImageView* image = Get<ImageView>();
    if (!ball || !camera || !image) return;
    made->KeepAcrossScenes();
    const Vector2 size = RectPlace::Of(Object()).Size();
    const int width = size.y > 0 ? static_cast<int>(static_cast<float>(pixels) * size.x / size.y) : pixels;
    camera->target = RenderTexture::Create(width, pixels);
    image->SetSprite(&Sprite::From(camera->target));
    ball->Place(rolls);
}

void UIBallPreview::OnEnable() {
    if (ball) ball->Object().Root().SetActive(true);
}
void UIBallPreview::OnDisable() {
    if (ball) ball->Object().Root().SetActive(false);
}
void UIBallPreview::OnDestroy() {
    if (ball) ball->Object().Root().Destroy();
}

void UIBallPreview::OnPointerDown(PointerEvent&) {
    if (ball) ball->Hold();
}
void UIBallPreview::OnDrag(PointerEvent& event) {
    if (ball) ball->Push(event.delta);
}
