#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

/// What a match brought, on the reward page: the cup, and then one prize after another, each a little quicker than the one before.
/// What was seen stays on the page as a tag, so that a quick finger misses nothing.
class RewardPrizes final : public Component {
public:
    Ref<SceneObject> YouWin, Paper, seasonPointsFeedbackPosition;
    Ref<Text> WinText, XpText, GoldText, BoxText;
    Ref<ImageView> Cup, Ribbon, BoxIcon, BoxTagIcon;
    Ref<SceneObject> GoldReward, XpReward, BoxReward, BoxFull;
    Ref<ClipPlayer> BoxAnim;
    Ref<SceneObject> GoldTag, SeasonTag, XpTag, BoxTag;  // each has a text, but for the box

    /// Nothing of it is seen yet.
    void Begin();
    /// For the first three.
    Routine Congratulate();
    Routine Show();

private:
    void SetupBox();
    Routine ShowCoins();
    Routine ShowSeasonPoints();
    Routine ShowXp();
    Routine ShowLevels();
    Routine ShowBox();
    /// What stood large becomes its tag.
    Routine TurnInto(Ref<SceneObject> prize, Ref<SceneObject> tag);
    void Land();
    float NextBeat();

    float beat = 0;  // seconds
    Ref<SceneObject> flying;
    Vector3 flyingFrom;  // where it stands the next time
};
