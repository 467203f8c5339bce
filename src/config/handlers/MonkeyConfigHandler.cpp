/*
 * Reads how each level of bots plays: its reaction times, and how likely each result from three
 * under to three over par is, once for classic and once for rush. The results are sorted by their
 * rate, and the best and worst possible ones are noted beside them. The configurations are kept in
 * a map ordered by level, which lets GetNew fall back to a neighbour when a level has no row.
 */
#include "config/handlers/MonkeyConfigHandler.h"

#include <algorithm>
#include <array>
#include <string>

#include "config/document/Sheet.h"

namespace {

// Carries the level beside the configuration while reading, as MonkeyConfig doesn't hold it; it
// then becomes the key of the map.
struct Row {
    BotLevel level = BotLevel::tutorial;
    MonkeyConfig config;
};

// Lies outside the distances -3 to 3, so it can't be mistaken for a result.
constexpr int nothingPossible = -100;

/// Also finds the best and the worst possible result.
std::vector<BotCalibration> ReadCalibrations(const ConfigurationRow& row, const std::string& mode, int& best, int& worst) {
    // Has to stay in the order of the distances, as distance + 3 is the index: -3 reads the first
    // name and 3 the seventh. The mode is added at the end, as in "Plus1ParRateRush".
    static const std::array<const char*, 7> columns = {"Minus3ParRate", "Minus2ParRate", "Minus1ParRate", "Minus0ParRate",
                                                       "Plus1ParRate",  "Plus2ParRate",  "Plus3ParRate"};
    best = worst = nothingPossible;
    std::vector<BotCalibration> calibrations;
    for (int distance = -3; distance <= 3; distance++) {
        const float rate = row.GetFloat(columns[distance + 3] + mode);
        calibrations.push_back({distance, rate});
        // An impossible result stays in the list but doesn't count as best or worst. Distances
        // rise, so the first with a rate is the best and the last one the worst: rates for -1, 0
        // and 2 alone give -1 and 2.
        if (rate <= 0) continue;
        if (best == nothingPossible) best = distance;
        worst = distance;
    }
    // Results with equal rates keep their order, the better one first.
    std::stable_sort(calibrations.begin(), calibrations.end(), [](const auto& a, const auto& b) { return a.Rate < b.Rate; });
    return calibrations;
}

void ReadBot(const ConfigurationRow& row, Row& bot) {
    MonkeyConfig& config = bot.config;
    config.MinReactionTimeForFirstShotInRush = row.GetFloat("MinReactionTimeForFirstShotInRush");
    config.MaxReactionTimeForFirstShotInRush = row.GetFloat("MaxReactionTimeForFirstShotInRush");
    config.MinReactionTimeForFirstShotInClassic = row.GetFloat("MinReactionTimeForFirstShotInClassic");
    config.MaxReactionTimeForFirstShotInClassic = row.GetFloat("MaxReactionTimeForFirstShotInClassic");
    config.ReactionTimeMultiplierSuddenDeath = row.GetFloat("ReactionTimeMultiplierSuddenDeath");
    config.WaitingTimeLoadScene = row.GetFloat("WaitingTimeLoadScene");
    config.MinReactionTimeInClassic = row.GetFloat("MinReactionTimeInClassic");
    config.MaxReactionTimeInClassic = row.GetFloat("MaxReactionTimeInClassic");
    config.MinReactionTimeInRush = row.GetFloat("MinReactionTimeInRush");
    config.MaxReactionTimeInRush = row.GetFloat("MaxReactionTimeInRush");
    config.MaxTimeForNextStep = row.GetFloat("MaxTimeForNextStep");
    config.CalibrationsClassic = ReadCalibrations(row, "", config.Par_MinusClassic, config.Par_AdderClassic);
    config.CalibrationsRush = ReadCalibrations(row, "Rush", config.Par_Minus, config.Par_Adder);
}

Sheet<Row> RowSheet() {
    return Sheet<Row>("newCoefficients").Column("Difficulty", &Row::level).Also(ReadBot);
}

}  // namespace

void MonkeyConfigHandler::OnConfigFileProcessed() {
    // The first row of a level wins; try_emplace ignores a later one for the same level.
    for (Row& row : RowSheet().Read()) botNewConfigsByBotLevel.try_emplace(row.level, std::move(row.config));
}

const MonkeyConfig& MonkeyConfigHandler::GetNew(BotLevel botLevel) const {
    static const MonkeyConfig unknown;
    // Has to come first: in an empty map the iterator below would be the end, and reading from it
    // is undefined.
    if (botNewConfigsByBotLevel.empty()) return unknown;
    // Finds the first row above the level, so the one before it is the level itself or the nearest
    // below. With rows for levels 1 and 3, level 2 gets row 1, and level 0 gets row 1 as there is
    // nothing below it.
    auto above = botNewConfigsByBotLevel.upper_bound(botLevel);
    return above == botNewConfigsByBotLevel.begin() ? above->second : std::prev(above)->second;
}
