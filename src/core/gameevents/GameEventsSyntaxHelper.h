#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace ZOGameEvents {

class GameEventItem;
class GameEventTriggerData;

/// A condition or action text, taken apart once: "CHECK(VAR(rankPos) = 1)".
///
/// The text is a row of groups, each a name with its parentheses; what stands between groups is ignored. All groups must pass.
/// In a group the innermost calls are replaced by their results until none is left, and what remains must be a number:
///     VAR(key)              a value of the event
///     CHECK(x), IF(x)       x, and fails unless it is above zero
///     IF(x, yes, no)        the text of one of the two
///     NAME(text)            a command of the listener
class GameEventScript {
public:
    GameEventScript() = default;
    explicit GameEventScript(std::string_view text);

    /// True when every group passes; the first that fails ends the run. A script without groups passes.
    bool Run(const GameEventTriggerData* triggerData, GameEventItem* gameEventItem) const;

private:
    /// A call within its group's text.
    struct Call {
        size_t start, end;  // "VAR(key)"
        size_t parenthesis;
    };
    struct Group {
        std::string text;
        std::vector<Call> calls;  // the innermost ones
    };
    static void FindCalls(std::string_view text, std::vector<Call>& calls);
    static bool Run(const Group& group, const GameEventTriggerData* triggerData, GameEventItem* gameEventItem);

    std::vector<Group> groups;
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
