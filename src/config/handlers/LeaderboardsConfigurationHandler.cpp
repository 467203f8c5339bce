/*
 * Reads two sets of leaderboard prizes, the usual and the lower ones, and the list of leagues, and
 * answers questions about both. Each prize step and each league stores just its last place or
 * level; where it begins is worked out from the one before. The questions about a league turn its
 * id into its name and go on through the same lookups as any other leaderboard. The static
 * CurrLeaderboardTag picks the set of prizes at every lookup, so the same question can get another
 * answer once the tag changes.
 */
#include "config/handlers/LeaderboardsConfigurationHandler.h"

#include <algorithm>

#include "config/document/Sheet.h"
#include "config/player/ProductIdsMapper.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"

namespace {

/// The last one of a step; the next step begins behind it.
int Last(const ConfigurationRow& row, const std::string& column) {
    // The upper limit leaves room for the "bracket + 1" in the range methods: 1,000,000,000 + 1
    // still fits an int, while the largest int plus one would overflow.
    constexpr int most = 1'000'000'000;
    // A negative cell becomes 0 and one above the limit becomes the limit; the row is kept either
    // way and the change is logged.
    const int last = row.GetInt(column), sound = std::clamp(last, 0, most);
    if (last != sound) Log::Warning("leaderboards: {} can't be {}; it is taken as {}", column, last, sound);
    return sound;
}

Sheet<LeaderboardLeague> LeaderboardLeagueSheet() {
    return Sheet<LeaderboardLeague>("leaguesList")
        .Column("id", &LeaderboardLeague::ID)
        .Column("name", &LeaderboardLeague::name)
        .Also([](const ConfigurationRow& row, LeaderboardLeague& league) { league.bracket = Last(row, "leagueBracket"); });
}

}  // namespace

// A type that isn't a number, such as "cash", parses to nothing and so counts as 0. A number that
// isn't the id of a bag gives 0 as well, which is what IsBox relies on.
int LeaderboardPrize::BoxId() const {
    const int id = Numbers::ParseInt(prizeType).value_or(0);
    return ProductIdsMapper::ProductIsBag(id) ? id : 0;
}

// One row holds a whole leaderboard, with its four steps side by side in columns such as
// "first_prize_type", "first_prize_value" and "first_bracket".
LeaderboardsConfigurationHandler::Prizes LeaderboardsConfigurationHandler::ReadPrizes(const std::string& sheet) {
    return Sheet<LeaderboardsConfiguration>(sheet)
        .Column("name", &LeaderboardsConfiguration::name)
        .Also([](const ConfigurationRow& row, LeaderboardsConfiguration& board) {
            int step = 0;
            for (const char* order : {"first", "second", "third", "fourth"}) {
                const std::string column = order;
                // The step is raised here, before the next line stores it: "first" goes to index 0
                // with prizeOrder 1, "fourth" to index 3 with prizeOrder 4.
                LeaderboardPrize& prize = board.leaderboardPrizes[step++];
                prize = {step, row.GetString(column + "_prize_type"), row.GetInt(column + "_prize_value"), Last(row, column + "_bracket")};
            }
        })
        .ReadTable(&LeaderboardsConfiguration::name);
}

void LeaderboardsConfigurationHandler::OnConfigFileProcessed() {
    leaderboards = ReadPrizes("leaderboardsPrizesBonus");
    leaderboardsLow = ReadPrizes("lowerLeaderboardsPrizesBonus");
    leaguesById = LeaderboardLeagueSheet().ReadTable(&LeaderboardLeague::ID);
}

// Steps count from 1 and the array from 0, hence the range test before the index. Null means an
// unknown name or a step outside 1 to 4. The pointer refers to a record in the table, so it
// shouldn't be kept across a new reading of the configuration.
const LeaderboardPrize* LeaderboardsConfigurationHandler::GetLeaderboardPrize(std::string_view name, int step) const {
    const LeaderboardsConfiguration* board = (CurrLeaderboardTag == LeaderboardTag::LOW ? leaderboardsLow : leaderboards).Find(name);
    return board && step >= 1 && step <= 4 ? &board->leaderboardPrizes[step - 1] : nullptr;
}

int LeaderboardsConfigurationHandler::GetLeaderboardPrizeAmount(std::string_view name, int step) const {
    const LeaderboardPrize* prize = GetLeaderboardPrize(name, step);
    return prize ? prize->prizeValue : 0;
}

CostData::CurrencyTypes LeaderboardsConfigurationHandler::GetLeaderboardPrizeType(std::string_view name, int step) const {
    const LeaderboardPrize* prize = GetLeaderboardPrize(name, step);
    // Without a prize the answer is soft currency, which looks the same as a real prize in coins;
    // a caller that must know the difference asks GetLeaderboardPrize.
    return prize ? prize->GetPrizeType() : CostData::SoftCurrency;
}

int LeaderboardsConfigurationHandler::GetLeaderboardPrizePlacementMin(std::string_view name, int step) const {
    const LeaderboardPrize* prize = GetLeaderboardPrize(name, step > 1 ? step - 1 : step);
    if (!prize) return 1;
    // From step 2 on, the step begins one place behind the last place of the step before. With
    // brackets 1, 3 and 10, step 3 begins at 3 + 1 = 4.
    return step > 1 ? prize->bracket + 1 : prize->bracket;
}

int LeaderboardsConfigurationHandler::GetLeaderboardPrizePlacementMax(std::string_view name, int step) const {
    const LeaderboardPrize* prize = GetLeaderboardPrize(name, step);
    return prize ? prize->bracket : 1;
}

// The league's name is the key to its prizes, so a league that is in the list but has no prize row
// of that name gives null too. The tag for lower prizes applies here as well.
const LeaderboardPrize* LeaderboardsConfigurationHandler::GetLeaderboardLeaguePrize(int leagueId, int step) const {
    const LeaderboardLeague* league = leaguesById.Find(leagueId);
    return league ? GetLeaderboardPrize(league->name, step) : nullptr;
}

int LeaderboardsConfigurationHandler::GetLeaderboardLeaguePrizeAmount(int leagueId, int step) const {
    const LeaderboardPrize* prize = GetLeaderboardLeaguePrize(leagueId, step);
    return prize ? prize->prizeValue : 0;
}

CostData::CurrencyTypes LeaderboardsConfigurationHandler::GetLeaderboardLeaguePrizeType(int leagueId, int step) const {
    const LeaderboardPrize* prize = GetLeaderboardLeaguePrize(leagueId, step);
    return prize ? prize->GetPrizeType() : CostData::SoftCurrency;
}

int LeaderboardsConfigurationHandler::GetLeaderboardLeaguePrizePlacementMin(int leagueId, int step) const {
    const LeaderboardLeague* league = leaguesById.Find(leagueId);
    // Two different fallbacks meet here: 0 for an unknown league, but 1 for a known league whose
    // prizes are missing.
    return league ? GetLeaderboardPrizePlacementMin(league->name, step) : 0;
}

int LeaderboardsConfigurationHandler::GetLeaderboardLeaguePrizePlacementMax(int leagueId, int step) const {
    const LeaderboardLeague* league = leaguesById.Find(leagueId);
    return league ? GetLeaderboardPrizePlacementMax(league->name, step) : 0;
}

// A league begins one level above the bracket of the league whose id is one lower. With brackets 5
// and 10 for leagues 0 and 1, league 1 begins at level 6. League 0, and a league with no such
// neighbour, begins at level 1.
int LeaderboardsConfigurationHandler::GetLeagueLevelRangeMin(int leagueId) const {
    const LeaderboardLeague* before = leagueId == 0 ? nullptr : leaguesById.Find(leagueId - 1);
    return before ? before->bracket + 1 : 1;
}

int LeaderboardsConfigurationHandler::GetLeagueLevelRangeMax(int leagueId) const {
    const LeaderboardLeague* league = leaguesById.Find(leagueId);
    return league ? league->bracket : 1;
}

// Takes the first league, by rising id, whose bracket reaches the level, so brackets have to rise
// with the ids. With brackets 5, 10 and 20 for leagues 0 to 2, level 7 passes over league 0 and
// gets 1. Ids are tried from 0 up to one less than the number of leagues, and a gap among them is
// skipped.
int LeaderboardsConfigurationHandler::GetLeagueIdFromLevel(int level) const {
    for (int id = 0; id < static_cast<int>(leaguesById.Count()); id++)
        if (const LeaderboardLeague* league = leaguesById.Find(id); league && league->bracket >= level) return league->ID;
    return 1;
}
