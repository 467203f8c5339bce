#include "progression/achievements/Achievement.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "config/player/PlayerData.h"
#include "core/gameevents/Expression.h"
#include "engine/storage/Settings.h"

using namespace ZOGameEvents;

// What is remembered

std::string Achievement::Key(std::string_view what) const {
    return PlayerData::Instance()->Id() + "_" + std::to_string(Config.ID) + std::string(what);
}

int Achievement::Recall(std::string_view what, int otherwise) const {
    return Settings::Player().GetInt(Key(what), otherwise);
}

void Achievement::Remember(std::string_view what, int value) {
    Settings::Player().SetInt(Key(what), value);
}

// Levels

std::optional<int> Achievement::IndexOf(int levelId) const {
    const auto found = std::ranges::find(Config.LevelIds, levelId);
    return found == Config.LevelIds.end() ? std::nullopt : std::optional(static_cast<int>(found - Config.LevelIds.begin()));
}

int Achievement::ObjectiveOf(int level) const {
    const auto index = static_cast<size_t>(level);
    return level >= 0 && index < Config.LevelObjectives.size() ? Config.LevelObjectives[index] : 0;
}

int Achievement::GetObjectiveForThisLevelUI() const {
    return ObjectiveOf(std::min(LocalCollected() + 1, static_cast<int>(Config.LevelObjectives.size()) - 1));
}

AchievementConfig::Reward Achievement::ShownReward() const {
    const auto& rewards = Config.AchiRewards;
    return rewards.empty() ? AchievementConfig::Reward() : rewards[std::min(static_cast<size_t>(LocalCollected() + 1), rewards.size() - 1)];
}

std::vector<int> Achievement::CheckCompletionUpdate() const {
    std::vector<int> reached;
    const auto levels = static_cast<int>(std::min(Config.LevelIds.size(), Config.LevelObjectives.size()));
    for (int level = LocalCompleted() + 1; level < levels && LocalStep() >= ObjectiveOf(level); level++)
        reached.push_back(Config.LevelIds[static_cast<size_t>(level)]);
    return reached;
}

void Achievement::Complete(int level) {
    if (level <= LocalCompleted()) return;
    Remember("LCmpl", level);
    Remember("LStp", std::max(LocalStep(), ObjectiveOf(level)));
}

void Achievement::Collect(int level) {
    if (level > LocalCollected()) Remember("LClt", level);
}

// The script

bool Achievement::Compute(const GameEventTriggerData& data) {
    constexpr std::array commands = {"CHECK", "UPDATE", "SET", "VALUE", "gPREF", "sPREF", "lVAR"};
    const auto compute = [&](std::string_view command, std::string_view argument) { return ComputeSingleAction(command, argument, data); };
    hasChanged = false;
    for (const CallScript::Group& group : script.Groups()) {
        if (std::ranges::find(commands, group.Name()) == commands.end()) break;
        const std::optional<double> result = group.Reduce(compute);
        if (!result) break;
        const bool isPassed = *result == std::floor(*result) && *result != 0 && *result != -1;
        if (group.Name() == "CHECK" && !isPassed) break;
    }
    return hasChanged;
}

Achievement::Result Achievement::ComputeSingleAction(std::string_view command, std::string_view argument,
                                                     const GameEventTriggerData& data) {
    // Scripts come over the network: what they remember lies apart from the game's own settings.
    const auto scriptKey = [&](std::string_view key) { return "achievements_" + std::string(key); };
    Settings& settings = Settings::Player();
    if (command.empty()) return CallScript::TextOf(EvaluateExpression(argument));
    if (command == "CHECK") return Check(argument);
    if (command == "UPDATE" || command == "SET") return ChangeStep(argument, command == "UPDATE");
    if (command == "VALUE") return std::to_string(LocalStep());
    if (command == "lVAR") {
        const auto* value = data.GetData(argument);
        return value ? std::optional(GameEventTriggerData::TextOf(*value)) : std::nullopt;
    }
    if (command == "gPREF") return settings.Has(scriptKey(argument)) ? std::optional(settings.GetText(scriptKey(argument))) : std::nullopt;
    if (command != "sPREF" || std::ranges::count(argument, ',') != 1) return std::nullopt;
    const size_t comma = argument.find(',');
    const std::string number = CallScript::TextOf(EvaluateExpression(argument.substr(comma + 1))).value_or("NaN");
    settings.SetText(scriptKey(argument.substr(0, comma)), number);
    return number;
}

Achievement::Result Achievement::Check(std::string_view argument) {
    const size_t first = argument.find(',');
    if (first == std::string_view::npos) return CallScript::TextOf(EvaluateExpression(argument)).value_or("NaN");
    const size_t second = argument.find(',', first + 1);
    const std::optional<int> condition = EvaluateWholeNumber(argument.substr(0, first));
    if (!condition || std::ranges::count(argument, ',') != 2) return std::nullopt;
    return std::string(*condition == 1 ? argument.substr(first + 1, second - first - 1) : argument.substr(second + 1));
}

Achievement::Result Achievement::ChangeStep(std::string_view argument, bool isAdded) {
    const std::optional<int> number = EvaluateWholeNumber(argument);
    if (!number) return std::nullopt;
    Remember("LStp", isAdded ? LocalStep() + *number : std::max(*number, ObjectiveOf(LocalCompleted())));
    hasChanged = true;
    return std::to_string(*number);
}
