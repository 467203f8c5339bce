#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/player/CoreUserDetails.h"
#include "engine/objects/Event.h"

namespace golf {
struct session_state;
struct user_data;
}  // namespace golf

/// Level, experience and match statistics of a player.
class GameActivityUserDetails {
public:
    /// The level is another one now.
    Event<int> OnLevelChanged;

    int BestRankCountry = 0, BestRankGlobal = 0;
    int GamesPlayed = 0, GamesWon = 0;
    int LossStreak = 0, WinStreak = 0, BestWinStreak = 0;
    uint64_t TotalWinnings = 0;
    int Xp = 0;  // within the level
    int HolesInOne = 0;
    std::string CountryCode;
    uint32_t League = 0;
    std::vector<int> Badges;

    GameActivityUserDetails() = default;
    /// The player's own, at the start of a session. What the session doesn't tell stays 0 until the profile arrives.
    explicit GameActivityUserDetails(const golf::session_state& data);

    int Level() const { return level; }
    void SetLevel(int value);
    void IncreaseLevel() { SetLevel(level + 1); }
    void DecreaseLevel() { level--; }  // without telling anybody
    void IncreaseXp(int delta) { Xp += delta; }

    void OnUserInfoResponse(const golf::user_data& data);
    /// Takes the badges from the room that owns them.
    void RefreshUserBadges();

private:
    int level = 0;
};

/// A player of whom only the profile is known.
struct UserData {
    CoreUserDetails CoreDetails;
    GameActivityUserDetails ActivityDetails;

    explicit UserData(const golf::user_data& userData);
};
