#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "config/GameplayTypes.h"
#include "protocol/Player.h"

namespace golf {
struct session_state;
}
struct TierConfig;

/// Which tiers the player may enter, and which of them are new since the last level-up.
class TiersData {
public:
    TiersData() = default;
    explicit TiersData(const golf::session_state& data);

    /// Also true for a tier that nobody knows.
    bool IsTierLocked(uint32_t tierId) const;

    /// The player has reached this level.
    void UnlockNewTiersForLevelIfPossible(int newLevel);
    bool IsNewTierUnlocked() const { return !unlockedTiers.empty(); }
    /// The first new one for this way to play; -1 for none.
    int GetFirstUnlockedTierId(GameplayTypes gamePlayType) const;
    void ShowedUnlockAnimation() { unlockedTiers.clear(); }

    /// The tiers that open at exactly this level, in the order of their cards.
    static std::vector<const TierConfig*> GetOrderedUnlockedConfigTierListByLevel(int newLevel);

private:
    std::unordered_map<uint32_t, golf::tier_status::status_enum> tiersStatusByID;
    std::vector<const TierConfig*> unlockedTiers;
};
