#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/TrailRenderer.h"

class GolfPlayer;
class PlayerUiObject;
class ShadowManager;

/// What is seen of a ball: its mesh with trails, label and shadow, below the body by the hole's level.
class BallLooks final : public Component {
public:
    // Set by the template
    Ref<SceneObject> BallGfxTransform;  // follows the body, never turns
    Ref<SceneObject> ballContainer;     // the ball itself: turns as it rolls, hidden while it is in the cup
    Ref<SceneObject> trailsContainer;
    Ref<SceneObject> plainTrail, waterTrail;  // of a ball that wears none, and after a skip over a pond
    Ref<MeshRenderer> BallMesh;
    Ref<PlayerUiObject> uiObjects;  // the label above the ball
    Ref<::ShadowManager> ShadowManager;
    bool Optimized = false;  // a developer's clone, without anything around it

    /// At the start of a hole.
    void SetupPlayerGfx();
    void SetupAllGfx(bool enabled);
    void SetGraphicElementsEnabled(bool enabled);
    void ShowBall();
    void HideBall();
    /// Where the ball is seen: what films or surrounds it looks there.
    Vector3 VisiblePlace() const;
    /// Puts the picture where the ball is, without waiting for the frame's end.
    void ShowWhereItIs();
    bool AreEffectsEnabled() const { return areEffectsEnabled; }

    /// As sharp as the configuration wants the local player's ball.
    void SharpenBall();
    /// Takes the trail that the ball wears now.
    void InitializePlayerTrail();
    void ResetTrails();
    /// Once the frame has moved the ball.
    void ResetTrailsSoon();
    void DisableTrail();
    void ShowWaterTrail(float seconds);
    void HideWaterTrail();

    /// -1 measures the distance to the flag now.
    void EnableDistanceText(bool show, double distance = -1);
    void PlayHoleEffect(SceneObject& flag);
    void OptimizeForEditor();

    /// The picture waits for the link while the body rolls on; for bots in matches with bots only.
    bool IsGfxFreezedForSilentReconnection() const { return isHeld; }
    void HoldStill(bool hold);

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    const GolfPlayer* LocalPlayer() const;
    void ShowOthersOnThisHole();
    void SwitchWaterTrail(bool on);
    Routine RestartTrails();
    Routine EndWaterTrail(float seconds);
    void OnMirrorChanged(bool mirrored);

    Ref<GolfPlayer> player;
    Ref<TrailRenderer> trail;
    Ref<SceneObject> holeEffect;  // the last one
    RoutineHandle waterTrailEnd;
    bool areEffectsEnabled = true, isVisible = true;
    bool waitsForLink = false;  // is held as soon as the ball lies still
    bool isHeld = false;
};
