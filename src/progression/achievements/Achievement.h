#pragma once

#include <optional>
#include <string>
#include <vector>

#include "config/handlers/ProgressionConfigurationHandlers.h"
#include "core/gameevents/CallScript.h"
#include "core/gameevents/GameEventTriggerData.h"

/// An achievement and how far the player has come with it. A level is reached when the step is as high as its objective; it counts when the
/// server has confirmed it.
///
/// Its script is run at each event that it listens to, "CHECK(lVAR(win)=1) UPDATE(1)", and stops at the first command that fails:
///     CHECK(x)                  fails for 0 and -1
///     CHECK(x, yes, no)         the text of one of the two
///     UPDATE(n), SET(n)         more steps, or so many
///     VALUE()                   the steps
///     lVAR(key)                 a value of the event
///     gPREF(key), sPREF(key,n)  what the script remembers
class Achievement {
public:
    explicit Achievement(const AchievementConfig& config) : Config(config), script(config.ActionData) {}

    const AchievementConfig Config;

    // Remembered for each player. Levels count from 0; -1 for none.
    int LocalStep() const { return Recall("LStp", 0); }
    int LocalCompleted() const { return Recall("LCmpl", -1); }
    int LocalCollected() const { return Recall("LClt", -1); }

    /// Of the level with this id; nothing for a level of another achievement.
    std::optional<int> IndexOf(int levelId) const;
    // As players see it: the level whose reward they collect next
    bool GetIsCompletedUI() const { return LocalCollected() + 1 >= static_cast<int>(Config.LevelIds.size()); }
    bool GetIsCollectable() const { return LocalCollected() < LocalCompleted(); }
    int GetObjectiveForThisLevelUI() const;
    AchievementConfig::Reward ShownReward() const;

    /// The ids of levels that are reached and not confirmed.
    std::vector<int> CheckCompletionUpdate() const;

    /// Runs the script. True when it changed the steps.
    bool Compute(const ZOGameEvents::GameEventTriggerData& data);
    /// Neither ever goes back.
    void Complete(int level);
    void Collect(int level);

private:
    using Result = std::optional<std::string>;
    Result ComputeSingleAction(std::string_view command, std::string_view argument, const ZOGameEvents::GameEventTriggerData& data);
    static Result Check(std::string_view argument);
    Result ChangeStep(std::string_view argument, bool isAdded);

    std::string Key(std::string_view what) const;
    int Recall(std::string_view what, int otherwise) const;
    void Remember(std::string_view what, int value);
    int ObjectiveOf(int level) const;

    ZOGameEvents::CallScript script;
    bool hasChanged = false;  // in the run of the script
};
