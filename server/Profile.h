#pragma once

#include "protocol/Player.h"
#include "server/Player.h"
#include "server/Sheets.h"

/// What everybody may see of a player, and what the server counts for it.
struct Profile {
    static golf::user_data Of(const Player& player, const Sheets& sheets);

    /// One more match; won means one of the first three places.
    static void CountMatch(Player& player, bool isWon, int winnings, int holesInOne);
    static int MatchesPlayed(const Player& player);

private:
    static constexpr const char* record = "profile";
};
