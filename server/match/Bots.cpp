#include "server/match/Bots.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "server/Tier.h"
#include "server/people/Cast.h"

std::string Bots::Draw(const Sheets& sheets, int level, const std::vector<std::string>& taken, std::mt19937& random) {
    constexpr int spread = 2;
    const auto hasFace = [](int face) { return [face](const std::string& id) { return Cast::FaceOf(id) == face; }; };
    std::uniform_int_distribution<int> anybody(0, Cast::Size(sheets) - 1);
    for (int tries = 0;; tries++) {
        const Cast::Person person = Cast::Get(sheets, anybody(random));
        const bool isNear = std::abs(person.level - level) <= spread + tries / 1000;  // nobody may be near the highest levels
        if (isNear && std::ranges::none_of(taken, hasFace(Cast::FaceOf(person.Id())))) return person.Id();
    }
}

golf::golf_player Bots::Of(const Sheets& sheets, const std::string& id) {
    const Cast::Person person = Cast::Find(sheets, id).value();
    return {.user_id = id,
            .display_name = person.name,
            .ball_color = -1,
            .level = person.level,
            .equipped_items = Cast::Equipment(sheets, person),
            .collections_multiplier = person.multiplier};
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
    const auto& levels = ofType[static_cast<size_t>(std::clamp(tier.type, 1, 4) - 1)];
    return levels[std::uniform_int_distribution<size_t>(0, levels.size() - 1)(random)];
}
