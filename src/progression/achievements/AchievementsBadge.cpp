#include "engine/canvas/Text.h"
#include "progression/achievements/AchievementsManager.h"

namespace {

/// How many rewards of achievements wait, on whatever leads to them.
class AchievementsBadge final : public Component {
public:
    Ref<SceneObject> badge;
    Ref<Text> count;

    void OnEnable() override {
        AchievementsManager* achievements = AchievementsManager::Instance();
        if (!achievements) return;
        achievements->OnAchievementLeveledUp.WhileActive(this, [this](auto&&...) { Refresh(); });
        achievements->OnAchievementRewardCollected.WhileActive(this, [this](auto&&...) { Refresh(); });
        Refresh();
    }

private:
    void Refresh() {
        const int waiting = AchievementsManager::Instance()->GetCollectableAchievementsCount();
        badge->SetActive(waiting > 0);
        count->SetText(std::to_string(waiting));
    }
};

}  // namespace

REGISTER(AchievementsBadge) {
    FIELDS(badge, count);
}
