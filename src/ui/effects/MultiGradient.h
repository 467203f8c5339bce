#pragma once

#include <memory>

#include "engine/canvas/ImageView.h"
#include "engine/math/Gradient.h"

class Texture;
struct Image;

/// Fills an image with a gradient of several colours, in any direction.
class MultiGradient final : public Component {
public:
    /// Powers of two.
    enum class TextureSize { _32 = 5, _64, _128, _256, _512, _1024, _2048 };

    void SetGradient(const Gradient& colors);
    void SetTextureSize(TextureSize size);
    void SetOffset(Vector2 offset);
    void SetAngle(float degrees);

    /// Writes the colours into the look-up texture anew.
    void Resample();
    const std::shared_ptr<Texture>& LookUp();
    /// The look-up texture as a file, for designers.
    std::string EncodeTextureToPNG() const;

    void OnWake() override;
    void OnEnable() override;

private:
    Image Sampled() const;
    void ApplyParametersToMaterial();

    Gradient gradient;
    TextureSize textureSize = TextureSize::_256;
    Vector2 offset;
    float angle = 0;
    NotCloned<std::shared_ptr<Texture>> texture;
    Ref<ImageView> imageComponent;
};
using MultiGradientTextureSize = MultiGradient::TextureSize;
VALUE_NAMES(MultiGradientTextureSize, _32, _64, _128, _256, _512, _1024, _2048)
