#pragma once

#include <map>
#include <vector>

#include "config/handlers/ConfigHandler.h"

struct HoleConfig;

/// Which holes are worth downloading for a player.
class StageDownloadHelperConfigurationHandler final : public ConfigHandler {
public:
    void OnConfigFileProcessed() override;

    /// Every hole that a player of this level can meet.
    std::vector<const HoleConfig*> GetHolesToDownloadForLevel(int playerLevel) const;
    std::vector<const HoleConfig*> GetHolesToDownloadRightAfterTutorial() const;

private:
    std::map<int, int> holesToDownloadPerLevel;  // the greatest difficulty by player level
};
