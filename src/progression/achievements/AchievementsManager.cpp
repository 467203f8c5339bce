#include "progression/achievements/AchievementsManager.h"

#include <algorithm>
#include <utility>

#include "config/ConfigurationHandlers.h"
#include "config/document/ConfigurationParser.h"
#include "config/player/PlayerData.h"
#include "core/gameevents/AchievementEvent.h"
#include "engine/data/Numbers.h"
#include "engine/data/TextParts.h"
#include "engine/storage/Settings.h"
#include "menu/doors/GamesPlatform.h"
#include "net/login/OnGetUserInfo.h"
#include "protocol/Message.h"
#include "protocol/Missions.h"
#include "protocol/Profile.h"
#include "rewards/Delivery.h"

using golf::req;

REGISTER(AchievementsManager) {}

void AchievementsManager::OnWake() {
    Manager::OnWake();
    AchievementEvent.Add(this, &AchievementsManager::OnAchievementEvent);
    OnGetUserInfo::OwnProfileReceived.Add(this, &AchievementsManager::LoadFromServerLatestAchievements);
}

// The player's levels

void AchievementsManager::StartSession(const std::vector<int>& completed, const std::vector<int>& toCollect) {
    TakeConfiguration();
    if (std::exchange(playerId, PlayerData::Instance()->Id()) != PlayerData::Instance()->Id()) asked.clear();
    for (int levelId : completed) {
        Achievement* achievement = Owner(levelId);
        if (!achievement) continue;
        const int level = *achievement->IndexOf(levelId);
        achievement->Complete(level);
        if (std::ranges::find(toCollect, levelId) == toCollect.end()) achievement->Collect(level);
    }
    for (const auto& achievement : achievements) ManageLevelUP(*achievement);  // reached when nobody could ask any more
    if (IGamesPlatform* platform = RoomAbove<IGamesPlatform>()) platform->SignedIn.Once(this, &AchievementsManager::ShowToPlatform);
    ShowToPlatform();
}

void AchievementsManager::TakeConfiguration() {
    const int version = VersionMatrix::Current();
    achievements.clear();
    for (const AchievementConfig& config : ConfigurationHandlers::Current().AchievementsConfigs->GetAchievementsList()) {
        const bool isForThisVersion =
            version >= config.minClientVersion && (config.maxClientVersion < 1 || version <= config.maxClientVersion);
        if (isForThisVersion && !GetAchievement(config.ID)) achievements.push_back(std::make_shared<Achievement>(config));
    }
}

const Achievement* AchievementsManager::GetAchievement(int id) const {
    const auto found = std::ranges::find_if(achievements, [id](const auto& achievement) { return achievement->Config.ID == id; });
    return found == achievements.end() ? nullptr : found->get();
}

std::vector<std::shared_ptr<const Achievement>> AchievementsManager::GetAchievementsListCopy() const {
    std::vector<std::shared_ptr<const Achievement>> list;
    std::ranges::copy_if(achievements, std::back_inserter(list), [](const auto& achievement) { return !achievement->Config.hidden; });
    std::ranges::stable_sort(list, {}, [](const auto& achievement) { return achievement->Config.UISortingOrder; });
    return list;
}

int AchievementsManager::GetCollectableAchievementsCount() const {
    return static_cast<int>(std::ranges::count_if(achievements, [](const auto& achievement) { return achievement->GetIsCollectable(); }));
}

int AchievementsManager::GetTotalAchievementsCount() const {
    int levels = 0;
    for (const auto& achievement : GetAchievementsListCopy()) levels += static_cast<int>(achievement->Config.LevelIds.size());
    return levels;
}

int AchievementsManager::GetCompletedAchievementsCount() const {
    int levels = 0;
    for (const auto& achievement : GetAchievementsListCopy()) levels += achievement->LocalCollected() + 1;
    return levels;
}

// The latest ones. The device keeps their ids, "3,7,1"; the server's word holds.

static std::string KeyOfLatest() {
    return PlayerData::Instance()->Id() + "LatestAchievements";
}

std::vector<std::shared_ptr<const Achievement>> AchievementsManager::GetLatestAchievements() const {
    std::vector<std::shared_ptr<const Achievement>> latest;
    const std::string ids = Settings::Player().GetText(KeyOfLatest(), "none");
    for (std::string_view id : TextParts::All(ids, ',')) {
        const auto found = std::ranges::find_if(
            achievements, [number = Numbers::ParseInt(id)](const auto& achievement) { return achievement->Config.ID == number; });
        if (found != achievements.end()) latest.push_back(*found);
    }
    return latest;
}

void AchievementsManager::EnqueueLatestAchievement(const Achievement& achievement) {
    constexpr size_t LATEST_ACHI_AMOUNT = 4;
    if (achievement.Config.hidden) return;
    auto latest = GetLatestAchievements();
    std::erase_if(latest, [&](const auto& other) { return other->Config.ID == achievement.Config.ID; });
    if (latest.size() >= LATEST_ACHI_AMOUNT) latest.erase(latest.begin());
    std::string ids;
    for (const auto& other : latest) ids += std::to_string(other->Config.ID) + ",";
    SaveLatestAchievements(ids + std::to_string(achievement.Config.ID));
}

void AchievementsManager::LoadFromServerLatestAchievements(const golf::user_data& profile) {
    if (!profile.latest_achievements.empty()) SaveLatestAchievements(profile.latest_achievements);
}

void AchievementsManager::SaveLatestAchievements(std::string_view ids) {
    Settings::Player().SetText(KeyOfLatest(), ids);
}

Achievement* AchievementsManager::Owner(int levelId) const {
    const auto found =
        std::ranges::find_if(achievements, [levelId](const auto& achievement) { return achievement->IndexOf(levelId).has_value(); });
    return found == achievements.end() ? nullptr : found->get();
}

void AchievementsManager::OnAchievementEvent(std::string_view name, const ZOGameEvents::GameEventTriggerData& data) {
    for (const auto& achievement : std::vector(achievements))
        if (achievement->Config.ActionType == name && achievement->Compute(data)) {
            SynchGooglePlayAchi(*achievement);
            ManageLevelUP(*achievement);
        }
}

// The server

void AchievementsManager::ManageLevelUP(const Achievement& achievement) {
    for (int levelId : achievement.CheckCompletionUpdate()) {
        if (!asked.insert(levelId).second) continue;
        Question::Ask<req::new_achievement_response>(golf::Message<req::new_achievements>(levelId), this,
                                                     [=, this](const auto& answer) { NewAchievementResponseReceived(levelId, answer); });
    }
}

void AchievementsManager::NewAchievementResponseReceived(int levelId, const LevelAnswer& answer) {
    using Response = golf::new_achievement_response;
    Achievement* achievement = Owner(levelId);
    const Response told = answer.Told() ? *answer.Told() : Response{.status = Response::internal_error};
    if (told.status == Response::internal_error) asked.erase(levelId);  // the next step asks again, if it isn't confirmed by then
    if (!achievement || (told.status != Response::success && told.status != Response::already_awarded)) return;
    const int reached = *achievement->IndexOf(levelId);
    for (int level = achievement->LocalCompleted() + 1; level <= reached; level++) {
        achievement->Complete(level);
        EnqueueLatestAchievement(*achievement);
        OnAchievementLeveledUp.Raise(*achievement, level);
    }
    SynchGooglePlayAchi(*achievement);
}

Question AchievementsManager::ManageCollect(const Achievement& achievement, std::function<void(Prizes&)> collected) {
    if (!achievement.GetIsCollectable()) return {};
    const int levelId = achievement.Config.LevelIds[static_cast<size_t>(achievement.LocalCollected() + 1)];
    return Question::Ask<req::achievement_reward_response>(
        golf::Message<req::achievement_reward_request>(levelId), this,
        [=, this, collected = std::move(collected)](const auto& answer) { RewardAchievementResponseReceived(levelId, answer, collected); });
}

void AchievementsManager::RewardAchievementResponseReceived(int levelId, const RewardAnswer& answer,
                                                            const std::function<void(Prizes&)>& collected) {
    using Response = golf::achievement_reward_response;
    Achievement* achievement = Owner(levelId);
    const Response* told = answer.Told();
    if (!achievement || !told || (told->status != Response::success && told->status != Response::already_consumed)) return;
    const int level = *achievement->IndexOf(levelId);
    achievement->Collect(level);
    if (told->reward) {
        Prizes reward = Delivery(*answer).Take(std::vector{*told->reward});
        if (!answer.wasInterrupted) collected(reward);
        Delivery::CreditAll(reward);
    }
    if (told->status == Response::success) OnAchievementRewardCollected.Raise(*achievement, level);
}

// The platform

void AchievementsManager::ShowToPlatform() {
    shown.clear();
    for (const auto& achievement : achievements) SynchGooglePlayAchi(*achievement);
}

void AchievementsManager::SynchGooglePlayAchi(const Achievement& achievement) {
    IGamesPlatform* platform = RoomAbove<IGamesPlatform>();
    if (!platform || !platform->IsLoggedIn()) return;
    const AchievementConfig& config = achievement.Config;
    for (size_t level = 0; level < std::min(config.AndroidID.size(), config.LevelObjectives.size()); level++) {
        const std::string& id = config.AndroidID[level];
        if (id.empty() || shown.contains(id)) continue;
        const int objective = config.LevelObjectives[level];
        const bool isUnlocked = achievement.LocalCompleted() >= static_cast<int>(level);
        const float progress =
            std::clamp(100 * static_cast<float>(achievement.LocalStep()) / static_cast<float>(std::max(objective, 1)), 0.0f, 100.0f);
        const auto confirmed = [self = Ref<AchievementsManager>(this), id] {
            if (self) self->shown.insert(id);
        };
        if (config.progressBar && objective > 1) {
            if (progress > 0) platform->ProgressAchievement(id, progress, progress == 100 ? confirmed : IGamesPlatform::Confirmed());
        } else if (isUnlocked) {
            platform->UnlockAchievement(id, confirmed);
        }
    }
}
