#include "engine/canvas/ImageView.h"
#include "progression/achievements/AchievementsManager.h"

namespace {

/// Pictures of the player's latest achievements, each in a frame of its own; the newest one last.
class LatestAchievements final : public Component {
public:
    std::vector<Ref<ImageView>> pictures;

    void OnEnable() override {
        AchievementsManager* achievements = AchievementsManager::Instance();
        const auto latest = achievements ? achievements->GetLatestAchievements() : std::vector<std::shared_ptr<const Achievement>>();
        for (size_t i = 0; i < pictures.size(); i++) {
            pictures[i]->Object().Parent()->SetActive(i < latest.size());
            if (i < latest.size()) pictures[i]->SetSpriteNamed(latest[i]->Config.icon);
        }
    }
};

}  // namespace

REGISTER(LatestAchievements) {
    FIELDS(pictures);
}
