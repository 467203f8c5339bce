#pragma once

#include <climits>
#include <cstdint>
#include <string>
#include <vector>

/// Clubs and things for the ball that belong together, and how far the player is with them.
struct GolfCollection {
    static constexpr int DEFAULT_MAX_LEVEL = INT_MAX;  // all of its clubs are as good as they get

    uint32_t CollectionId = 0;
    std::vector<int> ItemsList;                // what can be upgraded first, then what is missing, then the others
    int Level = -1;                            // of its weakest club that can still grow; -1 while something is missing
    int maxLevel = 0;                          // that one of its clubs can reach
    int upgradableItems = 0, lockedItems = 0;  // the latter aren't owned

    GolfCollection(uint32_t id, const std::vector<uint32_t>& items);

    bool IsCollected() const { return Level > 0; }
    bool IsMaxed() const { return Level == DEFAULT_MAX_LEVEL || Level == maxLevel; }
    std::string NameTag() const { return "collection_" + std::to_string(CollectionId); }

    /// Where there is most to do comes first.
    bool operator<(const GolfCollection& other) const;
};
