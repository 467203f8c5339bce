#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Numbers from and to text, the same on every machine whatever its language: "." before decimals, "," between groups.
namespace Numbers {

/// The whole text must be the number. White space around it and a sign before it are allowed.
std::optional<int64_t> ParseWhole(std::string_view text);
std::optional<uint64_t> ParseNatural(std::string_view text);
std::optional<int> ParseInt(std::string_view text);

/// Sign, decimals and exponent; never infinite or undefined.
std::optional<double> ParseFraction(std::string_view text);
std::optional<float> ParseSingle(std::string_view text);
/// Also reads what spreadsheets write: "1,234.50", "(12)" for -12, a currency sign.
std::optional<double> ParseAmount(std::string_view text);

/// "1,234,567"
std::string Grouped(int64_t number, std::string_view separator = ",");
std::string Grouped(uint64_t number, std::string_view separator = ",");
inline std::string Grouped(int number, std::string_view separator = ",") {
    return Grouped(static_cast<int64_t>(number), separator);
}

/// Exactly that many decimals. A half goes away from zero, as the number reads in decimal: 2.675 gives "2.68".
std::string Fixed(double number, int decimals);
std::string Fixed(float number, int decimals);
/// The same with groups: "1,234.50".
std::string GroupedFixed(double number, int decimals);

/// At least that many digits: Padded(7, 2) is "07".
std::string Padded(int64_t number, int digits);

/// At most 15 significant digits, an exponent only where the number is very large or small: "2.5", "3", "1E+15".
std::string General(double number);
/// The shortest text that reads back as the same number.
std::string Shortest(double number);
std::string Shortest(float number);

/// By the usual short forms: "F2", "N0", "D2", "G", "" for the shortest text, or a picture such as "0", "0.0", "###", "#,##0.##".
std::string Write(double number, std::string_view form);
std::string Write(float number, std::string_view form);
std::string Write(int64_t number, std::string_view form);
inline std::string Write(int number, std::string_view form) {
    return Write(static_cast<int64_t>(number), form);
}

/// Rounds to that many decimals; an exact half goes to the even neighbour.
double RoundHalfToEven(double number, int decimals);

}  // namespace Numbers
