#pragma once

#include <cstdint>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "server/Sheets.h"

/// One tier as its sheet describes it, and the courses of its land.
struct Tier {
    int id = 0, environment = 0, fee = 0, freeTicket = 0, levelNeeded = 0, seats = 6;
    /// Of the sheet: how hard its players are.
    int type = 1;
    bool isRush = false;
    std::string terrain;      // the kind of club that is played there
    bool isForRooms = false;  // friends may play there
    double duration = 0;      // seconds for all holes
    std::vector<int> prizes, experience, stepsToWin;

    static std::optional<Tier> Find(const Sheets& sheets, int id);
    static std::vector<Tier> All(const Sheets& sheets);

    /// Three holes that a player of this level has on the device; fewer when the land has no more.
    std::vector<int> DrawHoles(const Sheets& sheets, int lowestLevel, std::mt19937& random) const;
    /// How many there are to be drawn.
    int CountHoles(const Sheets& sheets, int level) const;
    /// 0 when the land has none.
    int ShootoutHole(const Sheets& sheets) const;
};

/// The hardest holes that the game has loaded for a player of this level.
int HardestFor(const Sheets& sheets, int level);
/// 0 for a hole that no sheet knows.
int ParOfHole(const Sheets& sheets, int hole);
