#include "server/people/Cast.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <functional>

#include "server/Tier.h"

namespace {

enum Subject : std::uint32_t { Level, Collections, Looks, Clubs, Face, Career };

constexpr int NamesOfLand = 16;
struct Land {
    const char* code;
    std::array<const char*, NamesOfLand> names;  // women's and men's in turn
};

// The game shows names up to the first "_".
constexpr std::array Lands = {
    Land{"GB",
         {"Alice", "Oliver", "Poppy", "Harry", "Isla", "George", "Ruby", "Arthur", "Daisy", "Rhys", "Megan", "Ewan", "Holly", "Callum",
          "Tess", "Dylan"}},
    Land{"DE",
         {"Greta", "Jonas", "Lotta", "Emil", "Frieda", "Anton", "Mila", "Oskar", "Jule", "Finn", "Wilma", "Leon", "Petra", "Rolf", "Heike",
          "Timo"}},
    Land{"FR",
         {"Camille", "Hugo", "Manon", "Louis", "Zoe", "Theo", "Elodie", "Bastien", "Chloe", "Remy", "Ines", "Gaspard", "Margot", "Lucien",
          "Odette", "Marcel"}},
    Land{"ES",
         {"Carla", "Pablo", "Rosa", "Diego", "Lucia", "Mateo", "Elena", "Bruno", "Paloma", "Iker", "Nuria", "Alvaro", "Marta", "Javi",
          "Sol", "Ramon"}},
    Land{"IT",
         {"Bella", "Enzo", "Chiara", "Luca", "Giulia", "Marco", "Viola", "Dario", "Alba", "Nico", "Fiora", "Sandro", "Mirella", "Tino",
          "Gaia", "Renzo"}},
    Land{"SE",
         {"Astrid", "Nils", "Ebba", "Sven", "Saga", "Axel", "Linnea", "Olle", "Freja", "Anders", "Tuva", "Gustav", "Sanna", "Viggo", "Maja",
          "Birk"}},
    Land{"US",
         {"Ava", "Mason", "Hazel", "Tyler", "Quinn", "Logan", "Piper", "Chip", "Riley", "Hank", "Skye", "Duke", "Nora", "Wyatt", "June",
          "Travis"}},
    Land{
        "JP",
        {"Hana", "Ren", "Yuki", "Kenta", "Aoi", "Sora", "Mei", "Haruto", "Rin", "Daichi", "Nana", "Takumi", "Emi", "Kaito", "Yui", "Shun"}},
};
constexpr std::string_view Initials = "ABCDEFGHIJKLMNOPRSTVWZ";

std::uint32_t Mixed(std::uint32_t value) {
    value ^= value >> 16;
    value *= 0x7feb352du;
    value ^= value >> 15;
    value *= 0x846ca68bu;
    return value ^ (value >> 16);
}

int FirstNameOf(int number) {
    return number / static_cast<int>(Lands.size()) * 7 % NamesOfLand;
}

std::optional<int> NumberIn(const std::string& id) {
    int number = -1;
    if (!id.starts_with('p')) return std::nullopt;
    const auto [end, error] = std::from_chars(id.data() + 1, id.data() + id.size(), number);
    return error == std::errc() && end == id.data() + id.size() && number >= 0 ? std::optional(number) : std::nullopt;
}

struct Levels {
    int lowest, highest;
};
Levels LevelsOf(const Sheets& sheets, int league) {
    const auto& leagues = sheets.Rows("leaguesList");
    const int below = league > 0 ? leagues[static_cast<size_t>(league) - 1].Number("leagueBracket") : 0;
    return {below + 1, leagues[static_cast<size_t>(league)].Number("leagueBracket")};
}

/// Of a kind of item that people own by chance; the rarest are worn by those who have played for long.
int ItemOf(const Sheets& sheets, const Cast::Person& person, int type) {
    constexpr int levelOfLegends = 20;
    std::vector<int> items;
    for (const Sheets::Row& row : sheets.Rows("customizationList"))
        if (row.Number("type") == type && (row.Text("rarity") != "legendary" || person.level >= levelOfLegends))
            items.push_back(row.Number("id"));
    if (items.empty()) return 0;
    const int choice = Cast::Trait(person.number, Looks + 16 * static_cast<std::uint32_t>(type), static_cast<int>(items.size()));
    return items[static_cast<size_t>(choice)];
}

}  // namespace

std::string Cast::Person::Id() const {
    return "p" + std::to_string(number);
}

int Cast::Trait(int number, std::uint32_t subject, int choices) {
    return static_cast<int>(Mixed(static_cast<std::uint32_t>(number) * 0x9e3779b9u + Mixed(subject + 1)) %
                            static_cast<std::uint32_t>(choices));
}

int Cast::FaceOf(const std::string& userId) {
    constexpr int portraits = 48, pairs = portraits / 2;  // women's numbers are even
    const std::optional<int> number = NumberIn(userId);
    if (!number) return static_cast<int>(std::hash<std::string>()(userId) % portraits);
    return 2 * Trait(*number, Face, pairs) + FirstNameOf(*number) % 2;
}

int Cast::Size(const Sheets& sheets) {
    return static_cast<int>(sheets.Rows("leaguesList").size()) * PeoplePerLeague;
}

int Cast::LeagueOf(const Sheets& sheets, int level) {
    const auto& leagues = sheets.Rows("leaguesList");
    const auto own = std::ranges::find_if(leagues, [&](const Sheets::Row& league) { return level <= league.Number("leagueBracket"); });
    return own == leagues.end() ? std::max(0, static_cast<int>(leagues.size()) - 1) : own->Number("id");
}

Cast::Person Cast::Get(const Sheets& sheets, int number) {
    Person person{.number = number, .league = number / PeoplePerLeague};
    const auto [lowest, highest] = LevelsOf(sheets, person.league);
    person.level = lowest + Trait(number, Level, highest - lowest + 1);
    const Land& land = Lands[static_cast<size_t>(number) % Lands.size()];
    const int place = number / static_cast<int>(Lands.size()),
              initial = (place / NamesOfLand + 5 * place) % static_cast<int>(Initials.size());
    person.country = land.code;
    person.name = std::string(land.names[static_cast<size_t>(FirstNameOf(number))]) + ' ' + Initials[static_cast<size_t>(initial)] + '.';
    constexpr double step = 0.25;
    person.multiplier = step * Trait(number, Collections, 1 + person.level);
    return person;
}

std::optional<Cast::Person> Cast::Find(const Sheets& sheets, const std::string& id) {
    const std::optional<int> number = NumberIn(id);
    return number && *number < Size(sheets) ? std::optional(Get(sheets, *number)) : std::nullopt;
}

golf::customization_info Cast::Equipment(const Sheets& sheets, const Person& person) {
    constexpr int skin = 1, trail = 5, holeEffect = 6;
    golf::customization_info worn;
    for (const char* terrain : {"Grass", "Sand", "Ice", "Jungle", "Cliffs", "Sakura"}) {
        std::vector<int> clubs;
        for (const Sheets::Row& club : sheets.Rows("club"))
            if (club.Text("type") == terrain && club.Number("level") <= person.level) clubs.push_back(club.Number("id"));
        if (clubs.empty())  // who hasn't been there carries the first one all the same
            if (const Sheets::Row* first = sheets.Find("club", "type", terrain)) clubs.push_back(first->Number("id"));
        if (!clubs.empty()) worn.clubs.push_back(clubs[static_cast<size_t>(Trait(person.number, Clubs, static_cast<int>(clubs.size())))]);
    }
    worn.ball_items = {ItemOf(sheets, person, skin), ItemOf(sheets, person, trail), ItemOf(sheets, person, holeEffect)};
    return worn;
}

/// The first prize of the dearest match that is open to this level: what people there play for.
static int UsualPrize(const Sheets& sheets, int level) {
    int prize = 0;
    for (const Tier& tier : Tier::All(sheets))
        if (tier.levelNeeded <= level && !tier.prizes.empty()) prize = std::max(prize, tier.prizes.front());
    return prize;
}

golf::user_data Cast::ProfileOf(const Sheets& sheets, const Person& person) {
    const int perLevel = 6 + Trait(person.number, Career, 8), played = person.level * perLevel + Trait(person.number, Career + 1, perLevel);
    const int winsInHundred = 35 + Trait(person.number, Career + 2, 40), won = played * winsInHundred / 100;
    const int streak = Trait(person.number, Career + 3, 5);
    const bool isWinning = won > 0 && Trait(person.number, Career + 4, 2) == 0;
    golf::user_data profile;
    profile.user_id = person.Id();
    profile.display_name = person.name;
    profile.level = person.level;
    profile.games_played = played;
    profile.games_won = won;
    profile.country_code = person.country;
    // Second and third places pay, too, and the rankings count the collections' bonus: hardly anybody wins more in a week than that.
    constexpr double perWin = 3;
    profile.total_winnings = static_cast<std::uint64_t>(won * perWin * UsualPrize(sheets, person.level) * (1 + person.multiplier));
    profile.win_streak = isWinning ? std::min(won, 1 + streak) : 0;
    profile.loss_streak = isWinning ? 0 : std::min(played - won, streak);
    profile.best_win_streak = std::min(won, std::max(profile.win_streak, 2 + Trait(person.number, Career + 5, 4 + person.level / 3)));
    if (const Sheets::Row* level = sheets.Find("xpProgressionList", "id", std::to_string(person.level)))
        profile.xp = Trait(person.number, Career + 9, std::max(level->Number("xpNeeded"), 1));
    profile.league = static_cast<std::uint32_t>(person.league);
    profile.best_rank_country = 1 + Trait(person.number, Career + 6, 300);
    profile.best_rank_global = profile.best_rank_country + Trait(person.number, Career + 7, 1500);
    profile.holes_in_one = played / (8 + Trait(person.number, Career + 8, 20));
    profile.equipped_items = Equipment(sheets, person);
    for (size_t i = 0; i < profile.equipped_items->clubs.size(); i++)
        profile.equipped_items_level.push_back(
            1 + Trait(person.number, Clubs + 32 * static_cast<std::uint32_t>(i + 1), 1 + std::min(person.level / 4, 6)));
    profile.collections_multiplier = person.multiplier;
    return profile;
}
