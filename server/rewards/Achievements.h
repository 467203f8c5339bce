#pragma once

#include "protocol/Missions.h"
#include "server/Player.h"
#include "server/Sheets.h"

/// The levels of achievements that a player has reached, and whose rewards he has collected. Each counts once.
class Achievements {
public:
    Achievements(Player& player, const Sheets& sheets) : player(player), sheets(sheets) {}

    golf::new_achievement_response Reach(std::int32_t level);
    golf::achievement_reward_response Collect(std::int32_t level);

private:
    Player& player;
    const Sheets& sheets;
};
