#pragma once

#include <optional>
#include <string>

#include "protocol/Player.h"
#include "server/Player.h"
#include "server/Sheets.h"

class ServerCore;

/// What everybody may see of a player, and what the server counts for it.
struct Profile {
    static golf::user_data Of(const Player& player, const Sheets& sheets);
    /// Of a player who may be away, or of somebody of the cast.
    static std::optional<golf::user_data> Find(const ServerCore& server, const std::string& userId);

    /// One more match; won means one of the first three places.
    static void CountMatch(Player& player, bool isWon, int winnings, int holesInOne);
    /// Places at the end of a competition, from 1; 0 for none.
    static void KeepBestRanks(Player& player, std::uint32_t inWorld, std::uint32_t inCountry);
    /// The player has reached a level of it.
    static void KeepAchievement(Player& player, const std::string& achievement);
    static int MatchesPlayed(const Player& player);

private:
    static constexpr const char* record = "profile";
};
