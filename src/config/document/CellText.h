#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Json;

/// What the cells of the configuration read as. Designers write by hand: a text that doesn't fit is 0, never an error.
namespace CellText {

/// Every cell also has a text: 3 is "3", 3.0 too, a switch "True" or "False".
std::string Of(const Json& value);

int ToInt(std::string_view text);
float ToFloat(std::string_view text);
/// Empty, "0" and whatever contains "no" or "false" is off; anything else is on.
bool ToSwitch(std::string_view text);
/// For values of a test group: 1, 0, true and false, and off for what contains "no" or "false"; otherwise the fallback.
bool ToTestedSwitch(std::string_view text, bool fallback);
/// "true" and "false" in any case, with blanks around them; nothing else is a word for a switch here.
std::optional<bool> ToBoolWord(std::string_view text);

std::vector<std::string> Split(std::string_view text, char delimiter);
/// None for an empty text; a piece that is no number counts as 0.
std::vector<int> ToIntList(std::string_view text, char delimiter);
std::vector<float> ToFloatList(std::string_view text, char delimiter);

}  // namespace CellText
