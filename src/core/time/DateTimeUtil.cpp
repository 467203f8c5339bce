#include "core/time/DateTimeUtil.h"

#include <array>
#include <cmath>

#include "engine/data/Numbers.h"
#include "engine/data/Text.h"
#include "engine/data/TextParts.h"
#include "engine/time/Clocks.h"

namespace DateTimeUtil {

std::string DateTimeToDateStr(const DateTime& date) {
    return Format("{}_{}_{}_{}_{}_{}", date.Year(), date.Month(), date.Day(), date.Hour(), date.Minute(), date.Second());
}

std::optional<DateTime> DateStrToDateTime(std::string_view dateStr) {
    if (dateStr.empty()) return DateTime();
    std::array<std::string_view, 6> split;
    for (std::string_view& part : split) part = TextParts::Take(dateStr, "_");
    auto part = [&](size_t index) { return ParseDateParameter(split, index); };
    return DateTime::From(part(0), part(1), part(2), part(3), part(4), part(5));
}

int ParseDateParameter(std::span<const std::string_view> split, size_t index) {
    return index < split.size() ? Numbers::ParseInt(split[index]).value_or(0) : 0;
}

}  // namespace DateTimeUtil

namespace DateTimeBuilder {

namespace {

constexpr double DaysBelow = 200'000;
constexpr double SecondsBelow = 4'000'000'000;
constexpr DateTime UnixReference(WallClock::unixEpochTicks, DateKind::Utc);
constexpr DateTime SpreadsheetReference(WallClock::unixEpochTicks - 25'569 * DateTime::ticksPerDay, DateKind::Utc);

DateTime In(const DateTime& utc, bool toLocalTime) {
    return toLocalTime ? utc.ToLocal() : utc;
}

bool IsWithinTheCalendar(double unixSeconds) {
    return unixSeconds < static_cast<double>((DateTime::mostTicks - WallClock::unixEpochTicks) / DateTime::ticksPerSecond);
}

}  // namespace

DateTime FromUnixTimestamp(double unixTimestamp, bool toLocalTime) {
    return In(UnixReference.AddSeconds(unixTimestamp), toLocalTime);
}

DateTime FromMillisecondTimestamp(double millisecondTimestamp, bool toLocalTime) {
    return FromUnixTimestamp(millisecondTimestamp / 1000, toLocalTime);
}

DateTime FromSpreadsheetTimestamp(double spreadsheetTimestamp, bool toLocalTime) {
    return In(SpreadsheetReference.AddDays(spreadsheetTimestamp), toLocalTime);
}

std::optional<DateTime> FromString(std::string_view dateTimeString, DefaultTimezone defaultTimezone, bool toLocalTime) {
    std::optional<DateTime> date = DateTime::Parse(dateTimeString);
    if (!date) return std::nullopt;
    if (date->kind == DateKind::Unspecified)
        date = date->WithKind(defaultTimezone == DefaultTimezone::Local ? DateKind::Local : DateKind::Utc);
    return In(date->ToUtc(), toLocalTime);
}

std::optional<DateTime> FromObject(std::string_view source, DefaultTimezone defaultTimezone, bool toLocalTime) {
    if (auto date = FromString(source, defaultTimezone, toLocalTime)) return date;
    std::optional<double> number = Numbers::ParseAmount(source);
    if (!number || *number < 0 || !std::isfinite(*number)) return std::nullopt;
    if (*number < DaysBelow) return FromSpreadsheetTimestamp(*number, toLocalTime);
    if (*number < SecondsBelow) return FromUnixTimestamp(*number, toLocalTime);
    if (!IsWithinTheCalendar(*number / 1000)) return std::nullopt;
    return FromMillisecondTimestamp(*number, toLocalTime);
}

}  // namespace DateTimeBuilder
