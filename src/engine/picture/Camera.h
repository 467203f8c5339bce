#pragma once

#include <memory>
#include <optional>

#include "engine/data/Enumeration.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Ray.h"
#include "engine/math/Rect.h"
#include "engine/objects/Component.h"

class Material;
class RenderTexture;

/// What a camera does before it draws: shows the sky, fills its rectangle with a colour, or draws over what is there already.
/// What it draws lies in front of what earlier cameras drew, in any case.
enum class CameraClear { Sky, Color, Nothing };
VALUE_NAMES(CameraClear, Sky, Color, Nothing)

/// Looks along its object's forward direction. Its numbers may be changed at any time; all answers follow at once, with or without a
/// renderer. Screen points are pixels from the lower left corner, y upwards; their z is the distance from the camera along its forward
/// direction.
class Camera final : public Component {
public:
    /// The first active camera whose object has the tag "MainCamera"; null when there is none.
    static Camera* Main();
    /// The active camera that draws last among those that see this layer: through it fingers reach what stands there.
    static Camera* Seeing(int layer);

    float fieldOfView = 60;  // vertical, in degrees
    bool orthographic = false;
    float orthographicSize = 5;  // half of the height that it sees
    float nearClip = 0.3f, farClip = 1000;
    int depth = 0;               // cameras draw in this order, the lowest first
    uint32_t cullingMask = ~0u;  // one bit for each layer
    Rect viewport{0, 0, 1, 1};   // the part of the screen or target, 0..1
    CameraClear clear = CameraClear::Sky;
    Color background{0.2f, 0.3f, 0.5f, 1};
    std::shared_ptr<RenderTexture> target;  // the screen when empty
    std::shared_ptr<Material> replacement;  // everything solid is drawn with this material instead of its own
    bool shadows = true;
    bool isLeisurely = false;  // 30 pictures a second will do, unless something else on the screen moves

    /// Sees as the other one does from now on; places and switches stay.
    void CopyFrom(const Camera& other);

    /// Width by height. Follows the viewport until it is set.
    float Aspect() const;
    void SetAspect(float aspect) { ownAspect = aspect; }

    /// A projection of one's own stays as it is, whatever field of view and aspect do, until it is reset. One that mirrors turns no face
    /// inside out.
    Matrix4 Projection() const;
    void SetProjection(const Matrix4& projection) { ownProjection = projection; }
    void ResetProjection() { ownProjection.reset(); }
    bool HasOwnProjection() const { return ownProjection.has_value(); }

    /// The pixels that it draws on.
    Rect PixelRect() const;

    Vector3 WorldToScreen(const Vector3& point) const;
    Vector3 ScreenToWorld(const Vector3& point) const;
    Ray ScreenToRay(Vector2 point) const;
    /// The same with 0..1 in place of pixels.
    Vector3 WorldToViewport(const Vector3& point) const;
    Vector3 ViewportToWorld(const Vector3& point) const;
    Ray ViewportToRay(Vector2 point) const;

    bool Sees(int layer) const { return cullingMask >> layer & 1; }
    /// By name; no others are seen from then on.
    void SetSeenLayers(const std::vector<std::string>& layers);

    /// Draws once, now, also while it is switched off.
    void Render();

    /// Around every picture that this camera draws; the scene may still be changed in the first.
    Event<> BeforeRender, AfterRender;

    void OnEnable() override;
    void OnDisable() override;

private:
    Matrix4 ViewToWorld() const;

    std::optional<float> ownAspect;
    std::optional<Matrix4> ownProjection;
};
