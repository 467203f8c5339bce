#pragma once

#include "customization/equipment/CharacterCustomizationHandler.h"

/// A ball in the menus that wears what the player wears. It turns as a finger pushes it and goes on for a while; or it rolls on and on, so
/// that its trail is seen, and stops for each new effect of the cup.
class BallUiMainCustomization final : public Component {
public:
    // Set by the layout
    Ref<CharacterCustomizationHandler> handler;
    Ref<SceneObject> turning;  // the mesh's holder
    Ref<SceneObject> eye;      // stands back for a trail, and farther for an effect of the cup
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
    Vector3 PlaceOfEye() const;

    bool isRolling = false;
    Vector2 push;
    float shiftTime = 0, pause = 0;  // seconds
    int shownSkin = -1, shownEffect = -1;
    static inline int places = 0;
};
