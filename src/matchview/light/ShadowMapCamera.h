#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/objects/SceneObject.h"

class Camera;
class Light;
class Material;
class Projector;

/// Throws the sun's shadow of something that moves: a camera looks along the sun and draws the thing in black, and a projector lays that
/// picture on the course. Both stand on its object. What stands still has its shadow in the light of the course.
class ShadowMapCamera final : public Component {
public:
    std::vector<std::string> casters{"Moving"};  // layers
    std::vector<std::string> receivers;          // all others when none are named
    Ref<Light> dirLight;                         // the land's sun, or else the hole's
    float strength = 0.5f;                       // 0..1, for all shadows of the sun
    float extraSpace = -3;                       // from the thing, along the light
    Ref<SceneObject> receiverPosition;           // the thing's middle; the parent when empty
    bool UseLigtPosition = true;                 // false: stands as the next two say, below its parent
    Vector3 ProjecotrfixedRotation{128.714f, 136.833f, 0}, ProjecotrFixedPosition{1.711489f, 2.871134f, -1.824684f};

    float size = 1;       // half of the height that the picture needs
    float aspect = 1;     // its width by its height
    float reach = 6;      // how far behind the thing the shadow ends
    int pixels = 128;     // of the picture's height: few are soft
    bool changes = true;  // false: one picture does for ever, such as that of a thing that never turns

    void OnWake() override;
    void OnStart() override;
    void OnLateFrame() override;

private:
    void StandInTheLight();
    void OnAllHolesLoaded(bool success);
    bool IsNeeded() const;

    Ref<Camera> cam;
    Ref<Projector> projector;
    int frameCount = 0;  // with a picture in them
};

/// Keeps its object where another one is.
class ShadowFollow final : public Component {
public:
    Ref<SceneObject> Target;
    void OnLateFrame() override;
};
