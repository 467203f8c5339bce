#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "protocol/Player.h"
#include "protocol/Profile.h"
#include "server/Sheets.h"

/// The people of this server whom nobody plays: opponents, friends, the names on the boards. Nothing is kept of them: who somebody is
/// follows from a number, and the id tells the number. So whoever is met anywhere has a profile, and is the same the next time.
namespace Cast {

struct Person {
    int number = 0;
    std::string name, country;
    int level = 1, league = 0;
    double multiplier = 0;  // of the collections

    std::string Id() const;
};

constexpr int PeoplePerLeague = 400;

int Size(const Sheets& sheets);
/// Of a number from 0 to Size - 1.
Person Get(const Sheets& sheets, int number);
/// None for real players.
std::optional<Person> Find(const Sheets& sheets, const std::string& id);

/// What is worn, as good as the level allows.
golf::customization_info Equipment(const Sheets& sheets, const Person& person);
golf::user_data ProfileOf(const Sheets& sheets, const Person& person);

/// The league of a player's level.
int LeagueOf(const Sheets& sheets, int level);

/// The number of the portrait that shows somebody, real players included.
int FaceOf(const std::string& userId);

/// One of so many, always the same for the same number and subject.
int Trait(int number, std::uint32_t subject, int choices);

}  // namespace Cast
