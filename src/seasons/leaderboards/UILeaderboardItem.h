#pragma once

#include <memory>

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "protocol/Leaderboards.h"
#include "social/friends/UIFriendButtons.h"

/// A place on a board. Nobody is shown for an entry without an id.
struct BoardRow {
    using ScoreType = golf::leaderboard_score_configuration::score_type;

    golf::leaderboard_entry entry;
    std::shared_ptr<FriendData> someone = nullptr;  // a friend whom the player can challenge here
    ScoreType score = ScoreType::winnings;
};

class UILeaderboardItem final : public Component {
public:
    Ref<ImageView> posMarker, flagImage, scoreIcon, friendScoreIcon;
    Ref<Text> tfRank, nameText, RankLeagueText, levelText, winningsText, tfFriendWinnings;
    Ref<SceneObject> content, own, winnings, friendWinnings, onlineStatusObj;
    Ref<UIFriendButtons> buttons;

    void Setup(const BoardRow& row);
    const std::string& UserId() const { return shown.entry.user_id; }
    /// As he is at this moment.
    void ShowFriend();
    void Signal_OnButtonClick();

private:
    void SetupRank();

    BoardRow shown;
};
