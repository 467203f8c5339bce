#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Translated texts for time left. Times are in seconds unless named otherwise; negative ones count as 0.
namespace UIUtils {

/// "1h 02m " with hours, "5m 09s" without, "9s" alone. The filler stands before minutes or seconds of one digit: "0" or nothing.
std::string SecondsToTimeString(double time, std::string_view strToUseWhenLessThan9);
/// The same with 1 to 3 decimals of the seconds, cut: "1.05s".
std::string SecondsToTimeStringWithCents(int64_t milliseconds, int decimals);
/// All of it in seconds, rounded: "1,234.50s".
std::string SecondsToTimeStringOnlySeconds(int64_t milliseconds, int decimals);
/// Empty below one hour.
std::string SecondsToTimeStringOnlyHours(double time);
/// Whole days are not shown.
std::string SecondsToTimeStringShort(double time);
/// At most so many units, the largest first. Minutes never stand beside weeks, seconds never beside days.
std::string SecondsToTimeStringFull(double time, int numberOfDigits, bool showWeeks = true);
/// From the largest unit there is, with all that follow it: "1w 0d 3h ", "1d 2h 05m ", "1h 00m 07s".
std::string GetTimeString(double time);
/// Not translated: "2H 5MIN", "5M 9SEC".
std::string SecondsToTimeStringCapital(double time);

}  // namespace UIUtils
