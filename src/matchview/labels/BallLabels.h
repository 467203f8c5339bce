#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"

class GolfPlayer;

/// Keeps a ball's name out of the way: faint while it covers another ball, gone while its own lies in the cup.
class LabelSpace final : public Component {
public:
    Ref<CanvasGroup> group;
    Ref<Text> text;

    void OnWake() override;
    void OnLateFrame() override;

private:
    float Wanted() const;
    bool CoversABall() const;

    Ref<GolfPlayer> player;
};

/// An arrow that shows the player which ball is theirs, just before a hole can be played.
class UIPlayerIndicator final : public Component {
public:
    Ref<SceneObject> Indicator;
    Ref<ClipPlayer> Anim;
    Ref<Text> TfLabel;

    Routine WaitForAnimation();

    void OnStart() override;

private:
    void OnHoleOpened();

    RoutineHandle pointing;
};
