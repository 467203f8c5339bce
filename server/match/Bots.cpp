#include "server/match/Bots.h"

#include <algorithm>
#include <array>

#include "server/Tier.h"

namespace {

// The game shows names up to the first "_".
constexpr std::array Names = {
    "Ada",  "Bruno", "Carla", "Dmitri", "Elif",   "Finn",  "Greta", "Hugo",   "Ines",  "Jonas",    "Kira",    "Leon",  "Mila",    "Nils",
    "Olga", "Pablo", "Quinn", "Rosa",   "Sven",   "Tara",  "Umut",  "Vera",   "Wanda", "Xaver",    "Yuki",    "Zoe",   "Anton",   "Bella",
    "Chip", "Dora",  "Emil",  "Fiona",  "Gus",    "Hana",  "Igor",  "Jule",   "Karim", "Lotta",    "Marek",   "Nora",  "Oskar",   "Petra",
    "Rolf", "Sanna", "Timo",  "Ursula", "Viktor", "Wilma", "Yara",  "Bogey3", "Putty", "Mulligan", "Sandy77", "Fore!", "Birdie8", "TeeTime",
};

template <typename List>
const auto& Pick(const List& list, std::mt19937& random) {
    return list[std::uniform_int_distribution<size_t>(0, list.size() - 1)(random)];
}

int DrawItem(const Sheets& sheets, int type, std::mt19937& random) {
    std::vector<int> items;
    for (const Sheets::Row& row : sheets.Rows("customizationList"))
        if (row.Number("type") == type && row.Text("rarity") != "legendary") items.push_back(row.Number("id"));
    return items.empty() ? 0 : Pick(items, random);
}

}  // namespace

golf::golf_player Bots::Draw(const Sheets& sheets, int level, const std::vector<std::string>& takenNames, std::mt19937& random) {
    std::vector<std::string> free;
    for (const char* name : Names)
        if (!std::ranges::count(takenNames, name)) free.push_back(name);
    constexpr int skin = 1, trail = 5, holeEffect = 6;
    constexpr int spread = 2;
    golf::golf_player bot;
    bot.display_name = Pick(free, random);
    bot.user_id = "Guest_" + bot.display_name;
    bot.level = std::max(1, level + std::uniform_int_distribution(-spread, spread)(random));
    bot.ball_color = -1;
    bot.equipped_items = golf::customization_info{
        .clubs = {500, 600, 700, 812, 900},
        .ball_items = {DrawItem(sheets, skin, random), DrawItem(sheets, trail, random), DrawItem(sheets, holeEffect, random)}};
    return bot;
}

golf::ownership_info::level_type Bots::DrawLevel(const Tier& tier, int matchesPlayed, std::mt19937& random) {
    using Level = golf::ownership_info;
    constexpr int firstMatches = 5, beginnersMatches = 20;
    if (matchesPlayed < firstMatches) return Level::tutorial;
    if (matchesPlayed < beginnersMatches) return Level::very_easy;
    constexpr std::array<std::array<Level::level_type, 2>, 4> ofType = {{
        {Level::very_easy, Level::medium},
        {Level::medium, Level::hard},
        {Level::hard, Level::very_hard},
        {Level::very_hard, Level::ultra_hard},
    }};
    return Pick(ofType[static_cast<size_t>(std::clamp(tier.type, 1, 4) - 1)], random);
}
