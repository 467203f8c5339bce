#pragma once

#include "config/Enumerations.h"
#include "engine/animation/Animator.h"
#include "engine/objects/SceneObject.h"

/// The box that is being opened, with its movements and effects.
class Box3d final : public Component {
public:
    Ref<SceneObject> spawnTr;  // where cards fly out
    Ref<SceneObject> fxLand, shadow;

    // Seconds, as the clips of the boxes have it: after Setup, and after Open.
    static constexpr float untilItStands = 0.6f;
    static constexpr float untilItBursts = 0.62f;

    /// Falls in. The model of the last box is used again when it's the same.
    void Setup(BoxCategory category, bool isGolden);
    void Open();
    /// Gone, for the next one.
    void DestroyWithEffect();

private:
    void MakeModel();
    Routine Land();
    Routine Burst();
    SceneObject* MakeEffect(const std::string& layout) const;

    Ref<SceneObject> boxMdl, fxOpen, fxGolden;
    BoxCategory category = BoxCategory::common;
    bool isGolden = false;
};

/// The scene in which boxes are opened.
class OpenBoxes3DElements final : public Component {
public:
    Ref<Box3d> Box3DRef;
    Ref<SceneObject> CardsPositions;  // its children "_1Card", "_2Card"... hold the places of so many cards
    Ref<SceneObject> CardsRoot;
};
