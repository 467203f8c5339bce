#pragma once

#include "core/scene/Manager.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/PointerEvents.h"
#include "engine/picture/Camera.h"

class BallUiMainCustomization;

/// Shows the player's ball on a canvas, in three dimensions, on the image of its object. Fingers spin it.
class UIBallPreview final : public Component, public DragHandler, public PressHandler {
public:
    std::string stage = "ballStage";  // a layout: a BallUiMainCustomization with its camera
    int pixels = 256;                 // of the picture's height
    bool rolls = false;               // goes on and on, with its trail behind it

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    Ref<BallUiMainCustomization> ball;
};
