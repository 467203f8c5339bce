#include "engine/picture/RenderTexture.h"

#include "engine/picture/Figure.h"
#include "engine/picture/Material.h"
#include "engine/picture/Views.h"

std::shared_ptr<RenderTexture> RenderTexture::Create(int width, int height, const TextureOptions& options) {
    return std::shared_ptr<RenderTexture>(new RenderTexture(width, height, options));
}

void RenderTexture::Clear() {
    if (Gpu* gpu = Gpu::Current()) gpu->views->Clear(*this);
}

void RenderTexture::Blit(const std::shared_ptr<Texture>& source, const std::optional<Rect>& to, const std::optional<Rect>& from,
                         const std::shared_ptr<Material>& material) {
    Expect(source.get() != this, "a texture can't be drawn into itself");
    Gpu* gpu = Gpu::Current();
    if (!gpu || !source) return;

    auto w = static_cast<float>(width), h = static_cast<float>(height);
    auto sourceWidth = static_cast<float>(source->Width()), sourceHeight = static_cast<float>(source->Height());
    Rect place = to.value_or(Rect{0, 0, w, h}), part = from.value_or(Rect{0, 0, sourceWidth, sourceHeight});
    Rect uv{part.x / sourceWidth, part.y / sourceHeight, part.width / sourceWidth, part.height / sourceHeight};
    const FlatVertex corners[] = {{{place.x, place.y}, {uv.x, uv.y}, {}},
                                  {{place.XMax(), place.y}, {uv.XMax(), uv.y}, {}},
                                  {{place.XMax(), place.YMax()}, {uv.XMax(), uv.YMax()}, {}},
                                  {{place.x, place.YMax()}, {uv.x, uv.YMax()}, {}}};
    const uint32_t indices[] = {0, 1, 2, 0, 2, 3};
    static const std::shared_ptr<Material> plain = Material::Create("flat");

    Figure quad;
    quad.UseTriangles(corners, indices);
    quad.SetParts({{0, 6, material ? material : plain, source, {}}});
    quad.SetLayer(Figure::onScreen);
    Eye eye;
    eye.owner = &plain;
    eye.projection = Matrix4::Orthographic(0, w, 0, h, -1, 1);  // the first row of a texture lies at the renderer's lower edge
    eye.pixels = {0, 0, w, h};
    eye.layers = uint64_t{1} << Figure::onScreen;
    gpu->views->DrawAlone(quad, eye, *this);
}

Image RenderTexture::Read() const {
    Gpu* gpu = Gpu::Current();
    return gpu ? gpu->views->Read(const_cast<RenderTexture*>(this), width, height) : Image(width, height);
}
