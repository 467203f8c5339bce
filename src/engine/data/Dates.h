#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

enum class DateKind { Unspecified, Utc, Local };

/// A moment of the calendar in ticks of 100 nanoseconds since the year 1, with the clock it was read from.
/// Comparing and subtracting look at the ticks alone.
class DateTime {
public:
    static constexpr int64_t ticksPerMillisecond = 10'000;
    static constexpr int64_t ticksPerSecond = 10'000'000;
    static constexpr int64_t ticksPerDay = 86'400 * ticksPerSecond;
    static constexpr int64_t mostTicks = 3'155'378'975'999'999'999;  // the end of the year 9999

    int64_t ticks = 0;
    DateKind kind = DateKind::Unspecified;

    constexpr DateTime() = default;
    constexpr explicit DateTime(int64_t ticks, DateKind kind = DateKind::Unspecified) : ticks(ticks), kind(kind) {}

    static DateTime UtcNow();
    static DateTime LocalNow();
    static DateTime FromUnixSeconds(double seconds);  // of kind Utc
    /// Nothing when there is no such day or time.
    static std::optional<DateTime> From(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0,
                                        DateKind kind = DateKind::Unspecified);

    /// Reads the usual ways to write a date and a time: "2019-03-07 10:00", "2019-03-07T10:00:00.5Z", "03/07/2019 10:00 AM +01:00",
    /// "7 March 2019", "Thu, 07 Mar 2019 10:00:00 GMT", "10:00" for today. With a zone the answer is of kind Utc,
    /// otherwise of kind Unspecified.
    static std::optional<DateTime> Parse(std::string_view text);

    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const;
    int Minute() const;
    int Second() const;
    int DayOfWeek() const;  // 0 is Sunday
    int DayOfYear() const;  // from 1
    DateTime Date() const;  // midnight of the same day

    /// The amount is rounded to whole milliseconds. The answer stays within the years 1 to 9999.
    DateTime AddSeconds(double seconds) const;
    DateTime AddDays(double days) const { return AddSeconds(days * 86'400); }
    /// The day is cut to the length of the month.
    DateTime AddMonths(int months) const;

    /// An unspecified date counts as local for ToUtc, and as UTC for ToLocal.
    DateTime ToUtc() const;
    DateTime ToLocal() const;
    DateTime WithKind(DateKind other) const { return DateTime(ticks, other); }
    /// Of the ticks as they stand, whatever the kind.
    double UnixSeconds() const;

    /// "03/07/2019 10:00:00" by default; or a pattern of yyyy yy MMMM MMM MM M dddd ddd dd d HH H hh h mm m ss s f..fffffff tt
    /// with anything else as it stands, or within ' '.
    std::string Text(std::string_view pattern = "MM/dd/yyyy HH:mm:ss") const;

    constexpr auto operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }
    constexpr bool operator==(const DateTime& other) const { return ticks == other.ticks; }
};
