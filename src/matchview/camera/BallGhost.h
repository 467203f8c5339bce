#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/picture/MeshRenderer.h"

class GolfPlayer;

/// Lets the player see their ball through a kerb or whatever else stands before it.
class BallGhost final : public Component {
public:
    Ref<MeshRenderer> ball;
    Ref<MeshRenderer> ghost;  // the same mesh at the same place, with the material "ballGhost"
    float opacity = 0.65f;

    void OnStart() override;
    void OnLateFrame() override;

private:
    bool IsBallHidden() const;
    /// The ghost wears what the ball wears.
    void Dress();

    Ref<GolfPlayer> player;
    float shown = 0;  // 0..1
};
