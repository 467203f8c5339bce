#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// Amounts and clock times as screens show them.
namespace KDT::Core::StringUtils {

/// "1,234,567"
std::string FormatGroupSeparator(int32_t number, std::string_view separator = ",");
std::string FormatGroupSeparator(uint64_t number, std::string_view separator = ",");

/// From a thousand on shortened to "1,5K" and "2,5M", with a decimal comma. The form is that of Numbers::Write, such as "F1";
/// an empty one gives all digits of the number in single precision.
std::string FormatGroupSeparatorMK(int32_t number, std::string_view decimalFormatting);
std::string FormatGroupSeparatorMK(uint64_t number, std::string_view decimalFormatting);

/// For sums that have little room: "12.3M", "1.2B"; below a million all digits.
std::string FormatShort(uint64_t number);

/// "01:15", or "01:15:45" with hundredths. Takes seconds, whatever its name says; minutes go on beyond 60.
std::string MillisecondsToTime(float time, bool printCents);

}  // namespace KDT::Core::StringUtils

namespace Corvalen::Core::StringUtils {
using KDT::Core::StringUtils::FormatGroupSeparator;
}

namespace StringExtensions {

/// The first character in upper case, the rest unchanged.
std::string Capitalize(std::string_view str);
/// How many characters of the text are among `chars`.
int CountChars(std::string_view str, std::string_view chars);
/// Where the n-th occurrence stands, -1 when there are fewer. An n below 1 counts as 1.
int N_IndexOf(std::string_view str, char character, int n);
/// Reads the parts that are numbers and skips the others.
std::vector<int> GetIntsFromCSV(std::string_view str, char separator);
std::vector<float> GetFloatsFromCSV(std::string_view str, char separator);
/// The text with one more value at its end.
std::string AddCSVValue(std::string str, std::string_view value, char separator);
inline std::string AddCSVValue(std::string str, int64_t value, char separator) {
    return AddCSVValue(std::move(str), std::to_string(value), separator);
}

}  // namespace StringExtensions
