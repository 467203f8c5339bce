#pragma once

#include <string>
#include <vector>

#include "engine/canvas/Text.h"
#include "seasons/leaderboards/LeaderboardsManager.h"
#include "seasons/leaderboards/UIBoardEmblem.h"
#include "ui/screens/UIObject.h"

/// A place of last week, and what it won. A tap shows the whole board.
class UILeaderboardPrizeItem final : public Component {
public:
    Ref<UIBoardEmblem> emblem;
    Ref<ImageView> positionImage, prizeImage;
    Ref<Text> tfPositionRank, tfLeaderboardType, tfPrize;

    void Setup(const LeaderboardsManager::Award& award);
    void Signal_LastWeekResultsRelease();

private:
    LeaderboardCategories category = LeaderboardCategories::World;
};

/// What last week has brought. However it closes, the player has it.
class UILeaderboardPrizePopup final : public UIPopup {
public:
    Ref<SceneObject> prizesContainer, collectBtn, collectFxPlaceholder;
    std::string item = "leaderboardPrizeItem";  // a layout

    void Signal_OnContinueRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override { Signal_OnContinueRelease(); }
    void PlayShowSound() override;

private:
    Routine Collect();

    std::vector<Ref<SceneObject>> items;
    bool collected = false;
};
