#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"

class GolfPlayer;

/// Keeps the names of the others' balls out of the way: below the ball when another one lies above, faint while it covers a ball all the
/// same, and gone while its own lies in the cup. In a shootout everybody wants to read them: they are as large from afar, and stand one
/// above the other.
class LabelSpace final : public Component {
public:
    Ref<CanvasGroup> group;
    Ref<Text> text;

    void OnWake() override;
    void OnLateFrame() override;

private:
    enum class Balls { All, Resting };
    bool Covers(const Vector3& place, Balls balls) const;
    float WantedOpacity() const;
    void ChooseSide();
    void StayOnScreen();
    void ShowDistance();

    Ref<GolfPlayer> player;
    Vector3 usualScale;
};

/// An arrow that shows the player which ball is theirs, just before a hole can be played.
class UIPlayerIndicator final : public Component {
public:
    Ref<SceneObject> Pointer;  // in the ball's middle; holds the arrow
    Ref<SceneObject> Indicator;
    Ref<ClipPlayer> Anim;
    Ref<Text> TfLabel;

    Routine WaitForAnimation();

    void OnStart() override;

private:
    void OnHoleOpened();
    /// Another ball lies where the arrow comes from: it would point at that one.
    bool IsBallAbove() const;
    void PointFrom(bool below);

    Ref<GolfPlayer> player;
    RoutineHandle pointing;
};
