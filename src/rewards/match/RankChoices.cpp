#include "rewards/match/RankChoices.h"

#include <algorithm>

void RankChoices::Toggle(std::span<const Ref<UIRewardInfo>> rows, int score) {
    for (const Ref<UIRewardInfo>& row : rows) {
        if (!row->HasRank() || row->Score() != score) continue;
        row->TogglePoints();
        showsPoints[row->PlayerId()] = row->IsShowingPoints();
    }
}

void RankChoices::ShowAgain(std::span<const Ref<UIRewardInfo>> rows) {
    for (const Ref<UIRewardInfo>& row : rows) {
        const auto choice = showsPoints.find(row->PlayerId());
        if (choice != showsPoints.end() && choice->second != row->IsShowingPoints()) row->TogglePoints();
    }
    const auto own = std::ranges::find_if(rows, [](const Ref<UIRewardInfo>& row) { return row->IsThePlayer(); });
    if (own != rows.end() && (*own)->HasFinishedShootout() && !showsPoints.contains((*own)->PlayerId())) Toggle(rows, (*own)->Score());
}
