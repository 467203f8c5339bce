#pragma once

#include "seasons/leaderboards/LeaderboardListAdapter.h"
#include "seasons/leaderboards/UIBoardEmblem.h"
#include "ui/screens/UIObject.h"

/// Who led a board when the last week ended.
class UILeaderboardLastWeekResultsPopup final : public UIPopup {
public:
    Ref<LeaderboardListAdapter> list;
    Ref<UIBoardEmblem> emblem;
    Ref<SceneObject> ScrollSection, NoResultsGo;

    static void Open(LeaderboardCategories category);

    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    LeaderboardCategories leaderboardCategory = LeaderboardCategories::World;
};
