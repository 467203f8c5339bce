#pragma once

#include "engine/canvas/CanvasElement.h"

class CanvasPainter;

enum class CanvasSpace {
    Screen,  // over the pictures of all cameras
    Camera,  // the same size and place, but seen by the cameras that see its layer: particles and models may stand before and behind it
    World,   // a panel of its own size, anywhere
};
VALUE_NAMES(CanvasSpace, Screen, Camera, World)

/// The root of what is drawn flat: a whole screen, or a panel in the world.
///
/// A screen canvas is at least 640 x 960 units large and has the shape of the screen: 640 x 1138 on a phone of 9:16. In the world it lies
/// with its lower left corner in the origin, 100 units are one world unit: effects that fly through the world find their goals there.
/// Later siblings are drawn over earlier ones and get the taps. Canvases lie over each other by their order.
class Canvas final : public CanvasElement {
public:
    static constexpr Vector2 referenceSize{640, 960};
    static constexpr float worldUnitsPerUnit = 0.01f;

    CanvasSpace Space() const { return space; }
    void SetSpace(CanvasSpace value);
    int Order() const { return order; }
    void SetOrder(int value);
    /// False: drawn, but never touched.
    bool takesInput = true;

    /// The topmost canvas that an object stands on.
    static Canvas* Of(const SceneObject& object);

    /// How many draw calls its last picture took.
    int DrawCalls() const;

    /// Its own size follows the screen.
    bool FillsScreen() const { return space != CanvasSpace::World; }
    static Vector2 SizeOnScreen();
    /// Pixels of the screen per canvas unit; world panels are drawn as sharply as on a screen that they fill.
    static float ScaleFactor();

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class CanvasSystem;
    void FitToScreen();

    CanvasSpace space = CanvasSpace::Screen;
    int order = 0;
    NotCloned<std::shared_ptr<CanvasPainter>> painter;
};

/// Keeps the camera on its object framed on the canvases of CanvasSpace::Camera.
class CanvasCamera final : public Component {
public:
    float distance = 50;  // world units before the canvases

    void OnLateFrame() override;
};

/// Fades everything below it, and lets taps through or keeps them off. Groups inside groups multiply.
class CanvasGroup final : public CanvasElement {
public:
    float Alpha() const { return alpha; }
    void SetAlpha(float value) { alpha = value < 0 ? 0 : value > 1 ? 1 : value; }  // held within 0..1

    /// False: buttons and fields below look and act as if switched off.
    bool interactable = true;
    /// False: taps go through to what lies behind.
    bool blocksTouches = true;
    /// The groups around it don't count.
    bool ignoresParents = false;

    /// Whether all groups around an element let it be used.
    static bool LetsUse(const SceneObject& object);

private:
    float alpha = 1;
};

/// No child is seen or touched outside its rectangle.
class Mask final : public CanvasElement {
public:
    Edges margin;  // units by which the window is smaller than the rectangle
    /// Around the pivot of its rectangle.
    Rect Window() const;
};
