#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/picture/Projector.h"

class GolfPlayer;

/// The ball's shadow: thrown onto the ground below for the local player, a blob that lies there for all others.
class ShadowManager final : public Component {
public:
    Ref<SceneObject> ShadowProjectorGO, ShadowBlobGO;
    Ref<Projector> ShadowProjector;
    bool IsDynamicShadow = false;  // a real one comes with the light: nothing to do
    float offset = 0.01f;          // of the blob above the ground
    float raydistance = 10;
    float shadowMultyplyer = 5;  // how far it is thrown for each unit that the ball is high
    float underwaterFadeDistance = 1.8f;

    void Enable();
    void Disable();

    void OnWake() override;
    void OnStart() override;
    void OnLateFrame() override;

private:
    void ApplyKind();
    void ThrowShadow();
    void LayBlob();

    Ref<GolfPlayer> player;
    bool isPlayer = false;
};
