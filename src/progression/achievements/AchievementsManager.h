#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "config/player/BoxItem.h"
#include "core/scene/Manager.h"
#include "net/Question.h"
#include "progression/achievements/Achievement.h"

namespace golf {
struct achievement_reward_response;
struct new_achievement_response;
struct user_data;
}  // namespace golf

/// The player's achievements. Listens to what happens in the game, has each level that is reached confirmed by the server, and shows them
/// to the platform's own games service.
class AchievementsManager final : public Manager<AchievementsManager> {
public:
    /// The server has confirmed this level, counted from 0; the player has its reward.
    Event<const Achievement&, int> OnAchievementLeveledUp, OnAchievementRewardCollected;

    /// The ids of levels that the server knows as completed, and of those among them whose reward waits.
    void StartSession(const std::vector<int>& completed, const std::vector<int>& toCollect);
    /// The reward of the lowest level for which it waits. Whoever asks gets it as in IPurchases::Ended.
    Question ManageCollect(const Achievement& achievement, std::function<void(Prizes& reward)> collected);

    /// Null for one that this version of the game doesn't have.
    const Achievement* GetAchievement(int id) const;
    /// Those that players may know of, in their order.
    std::vector<std::shared_ptr<const Achievement>> GetAchievementsListCopy() const;
    int GetCollectableAchievementsCount() const;
    /// Levels of those that players may know of, and how many of them the player has collected.
    int GetTotalAchievementsCount() const;
    int GetCompletedAchievementsCount() const;

    /// The last four in which the player has reached a level, oldest first.
    std::vector<std::shared_ptr<const Achievement>> GetLatestAchievements() const;

    void OnWake() override;

private:
    void EnqueueLatestAchievement(const Achievement& achievement);
    void LoadFromServerLatestAchievements(const golf::user_data& profile);
    void SaveLatestAchievements(std::string_view ids);
    void TakeConfiguration();
    void OnAchievementEvent(std::string_view name, const ZOGameEvents::GameEventTriggerData& data);
    void ManageLevelUP(const Achievement& achievement);
    using LevelAnswer = Question::Answer<golf::new_achievement_response>;
    using RewardAnswer = Question::Answer<golf::achievement_reward_response>;
    void NewAchievementResponseReceived(int levelId, const LevelAnswer& answer);
    void RewardAchievementResponseReceived(int levelId, const RewardAnswer& answer, const std::function<void(Prizes& reward)>& collected);
    Achievement* Owner(int levelId) const;
    void ShowToPlatform();
    void SynchGooglePlayAchi(const Achievement& achievement);

    std::vector<std::shared_ptr<Achievement>> achievements;
    std::string playerId;
    std::set<int> asked;          // his levels whose answer is on its way, or will never be another one
    std::set<std::string> shown;  // that the platform knows as unlocked
};
