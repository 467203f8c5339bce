#pragma once

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "menu/UserPicture.h"
#include "seasons/leaderboards/Boards.h"

/// A player on a board. Nobody for an entry without an id.
class UILeaderboardItem final : public Component {
public:
    Ref<ImageView> medal, flagImage;
    Ref<Text> tfRank, tfName, tfTitle, tfLevel, tfWinnings;
    Ref<SceneObject> content, own, winnings;
    Ref<UserPicture> userImage;

    void SetData(const golf::leaderboard_entry& entry, LeaderboardCategories category, bool fromLastWeekResults);
    const golf::leaderboard_entry& Entry() const { return leaderboardEntry; }

    void Signal_OnButtonClick();

private:
    void SetupRank();

    golf::leaderboard_entry leaderboardEntry;
    bool isPlayer = false;
};
