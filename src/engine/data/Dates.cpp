#include "engine/data/Dates.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/data/Numbers.h"
#include "engine/data/Utf8.h"
#include "engine/time/Clocks.h"

namespace {

using std::chrono::year_month_day;

constexpr int64_t daysToUnixEpoch = WallClock::unixEpochTicks / DateTime::ticksPerDay;
constexpr std::string_view monthNames[] = {"January", "February", "March",     "April",   "May",      "June",
                                           "July",    "August",   "September", "October", "November", "December"};
constexpr std::string_view dayNames[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

std::chrono::sys_days DayOf(int64_t ticks) {
    return std::chrono::sys_days(std::chrono::days(ticks / DateTime::ticksPerDay - daysToUnixEpoch));
}

year_month_day CalendarOf(int64_t ticks) {
    return year_month_day(DayOf(ticks));
}

int64_t TicksOf(const year_month_day& day) {
    return (std::chrono::sys_days(day).time_since_epoch().count() + daysToUnixEpoch) * DateTime::ticksPerDay;
}

DateTime Held(__int128 ticks, DateKind kind) {
    return DateTime(static_cast<int64_t>(std::clamp<__int128>(ticks, 0, DateTime::mostTicks)), kind);
}

}  // namespace

DateTime DateTime::UtcNow() {
    return DateTime(WallClock::UtcTicks(), DateKind::Utc);
}
DateTime DateTime::LocalNow() {
    return DateTime(WallClock::LocalTicks(), DateKind::Local);
}
DateTime DateTime::FromUnixSeconds(double seconds) {
    return DateTime(WallClock::unixEpochTicks, DateKind::Utc).AddSeconds(seconds);
}

std::optional<DateTime> DateTime::From(int year, int month, int day, int hour, int minute, int second, int millisecond, DateKind kind) {
    auto within = [](int value, int least, int most) { return value >= least && value <= most; };
    if (!within(year, 1, 9999) || !within(month, 1, 12) || !within(day, 1, 31) || !within(hour, 0, 23) || !within(minute, 0, 59) ||
        !within(second, 0, 59) || !within(millisecond, 0, 999))
        return std::nullopt;
    year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                        std::chrono::day(static_cast<unsigned>(day))};
    if (!date.ok()) return std::nullopt;
    return DateTime(TicksOf(date) + (hour * 3600 + minute * 60 + second) * ticksPerSecond + millisecond * ticksPerMillisecond, kind);
}

int DateTime::Year() const {
    return static_cast<int>(CalendarOf(ticks).year());
}
int DateTime::Month() const {
    return static_cast<int>(static_cast<unsigned>(CalendarOf(ticks).month()));
}
int DateTime::Day() const {
    return static_cast<int>(static_cast<unsigned>(CalendarOf(ticks).day()));
}
int DateTime::Hour() const {
    return static_cast<int>(ticks % ticksPerDay / (3600 * ticksPerSecond));
}
int DateTime::Minute() const {
    return static_cast<int>(ticks / (60 * ticksPerSecond) % 60);
}
int DateTime::Second() const {
    return static_cast<int>(ticks / ticksPerSecond % 60);
}
int DateTime::DayOfWeek() const {
    return static_cast<int>((ticks / ticksPerDay + 1) % 7);
}
int DateTime::DayOfYear() const {
    return static_cast<int>((ticks - From(Year(), 1, 1)->ticks) / ticksPerDay) + 1;
}
DateTime DateTime::Date() const {
    return DateTime(ticks - ticks % ticksPerDay, kind);
}

DateTime DateTime::AddSeconds(double seconds) const {
    constexpr double mostMilliseconds = 1e15;  // beyond every date, yet safe to convert
    double milliseconds = std::round(seconds * 1000);
    if (std::isnan(milliseconds)) return *this;
    auto whole = static_cast<int64_t>(std::clamp(milliseconds, -mostMilliseconds, mostMilliseconds));
    return Held(static_cast<__int128>(whole) * ticksPerMillisecond + ticks, kind);
}

DateTime DateTime::AddMonths(int months) const {
    year_month_day date = CalendarOf(ticks);
    int64_t count = int64_t{static_cast<int>(date.year())} * 12 + static_cast<unsigned>(date.month()) - 1 + months;
    if (count < 12) return DateTime(0, kind);
    if (count >= 120'000) return DateTime(mostTicks, kind);
    auto year = std::chrono::year(static_cast<int>(count / 12));
    auto month = std::chrono::month(static_cast<unsigned>(count % 12 + 1));
    std::chrono::day lastDay = (year / month / std::chrono::last).day();
    return DateTime(TicksOf(year / month / std::min(date.day(), lastDay)) + ticks % ticksPerDay, kind);
}

DateTime DateTime::ToUtc() const {
    if (kind == DateKind::Utc) return *this;
    // The first guess may lie on the wrong side of a change to or from summer time.
    int64_t guess = ticks - WallClock::UtcOffsetSeconds(ticks) * ticksPerSecond;
    return Held(ticks - static_cast<__int128>(WallClock::UtcOffsetSeconds(guess)) * ticksPerSecond, DateKind::Utc);
}

DateTime DateTime::ToLocal() const {
    if (kind == DateKind::Local) return *this;
    return Held(ticks + static_cast<__int128>(WallClock::UtcOffsetSeconds(ticks)) * ticksPerSecond, DateKind::Local);
}

double DateTime::UnixSeconds() const {
    return static_cast<double>(ticks - WallClock::unixEpochTicks) / static_cast<double>(ticksPerSecond);
}

// ---- Writing

namespace {

std::string WritePart(const DateTime& date, char letter, int length) {
    auto digits = [&](int value) { return Numbers::Padded(value, std::min(length, 2)); };
    switch (letter) {
        case 'y': return length <= 2 ? digits(date.Year() % 100) : Numbers::Padded(date.Year(), length);
        case 'M': {
            if (length <= 2) return digits(date.Month());
            std::string_view name = monthNames[date.Month() - 1];
            return std::string(length == 3 ? name.substr(0, 3) : name);
        }
        case 'd': {
            if (length <= 2) return digits(date.Day());
            std::string_view name = dayNames[date.DayOfWeek()];
            return std::string(length == 3 ? name.substr(0, 3) : name);
        }
        case 'H': return digits(date.Hour());
        case 'h': return digits((date.Hour() + 11) % 12 + 1);
        case 'm': return digits(date.Minute());
        case 's': return digits(date.Second());
        case 'f': return Numbers::Padded(date.ticks % DateTime::ticksPerSecond, 7).substr(0, length);
        case 't': return std::string(date.Hour() < 12 ? "AM" : "PM").substr(0, length);
        default: return std::string(length, letter);
    }
}

}  // namespace

std::string DateTime::Text(std::string_view pattern) const {
    std::string text;
    for (size_t i = 0; i < pattern.size();) {
        char letter = pattern[i];
        if (letter == '\'') {
            size_t end = std::min(pattern.find('\'', i + 1), pattern.size());
            text += pattern.substr(i + 1, end - i - 1);
            i = end + 1;
            continue;
        }
        size_t end = std::min(pattern.find_first_not_of(letter, i), pattern.size());
        text += WritePart(*this, letter, static_cast<int>(end - i));
        i = end;
    }
    return text;
}

// ---- Reading

namespace {

/// Reads a date piece by piece, whatever their order, and decides at the end which number was what.
class DateReader {
public:
    explicit DateReader(std::string_view text) : rest(text) {}

    std::optional<DateTime> Read() {
        while (SkipBlanks()) {
            if (!ReadPiece()) return std::nullopt;
        }
        return Combine();
    }

private:
    struct Number {
        int value, digits;
        char before;  // what joins it to the number before: '/', '-', '.' or a blank
    };

    bool SkipBlanks() {
        while (!rest.empty() && (std::string_view(" \t\r\n,").find(rest[0]) != std::string_view::npos)) {
            rest.remove_prefix(1);
            joint = ' ';
        }
        return !rest.empty();
    }

    static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
    static bool IsLetter(char c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }
    bool NextIs(char c) const { return rest.starts_with(c); }

    bool ReadPiece() {
        if (IsDigit(rest[0])) return ReadNumber();
        insideDate = insideDate && !IsLetter(rest[0]);
        if (IsLetter(rest[0])) return ReadWord();
        char sign = rest[0];
        bool startsZone = hour >= 0 && !insideDate && (sign == '+' || sign == '-');
        rest.remove_prefix(1);
        if (startsZone) return ReadZone(sign == '-' ? -1 : 1);
        if (sign != '/' && sign != '-' && sign != '.') return false;
        bool joins = (!numbers.empty() || month > 0) && !rest.empty() && joint == 0;
        joint = sign;
        return joins;
    }

    std::optional<Number> TakeNumber(size_t mostDigits) {
        size_t digits = 0;
        while (digits < rest.size() && IsDigit(rest[digits])) digits++;
        if (digits == 0 || digits > mostDigits) return std::nullopt;
        int value = 0;
        std::from_chars(rest.data(), rest.data() + digits, value);
        rest.remove_prefix(digits);
        return Number{value, static_cast<int>(digits), joint};
    }

    bool ReadNumber() {
        std::optional<Number> number = TakeNumber(4);
        if (!number) return false;
        insideDate = !NextIs(':');
        if (!insideDate) return ReadTime(number->value);
        numbers.push_back(*number);
        joint = 0;
        return numbers.size() <= 3;
    }

    bool ReadTime(int hours) {
        if (hour >= 0) return false;
        hour = hours;
        joint = 0;
        for (int* part : {&minute, &second}) {
            if (!NextIs(':')) break;
            rest.remove_prefix(1);
            std::optional<Number> number = TakeNumber(2);
            if (!number) return false;
            *part = number->value;
        }
        if (!NextIs('.')) return true;
        rest.remove_prefix(1);
        size_t digits = 0;
        for (int64_t worth = DateTime::ticksPerSecond / 10; digits < rest.size() && IsDigit(rest[digits]); digits++, worth /= 10)
            fraction += (rest[digits] - '0') * worth;
        rest.remove_prefix(digits);
        return digits > 0;
    }

    bool ReadZone(int sign) {
        std::optional<Number> hours = TakeNumber(4);
        if (!hours) return false;
        int minutes = hours->digits > 2 ? hours->value / 100 * 60 + hours->value % 100 : hours->value * 60;
        if (NextIs(':')) {
            rest.remove_prefix(1);
            std::optional<Number> more = TakeNumber(2);
            if (!more || more->value > 59 || hours->digits > 2) return false;
            minutes += more->value;
        }
        if (minutes > 14 * 60 || offset != 0) return false;
        hasZone = true;
        offset = sign * minutes;
        return true;
    }

    bool ReadWord() {
        size_t length = 0;
        while (length < rest.size() && IsLetter(rest[length])) length++;
        std::string_view word = rest.substr(0, length);
        rest.remove_prefix(length);
        auto is = [&](std::string_view other) { return Utf8::EqualIgnoringCase(word, other); };
        auto names = [&](std::string_view name) { return is(name) || is(name.substr(0, 3)); };

        if (is("T")) return !numbers.empty() && !rest.empty() && IsDigit(rest[0]);
        if (is("Z") || is("GMT") || is("UTC")) return hour >= 0 && !std::exchange(hasZone, true);
        if (is("AM") || is("PM")) return ReadHalfOfDay(is("PM"));
        for (int i = 0; i < 12; i++) {
            if (!names(monthNames[i])) continue;
            joint = 0;
            return std::exchange(month, i + 1) == 0;
        }
        return std::any_of(std::begin(dayNames), std::end(dayNames), names);
    }

    bool ReadHalfOfDay(bool afternoon) {
        // "10 PM" has no minutes to tell the hour from a day.
        if (hour < 0 && !numbers.empty()) {
            hour = numbers.back().value;
            numbers.pop_back();
        }
        if (hour < 1 || hour > 12 || halfSeen) return false;
        halfSeen = true;
        hour = hour % 12 + (afternoon ? 12 : 0);
        return true;
    }

    /// Which number is the year, the month and the day.
    std::optional<std::array<int, 3>> DateParts() const {
        DateTime today = DateTime::LocalNow();
        auto isYear = [&](size_t i) { return numbers[i].digits >= 3; };
        auto year = [&](size_t i) {
            int value = numbers[i].value;
            return numbers[i].digits > 2 ? value : value < 50 ? 2000 + value : 1900 + value;
        };
        auto plain = [&](size_t i) { return numbers[i].value; };

        if (month > 0) {
            switch (numbers.size()) {
                case 1: return isYear(0) ? std::array{year(0), month, 1} : std::array{today.Year(), month, plain(0)};
                case 2: return isYear(0) ? std::array{year(0), month, plain(1)} : std::array{year(1), month, plain(0)};
                default: return std::nullopt;
            }
        }
        switch (numbers.size()) {
            case 0: return hour >= 0 ? std::optional(std::array{today.Year(), today.Month(), today.Day()}) : std::nullopt;
            case 2:
                // Two numbers around a point or a blank are no date.
                if (numbers[1].before != '/' && numbers[1].before != '-') return std::nullopt;
                if (isYear(0)) return std::array{year(0), plain(1), 1};
                return isYear(1) ? std::array{year(1), plain(0), 1} : std::array{today.Year(), plain(0), plain(1)};
            case 3: return isYear(0) ? std::array{year(0), plain(1), plain(2)} : std::array{year(2), plain(0), plain(1)};
            default: return std::nullopt;
        }
    }

    std::optional<DateTime> Combine() const {
        std::optional<std::array<int, 3>> parts = DateParts();
        if (!parts || joint == '-' || joint == '/' || joint == '.') return std::nullopt;
        auto [year, month, day] = *parts;
        std::optional<DateTime> date = DateTime::From(year, month, day, std::max(hour, 0), minute, second);
        if (!date) return std::nullopt;
        int64_t ticks = date->ticks + fraction - offset * 60 * DateTime::ticksPerSecond;
        if (ticks < 0 || ticks > DateTime::mostTicks) return std::nullopt;
        return DateTime(ticks, hasZone ? DateKind::Utc : DateKind::Unspecified);
    }

    std::string_view rest;
    std::vector<Number> numbers;
    int month = 0, hour = -1, minute = 0, second = 0, offset = 0;
    int64_t fraction = 0;
    char joint = 0;
    bool insideDate = false;  // a "-" there joins numbers; anywhere else it begins a zone
    bool hasZone = false, halfSeen = false;
};

}  // namespace

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    return DateReader(text).Read();
}
