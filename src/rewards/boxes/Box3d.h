#pragma once

#include <vector>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Graphic.h"
#include "engine/objects/SceneObject.h"
#include "rewards/BoxData.h"

/// The box that is being opened, with its movements, its effects and the light around it.
class Box3d final : public Component {
public:
    Ref<SceneObject> spawnTr;  // where cards fly out
    Ref<SceneObject> fxLand, shadow;
    std::vector<Ref<Graphic>> lights;  // take the colour of the box
    Ref<ClipPlayer> dusk;              // falls while it shakes

    float untilItBursts = 0.9f;  // seconds after it was opened, as its clip has it

    /// Seconds after Setup, as the clip has it.
    static constexpr float untilItStands = 0.6f;

    /// Falls in. The model of the last box is used again when it's the same.
    void Setup(const BoxData& look, bool isGolden = false);
    /// Shakes, and bursts after a moment.
    void Open();
    /// Now. Nothing when it has burst already.
    void Burst();
    bool HasBurst() const { return hasBurst; }
    /// Gone, for the next one.
    void DestroyWithEffect();

private:
    void MakeModel();
    void PlayEffect(std::string_view part);
    Routine Land();
    Routine Shake();
    Routine Leave();
    SceneObject* MakeEffect(const std::string& layout) const;

    Ref<SceneObject> boxMdl, fxOpen, fxGolden;
    Ref<const BoxData> look;
    bool isGolden = false, hasBurst = false;
    RoutineHandle shaking, leaving;
};

/// The scene in which boxes are opened.
class OpenBoxes3DElements final : public Component {
public:
    Ref<Box3d> Box3DRef;
    Ref<SceneObject> CardsPositions;  // its children "_1Card", "_2Card"... hold the places of so many cards
    Ref<SceneObject> CardsRoot;
};
