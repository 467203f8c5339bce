#pragma once

#include <cstddef>
#include <string>
#include <string_view>

/// Texts are UTF-8 everywhere. Bytes that are none read as U+FFFD, one for each.
namespace Utf8 {

/// Takes the first character off the text, which must not be empty.
char32_t Next(std::string_view& text);
void Append(std::string& text, char32_t character);
std::u32string Characters(std::string_view text);
std::string From(std::u32string_view characters);
bool IsValid(std::string_view text);
/// The same text with every wrong byte replaced.
std::string Repaired(std::string_view text);

/// Length in 16-bit units, which is how the game's limits count: characters beyond U+FFFF take two.
size_t UnitLength(std::string_view text);
/// The longest beginning of at most that many 16-bit units that cuts no character in two.
std::string_view FirstUnits(std::string_view text, size_t most);

char32_t Upper(char32_t character);
char32_t Lower(char32_t character);
std::string Upper(std::string_view text);
std::string Lower(std::string_view text);

bool EqualIgnoringCase(std::string_view a, std::string_view b);
bool ContainsIgnoringCase(std::string_view text, std::string_view part);
/// For lists that people read: by letters first, then by accents, then by case. Negative when `a` comes first.
int Compare(std::string_view a, std::string_view b);

std::string_view Trimmed(std::string_view text);

}  // namespace Utf8
