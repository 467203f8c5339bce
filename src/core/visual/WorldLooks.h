#pragma once

#include <string>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/objects/Component.h"

class Camera;
class RectPlace;
class Renderer;

/// Faces the same way as the camera, so that its picture is always seen from the front.
class BillboardObject final : public Component {
public:
    Ref<Camera> cam;  // the main camera until it is set
    void OnLateFrame() override;
};

/// Moves the texture of a renderer across its surface, and back at the ends.
class ScrollingUVs final : public Component {
public:
    int materialIndex = 0;
    Vector2 uvAnimationRate{1, 0};  // a second
    Vector2 uvJumpRate;             // added at each turn of an axis that jumps
    bool jumpForX = false, jumpForY = false;
    std::string textureName = "_MainTex";
    bool autoRewind = true;
    Vector2 minUV, maxUV{1, 1};

    void OnEnable() override;
    void OnFrame() override;

private:
    void Advance(float Vector2::*axis, bool jumps);

    Vector2 direction{1, 1}, uvOffset;
};

/// Lets a text in the world fade away.
class FadeTextMesh final : public Component {
public:
    Color TextColor;
    float Delay = 0, Duration = 1;  // seconds, at 50 frames a second
    float StartAlpha = 1;

    void OnEnable() override;
    void OnFrame() override;

private:
    void Show();

    double startTime = 0;
    float alpha = 1;
};

/// Switches its object off after a while.
class DeactivateAfter final : public Component {
public:
    void Init(float seconds);
    void OnFrame() override;

private:
    double deactivateAt = -1;
};

/// Puts what its object shows before or behind other things that blend.
class SortingOrder final : public Component {
public:
    int SortingOrderNum = 0;
    void OnWake() override;
};

/// Moves the picture of a particle camera up on screens that are taller than 9:16.
class ParticleCameraRatioFitter final : public Component {
public:
    Ref<RectPlace> uiRatioReference;
    Ref<Camera> myCamera;
    void OnEnable() override;
};
