#include "config/player/TiersData.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "protocol/Request.h"

TiersData::TiersData(const golf::session_state& data) {
    for (const golf::tier_status& tier : data.tiers_status) tiersStatusByID[tier.id] = tier.status;
}

bool TiersData::IsTierLocked(uint32_t tierId) const {
    auto found = tiersStatusByID.find(tierId);
    return found == tiersStatusByID.end() || found->second == golf::tier_status::locked;
}

void TiersData::UnlockNewTiersForLevelIfPossible(int newLevel) {
    for (const TierConfig* tier : GetOrderedUnlockedConfigTierListByLevel(newLevel)) {
        unlockedTiers.push_back(tier);
        tiersStatusByID[tier->ID] = golf::tier_status::unlocked;
    }
}

int TiersData::GetFirstUnlockedTierId(GameplayTypes gamePlayType) const {
    auto found = std::find_if(unlockedTiers.begin(), unlockedTiers.end(),
                              [&](const TierConfig* tier) { return tier->GameplayType == gamePlayType; });
    return found == unlockedTiers.end() ? -1 : (*found)->ID;
}

std::vector<const TierConfig*> TiersData::GetOrderedUnlockedConfigTierListByLevel(int newLevel) {
    std::vector<const TierConfig*> tiers;
    for (const TierConfig& tier : ConfigurationHandlers::Current().TiersConfigs->TiersConfigByID)
        if (tier.LevelLock == newLevel) tiers.push_back(&tier);
    std::stable_sort(tiers.begin(), tiers.end(), [](const TierConfig* a, const TierConfig* b) { return a->ScrollIdx < b->ScrollIdx; });
    return tiers;
}
