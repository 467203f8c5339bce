#pragma once

#include <vector>

#include "chat/ChatManager.h"
#include "rewards/match/RankChoices.h"

/// The ranking on the reward page, and what its players say. Who finishes later, or leaves, changes it while it stands.
class RewardRanking final : public Component {
public:
    std::vector<Ref<UIRewardInfo>> OthersRanks;  // from the winner down

    /// Listens as long as the page stands, and shows nothing yet.
    void Begin();
    /// One row after another; a tap brings the rest at once.
    Routine Appear();

private:
    size_t RowsToShow() const;
    void FillRows();
    void ShowAvatar(UIRewardInfo& row);
    void OnResultsChanged();
    void OnRankStopwatchClicked(int score);
    void OnChatMessageReceived(const ChatManager::ChatMessageInfo& message);

    RankChoices choices;
    bool isUp = false;       // all rows stand
    bool isChanged = false;  // while they came
};
