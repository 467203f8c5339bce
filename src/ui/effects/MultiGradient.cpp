#include "ui/effects/MultiGradient.h"

#include "engine/picture/Material.h"
#include "engine/picture/Texture.h"

REGISTER(MultiGradient) {
    Field("gradient", &MultiGradient::SetGradient);
    Field("textureSize", &MultiGradient::SetTextureSize);
    Field("offset", &MultiGradient::SetOffset);
    Field("angle", &MultiGradient::SetAngle);
}

void MultiGradient::SetGradient(const Gradient& colors) {
    gradient = colors;
    if (*texture) Resample();
}
void MultiGradient::SetTextureSize(TextureSize size) {
    textureSize = size;
    if (*texture) Resample();
}
void MultiGradient::SetOffset(Vector2 newOffset) {
    offset = newOffset;
    ApplyParametersToMaterial();
}
void MultiGradient::SetAngle(float degrees) {
    angle = degrees;
    ApplyParametersToMaterial();
}

void MultiGradient::OnWake() {
    imageComponent = Get<ImageView>();
    if (imageComponent) imageComponent->SetMaterial(Material::Create("gradient"));
}
void MultiGradient::OnEnable() {
    ApplyParametersToMaterial();
}

const std::shared_ptr<Texture>& MultiGradient::LookUp() {
    if (!*texture) Resample();
    return *texture;
}

Image MultiGradient::Sampled() const {
    Image line(1 << static_cast<int>(textureSize), 1);
    for (int x = 0; x < line.width; x++) line.At(x, 0) = ToColor32(gradient.At(static_cast<float>(x) / static_cast<float>(line.width - 1)));
    return line;
}

std::string MultiGradient::EncodeTextureToPNG() const {
    return Sampled().ToPng();
}

void MultiGradient::Resample() {
    Image line = Sampled();
    bool fits = *texture && (*texture)->Width() == line.width;
    if (fits)
        (*texture)->Update(0, 0, line);
    else
        texture = Texture::From(std::move(line));
    ApplyParametersToMaterial();
}

void MultiGradient::ApplyParametersToMaterial() {
    const std::shared_ptr<Material> material = imageComponent ? imageComponent->OwnMaterial() : nullptr;
    if (!material) return;
    if (!*texture) return Resample();  // comes back here
    Rect area{0, 0, 1, 1};
    if (const Sprite* sprite = imageComponent->GetSprite()) area = sprite->area;
    material->SetTexture("_AddedTex", *texture);
    material->SetVector("_SpriteRect", {area.x, area.y, 1 / area.width, 1 / area.height});
    material->SetFloat("_OffsetX", offset.x);
    material->SetFloat("_OffsetY", offset.y);
    material->SetFloat("_Angle", angle * Scalar::degreesToRadians);
}
