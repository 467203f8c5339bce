#pragma once

#include <string>

#include "engine/picture/MeshRenderer.h"

class CharacterCustomizationHandler;
class GolfPlayer;
class InputBall;

/// The club that a participant strikes with: of those in the bag, the one for the land. It is drawn back beside the ball while the local
/// player aims, and swings at every shot. Stands below the participant, beside the handler that knows the bag.
class ClubModel final : public Component {
public:
    Ref<MeshRenderer> mesh;
    float beside = 0.3f;                 // the ball, while it isn't moved
    float mostDrawnBack = 0.6f;          // for a shot with full power
    float swing = 0.13f, follow = 0.3f;  // seconds: to the ball, and on until it is gone

    /// The club of this tag, as tools/clubs made it from its drawing.
    static void Wear(MeshRenderer& mesh, const std::string& tag);

    void OnStart() override;
    void OnLateFrame() override;

private:
    enum class Doing { Nothing, Aiming, Striking };

    void OnShot();
    bool Aim();
    void Strike(float seconds);
    /// `back` from the ball, against the shot; `aside` from the line of the shot.
    void Place(float back, float aside, float size);
    void TakeFromBag();

    Ref<GolfPlayer> player;
    Ref<CharacterCustomizationHandler> bag;
    Ref<InputBall> gesture;  // of the local player alone
    std::string shown;
    Doing doing = Doing::Nothing;
    Vector3 ball, direction{0, 0, 1};
    float drawnBack = 0, size = 0, time = 0;
};
