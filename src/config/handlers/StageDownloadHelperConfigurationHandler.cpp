#include "config/handlers/StageDownloadHelperConfigurationHandler.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/document/ConfigurationParser.h"
#include "config/handlers/HoleConfigHandler.h"
#include "engine/data/Log.h"

namespace {
constexpr int highestPlayerLevel = 10'000;  // a greater one is a slip of the pen, not a gap to fill
}

void StageDownloadHelperConfigurationHandler::OnConfigFileProcessed() {
    int before = 0, first = 0;
    bool isFirst = true;
    for (const auto& row : ConfigurationParser::GetList("holesToDownloadPerPlayerLevel")) {
        const int level = row->GetInt("playerLevel"), difficulty = row->GetInt("difficultyOfHolesToDownload");
        if (level < 0 || level > highestPlayerLevel || holesToDownloadPerLevel.contains(level)) {
            Log::Warning("Sheet holesToDownloadPerPlayerLevel: level {} is left out", level);
            continue;
        }
        if (isFirst) first = level;
        isFirst = false;
        holesToDownloadPerLevel[level] = difficulty;
        // Levels between two rows are like the upper one.
        for (int between = level - 1; before >= first && between > before; between--)
            holesToDownloadPerLevel.try_emplace(between, difficulty);
        before = level;
    }
}

std::vector<const HoleConfig*> StageDownloadHelperConfigurationHandler::GetHolesToDownloadForLevel(int playerLevel) const {
    std::vector<const HoleConfig*> holes;
    if (holesToDownloadPerLevel.empty()) return holes;
    const int known = std::clamp(playerLevel, holesToDownloadPerLevel.begin()->first, holesToDownloadPerLevel.rbegin()->first);
    const auto row = holesToDownloadPerLevel.find(known);
    if (row == holesToDownloadPerLevel.end()) return holes;
    for (const HoleConfig* hole : ConfigurationHandlers::Current().HolesConfigs->GetHoleConfigs())
        if (hole->Difficulty <= row->second) holes.push_back(hole);
    return holes;
}

std::vector<const HoleConfig*> StageDownloadHelperConfigurationHandler::GetHolesToDownloadRightAfterTutorial() const {
    constexpr int firstEnvironment = 1, easiest = 1;
    std::vector<const HoleConfig*> holes;
    for (const HoleConfig* hole : ConfigurationHandlers::Current().HolesConfigs->GetHoleConfigsByEnvId(firstEnvironment))
        if (hole->Difficulty == easiest) holes.push_back(hole);
    return holes;
}
