#pragma once

#include <optional>
#include <string_view>

namespace ZOGameEvents {

/// Evaluates one arithmetic or comparison expression: numbers, quoted texts, + - * / %, comparisons, "and", "or", "not(...)".
/// A comparison gives 1 or 0. A name without quotes stands for nothing: it is no number and equals no text.
/// Not-a-number when the text is not numeric or can't be read.
double EvaluateExpression(std::string_view text);
/// Nothing for fractions and for what is too large.
std::optional<int> EvaluateWholeNumber(std::string_view text);

}  // namespace ZOGameEvents
