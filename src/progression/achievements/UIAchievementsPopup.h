#pragma once

#include <vector>

#include "engine/canvas/ImageView.h"
#include "menu/UIMissionBar.h"
#include "net/Question.h"
#include "ui/screens/UIObject.h"

class Achievement;

/// An achievement in the list: how far the player is on the way to its next level, and what that brings.
class UIAchievementItem final : public Component {
public:
    Ref<Text> tfTitle, tfDescr, tfReward;
    Ref<ImageView> imgIcon, imgReward;
    Ref<ImageView> imgMedal;  // of the last level that the player has collected
    Ref<UIMissionBar> bar;
    Ref<SceneObject> collectableBack, btCollect, goTick, gains;

    void Setup(int achievementId);
    void Signal_OnCollectRelease();

private:
    int id = 0;
    Question collecting;
};

/// All achievements of the player. Rewards of the levels that he has reached are collected here.
class UIAchievementsPopup final : public UIPopup {
public:
    Ref<Text> tfTitle;  // also counts
    Ref<SceneObject> list, btPlatform;
    std::string row = "achievementRow";  // a layout

    /// The platform shows them, too, beside those of other games.
    void Signal_OnPlatformRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    void ShowTitle();
};
