#pragma once

#include <optional>
#include <string>

#include "protocol/Profile.h"
#include "server/Player.h"
#include "server/Sheets.h"

class ServerCore;

/// How a match ended for somebody.
struct Outcome {
    int position = 0;  // from 1; 0 for who left
    int winnings = 0;  // coins
    int holesInOne = 0;

    bool IsWon() const { return position >= 1 && position <= 3; }
};

/// What everybody may see of a player, and what the server counts for it.
struct Profile {
    static golf::user_data Of(const Player& player, const Sheets& sheets);
    /// Of a player who may be away, or of somebody of the cast.
    static std::optional<golf::user_data> Find(const ServerCore& server, const std::string& userId);

    static void CountMatch(Player& player, const Outcome& outcome);
    /// Places at the end of a competition, from 1; 0 for none.
    static void KeepBestRanks(Player& player, std::uint32_t inWorld, std::uint32_t inCountry);
    /// The player has reached a level of it.
    static void KeepAchievement(Player& player, const std::string& achievement);
    static int MatchesPlayed(const Player& player);

private:
    static constexpr const char* record = "profile";
};
