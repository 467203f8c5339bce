#pragma once

#include <functional>
#include <optional>

#include "engine/math/Rect.h"
#include "engine/picture/Texture.h"

class Material;

/// A texture that cameras and blits draw into. Transparent at first; (0, 0) is its upper left corner like that of every texture.
class RenderTexture final : public Texture {
public:
    static std::shared_ptr<RenderTexture> Create(int width, int height, const TextureOptions& options = {});

    /// Everything becomes transparent, before the next thing is drawn into it.
    void Clear();

    /// Draws a part of a texture into a rectangle of this one, through a material (as it is without one), blended over what is there.
    /// Both rectangles are in pixels, their (x, y) is the upper left corner and y grows downwards; everything when not given.
    void Blit(const std::shared_ptr<Texture>& source, const std::optional<Rect>& to = {}, const std::optional<Rect>& from = {},
              const std::shared_ptr<Material>& material = nullptr);

    /// What has been drawn so far; transparent without a renderer. Waits for the graphics card: for tools and tests.
    Image Read() const;

    bool IsRenderTexture() const override { return true; }

private:
    using Texture::Texture;
};
