#include "engine/picture/Lighting.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/picture/Material.h"
#include "engine/picture/Picture.h"
#include "engine/picture/Stage.h"
#include "engine/picture/Texture.h"

REGISTER(Light) {
    FIELDS(color, intensity, castsShadows, shadowStrength);
}

REGISTER(SceneLighting) {
    FIELDS(ambientMode, ambientIntensity, groundColor, equatorColor, skyColor, ambientLight, skybox, fog, fogColor, fogStart, fogEnd,
           mostFog);
}

void Light::OnEnable() {
    Stage::Current().lights.push_back(this);
}
void Light::OnDisable() {
    std::erase(Stage::Current().lights, this);
}

Light* Light::Sun() {
    const std::vector<Light*>& lights = Stage::Current().lights;
    auto strongest =
        std::max_element(lights.begin(), lights.end(), [](const Light* a, const Light* b) { return a->intensity < b->intensity; });
    return strongest == lights.end() ? nullptr : *strongest;
}

Lighting& Lighting::Current() {
    return Picture::Current().lighting;
}

namespace {

Color Scaled(const Color& color, float factor) {
    return {color.r * factor, color.g * factor, color.b * factor, 1};
}

/// Third-order spherical harmonics in one direction.
float FromProbe(const float* c, const Vector3& d) {
    return c[0] + c[1] * d.y + c[2] * d.z + c[3] * d.x + c[4] * d.x * d.y + c[5] * d.y * d.z + c[6] * (3 * d.z * d.z - 1) +
           c[7] * d.x * d.z + c[8] * (d.x * d.x - d.y * d.y);
}

Color Between(const Color& ground, const Color& equator, const Color& sky, float height) {
    return height > 0 ? Color::Lerp(equator, sky, height) : Color::Lerp(equator, ground, -height);
}

}  // namespace

Color Lighting::AmbientFrom(const Vector3& direction) const {
    switch (ambientMode) {
        case AmbientMode::Flat: return Scaled(ambientLight, ambientIntensity);
        case AmbientMode::Trilight: return Scaled(Between(groundColor, equatorColor, skyColor, direction.y), ambientIntensity);
        case AmbientMode::Custom: {
            const float* probe = ambientProbe.data();
            return Scaled({FromProbe(probe, direction), FromProbe(probe + 9, direction), FromProbe(probe + 18, direction), 1},
                          ambientIntensity);
        }
        case AmbientMode::Skybox: break;
    }
    // What the sky's colours leave in the shade: mostly white, with a hint of them.
    Color sky{0.55f, 0.62f, 0.70f, 1}, horizon{0.55f, 0.59f, 0.60f, 1}, ground{0.45f, 0.48f, 0.43f, 1};
    if (skybox && skybox->HasProperty("_SkyColor")) {
        sky = Scaled(Color::Lerp(Color::white, skybox->GetColor("_SkyColor"), 0.35f), 0.72f);
        horizon = Scaled(Color::Lerp(Color::white, skybox->GetColor("_HorizonColor"), 0.35f), 0.60f);
        ground = Scaled(Color::Lerp(Color::white, skybox->GetColor("_GroundColor"), 0.35f), 0.50f);
    }
    return Scaled(Between(ground, horizon, sky, direction.y), ambientIntensity);
}
