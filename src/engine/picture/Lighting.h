#pragma once

#include <array>
#include <memory>

#include "engine/data/Enumeration.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/objects/Component.h"

class Material;
class Texture;

enum class AmbientMode { Skybox = 0, Trilight = 1, Flat = 3, Custom = 4 };
VALUE_NAMES(AmbientMode, Skybox, Trilight, Flat, Custom)
enum class ReflectionMode { Skybox = 0, Custom = 1 };
VALUE_NAMES(ReflectionMode, Skybox, Custom)

/// The light that comes from everywhere, the sky and the fog: one record that is read and written as a whole.
struct Lighting {
    AmbientMode ambientMode = AmbientMode::Skybox;
    float ambientIntensity = 1;
    std::array<float, 27> ambientProbe{};  // for Custom: nine numbers each for red, green and blue, third-order spherical harmonics
    Color groundColor{0.42f, 0.46f, 0.36f, 1}, equatorColor{0.55f, 0.60f, 0.64f, 1}, skyColor{0.62f, 0.70f, 0.80f, 1};  // for Trilight
    Color ambientLight{0.6f, 0.6f, 0.6f, 1};                                                                            // for Flat
    ReflectionMode reflectionMode = ReflectionMode::Skybox;
    std::shared_ptr<Texture> customReflection;
    float reflectionIntensity = 1;
    std::shared_ptr<Material> skybox;  // the material "sky" when empty
    bool fog = false;
    Color fogColor{0.80f, 0.92f, 0.97f, 1};
    float fogStart = 30, fogEnd = 160, mostFog = 0.85f;

    /// Of the world as it is drawn now.
    static Lighting& Current();

    /// The colour of the light on a surface that faces this way.
    Color AmbientFrom(const Vector3& direction) const;
};

/// Gives the world the lighting of a scene when the scene wakes.
class SceneLighting final : public Component, public Lighting {
public:
    void OnWake() override { Lighting::Current() = *this; }
};

/// The sun: shines along its object's forward direction, wherever the object stands.
class Light final : public Component {
public:
    Color color{1, 0.96f, 0.86f, 1};
    float intensity = 0.66f;
    bool castsShadows = true;
    float shadowStrength = 0.75f;

    void OnEnable() override;
    void OnDisable() override;
    /// The strongest one that is on; null without one.
    static Light* Sun();
};
