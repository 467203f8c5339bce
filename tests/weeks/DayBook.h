#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "server/Player.h"
#include "server/ServerCore.h"
#include "server/Tier.h"

/// How somebody plays.
struct Habits {
    const char* name;
    int matches;                              // a day
    double firstStrokes, laterStrokes, ease;  // beside par for each hole; after so many matches two thirds of the way are done

    double BesidePar(int matchesPlayed) const;
};
inline constexpr Habits People[] = {{"casual", 3, 1.8, 0.7, 40}, {"newcomer", 8, 1.8, 0.2, 30}};

/// The tier that somebody chooses: the dearest that costs at most a quarter of his coins, or the cheapest. Nothing when he can't pay any.
std::optional<Tier> TierToPlay(const Sheets& sheets, const Player& player);
/// Of all that are open to him; in coins.
int DearestFee(const Sheets& sheets, const Player& player);

/// Somebody's days with the game as a table, a line each: what is new, what comes next and how many matches away, what is left to spend.
class DayBook {
public:
    explicit DayBook(const Habits& habits) : habits(habits) {}

    static std::string Head(const Habits& habits);
    /// What the server knows of the player now. What has changed since the last time is news. On the server's thread.
    void LookAt(ServerCore& server, const Player& player);
    void Tell(const std::string& what);
    void AddMatch(bool isPaid);
    void AddMission() { missions++; }

    /// Since the game was new to him.
    int Matches() const { return matches; }
    std::string EndDay();
    std::string Summary() const;
    /// Evenings, on the day when the next goal was farthest away.
    double FarthestGoal() const { return farthest; }

private:
    /// Matches to something that is worth playing for.
    struct Goal {
        std::string name;
        double matches;
    };
    /// Since the last time; 0 at the first one.
    int Growth(const std::string& of, int now);
    void LookAtLevel(const Sheets& sheets, const Player& player);
    void LookAtSeason(ServerCore& server, Player& player);
    void LookAtMissions(const Player& player);

    const Habits& habits;
    std::vector<Goal> goals;
    std::string news, season;
    std::map<std::string, int> seen;
    size_t prizesSeen = 0;  // of the season
    int coins = 0, gems = 0;
    int today = 0, matches = 0, paid = 0, matchesBefore = 0, missions = 0;
    double farthest = 0;
};
