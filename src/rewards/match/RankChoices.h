#pragma once

#include <cstdint>
#include <map>
#include <span>

#include "rewards/match/UIRewardInfo.h"

/// Which lines of a ranking show their points, and which what decided between equal ones. Kept while the lines are filled anew.
class RankChoices {
public:
    void Clear() { showsPoints.clear(); }
    /// A line was tapped: all with its score change.
    void Toggle(std::span<const Ref<UIRewardInfo>> rows, int score);
    /// After the lines were filled. A shootout that is over shows its distances, until the player taps.
    void ShowAgain(std::span<const Ref<UIRewardInfo>> rows);

private:
    std::map<std::uint32_t, bool> showsPoints;  // by participant
};
