#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/data/Dates.h"

/// Dates as short texts in the settings store: "2019_3_7_9_5_2", without fractions of a second and without a kind.
namespace DateTimeUtil {

std::string DateTimeToDateStr(const DateTime& date);
/// Missing or unreadable parts count as 0; an empty text is the first date there is. Nothing when the parts are no date.
std::optional<DateTime> DateStrToDateTime(std::string_view dateStr);
/// 0 when there is no such part or when it is no whole number.
int ParseDateParameter(std::span<const std::string_view> split, size_t index);

}  // namespace DateTimeUtil

/// Dates from configuration cells: a date text, a spreadsheet's day number, Unix seconds or Unix milliseconds.
/// The answer is of kind Utc, or converted to local time when asked.
namespace DateTimeBuilder {

/// The zone in which a text without one is read.
enum class DefaultTimezone { Utc = 0, Local = 1 };

DateTime FromUnixTimestamp(double unixTimestamp, bool toLocalTime = false);
DateTime FromMillisecondTimestamp(double millisecondTimestamp, bool toLocalTime = false);
/// Days since 1899-12-30; a fraction is a part of a day.
DateTime FromSpreadsheetTimestamp(double spreadsheetTimestamp, bool toLocalTime = false);
std::optional<DateTime> FromString(std::string_view dateTimeString, DefaultTimezone defaultTimezone = DefaultTimezone::Utc,
                                   bool toLocalTime = false);
/// Tells the four forms apart by themselves: numbers below 200,000 are days, below 4,000,000,000 seconds.
std::optional<DateTime> FromObject(std::string_view source, DefaultTimezone defaultTimezone = DefaultTimezone::Utc,
                                   bool toLocalTime = false);

}  // namespace DateTimeBuilder
