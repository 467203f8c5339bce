#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ZOGameEvents {

/// A text of calls, taken apart once: "CHECK(VAR(rankPos) = 1) STEP(1)". It is a row of groups, each a name with its parentheses; what
/// stands between groups is ignored. Whoever runs it says what the calls do.
class CallScript {
    /// Within its group's text.
    struct Call {
        size_t start, end;  // "VAR(key)"
        size_t parenthesis;
    };

public:
    /// What a call comes to; nothing when it fails. Both parts come without the blanks around them.
    using Compute = std::function<std::optional<std::string>(std::string_view name, std::string_view argument)>;

    class Group {
    public:
        std::string_view Name() const { return std::string_view(text).substr(0, nameLength); }
        /// The innermost calls are replaced by what they come to until none is left. What remains is the result; not-a-number when it isn't
        /// one. Nothing as soon as a call fails.
        std::optional<double> Reduce(const Compute& compute) const;

    private:
        friend class CallScript;
        std::string text;
        size_t nameLength = 0;
        std::vector<Call> calls;  // the innermost ones
    };

    CallScript() = default;
    explicit CallScript(std::string_view text);
    const std::vector<Group>& Groups() const { return groups; }

    /// A number as scripts write it; nothing for not-a-number.
    static std::optional<std::string> TextOf(double number);

private:
    static void FindCalls(std::string_view text, std::vector<Call>& calls);
    std::vector<Group> groups;
};

}  // namespace ZOGameEvents
