#include "flow/match/StageDownloadHelper.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/HoleConfigHandler.h"
#include "config/handlers/StageDownloadHelperConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "content/CourseContent.h"
#include "flow/tutorial/FirstGameplayTutorial.h"
#include "flow/tutorial/TutorialManager.h"

namespace {

const StageDownloadHelperConfigurationHandler& Configs() {
    return *ConfigurationHandlers::Current().StageDownloadHelperConfigs;
}

void Ask(const std::vector<const HoleConfig*>& holes, bool loadInRam) {
    for (const HoleConfig* hole : holes) CourseContent::StartDownload(hole->EnvironemntId, {hole->ID}, loadInRam, false);
}

}  // namespace

void StageDownloadHelper::PreloadFirstHolesForTutorial() {
    Ask(Configs().GetHolesToDownloadRightAfterTutorial(), true);
}

void StageDownloadHelper::DownloadBundlesInBackground() {
    const PlayerData* player = PlayerData::Instance();
    const TutorialManager* tutorial = TutorialManager::Instance();
    if (!player || !player->ActivityDetails || !tutorial) return;
    const int level = player->ActivityDetails->Level();
    if (level > 1 || tutorial->GetStateDone<MatchWithBotFirstGameplay>()) Ask(Configs().GetHolesToDownloadForLevel(level + 1), false);
}
