#pragma once

#include <string_view>

#include "core/gameevents/CallScript.h"

namespace ZOGameEvents {

class GameEventItem;
class GameEventTriggerData;

/// A condition or action text: "CHECK(VAR(rankPos) = 1)". All of its groups must pass, each by coming to a number.
///     VAR(key)              a value of the event
///     CHECK(x), IF(x)       x, and fails unless it is above zero
///     IF(x, yes, no)        the text of one of the two
///     NAME(text)            a command of the listener
class GameEventScript {
public:
    GameEventScript() = default;
    explicit GameEventScript(std::string_view text) : calls(text) {}

    /// True when every group passes; the first that fails ends the run. A script without groups passes.
    bool Run(const GameEventTriggerData* triggerData, GameEventItem* gameEventItem) const;

private:
    CallScript calls;
};

class GameEventsSyntaxHelper {
public:
    /// Runs a condition or action text that is used once.
    static bool ComputeActions(std::string_view text, const GameEventTriggerData* triggerData, GameEventItem* gameEventItem) {
        return GameEventScript(text).Run(triggerData, gameEventItem);
    }
    /// Not-a-number when the text is not numeric.
    static double Evaluate(std::string_view expression);
};

}  // namespace ZOGameEvents
