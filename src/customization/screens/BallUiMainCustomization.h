#pragma once

#include "customization/equipment/CharacterCustomizationHandler.h"

/// A ball in the menus that wears what the player wears. It turns as a finger pushes it and goes on for a while; or it rolls on and on, so that
/// its trail is seen, and stops for each new effect of the cup.
class BallUiMainCustomization final : public Component {
public:
    // Set by the layout
    Ref<CharacterCustomizationHandler> handler;
    Ref<SceneObject> turning;  // the mesh's holder
    Ref<SceneObject> eye;      // goes back while an effect of the cup is shown
    float speedmult = 0.3f;    // degrees for each pixel of a push

    /// Where nothing else is seen.
    void Place(bool rolls);
    void Hold() { push = {}; }
    void Push(Vector2 pixels);

    void OnStart() override;
    void OnFrame() override;

private:
    void OnBallChanged();
    void ShowHoleEffect();
    void MoveEye(float delta);

    bool isRolling = false;
    Vector2 push;
    float shiftTime = 0, pause = 0;  // seconds
    float distance = 0;              // of the eye: 0 at the ball, 1 where effects are seen whole
    int shownSkin = -1, shownEffect = -1;
    static inline int places = 0;
};
