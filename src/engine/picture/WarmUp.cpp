#include "engine/picture/WarmUp.h"

#include <bit>

#include "engine/picture/ShaderInfo.h"
#include "engine/picture/Views.h"

void WarmUp::Step(const Eye& eye) {
    if (generation != Gpu::Generation()) {
        generation = Gpu::Generation();
        left = ShaderNames();
    }
    speck.reset();
    if (left.empty()) return;
    const std::shared_ptr<Material> material = Material::Create(left.back());
    left.pop_back();
    // Some drivers make a shader anew for another kind of texture: this one is as those of the courses.
    if (material->HasProperty("_Light")) material->SetTexture("_Light", Texture::Create(3, 5));

    // Its three corners lie in one place: nothing of it is ever seen, wherever a shader puts it.
    MeshFile nothing;
    nothing.vertices.resize(3);
    nothing.indices = {0, 1, 2};
    speck = std::make_unique<Figure>();
    speck->UseMesh(std::make_shared<const Mesh>(std::move(nothing)));
    speck->SetParts({{0, 3, material, nullptr, {}}});
    speck->SetPlace(eye.place);
    speck->SetOrder(1);  // it is there wherever the eye looks
    speck->SetLayer(std::countr_zero(eye.layers));
    speck->Show();
}
