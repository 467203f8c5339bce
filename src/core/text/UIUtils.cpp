#include "core/text/UIUtils.h"

#include <algorithm>
#include <cmath>

#include "core/text/Translation.h"
#include "engine/data/Numbers.h"

namespace {

struct Split {
    int64_t hours, minutes, seconds;  // hours are not cut at a day

    explicit Split(double time) {
        auto whole = static_cast<int64_t>(std::floor(std::max(time, 0.0)));
        hours = whole / 3600;
        minutes = whole / 60 % 60;
        seconds = whole % 60;
    }
};

/// The translated unit with its number in place of every "$".
std::string Unit(std::string_view key, std::string_view number) {
    return Translation::Text(key, {{"$", number}});
}
std::string Unit(std::string_view key, int64_t number) {
    return Unit(key, std::to_string(number));
}
std::string UnitInTwoDigits(std::string_view key, int64_t number) {
    return Unit(key, Numbers::Padded(number, 2));
}

std::string Filled(int64_t number, std::string_view filler) {
    return (number <= 9 ? std::string(filler) : std::string()) + std::to_string(number);
}

std::string HoursAndMinutes(const Split& time) {
    std::string text = Unit("time_hour_text", time.hours) + " ";
    if (time.minutes >= 1) text += UnitInTwoDigits("time_minute_text", time.minutes) + " ";
    return text;
}

}  // namespace

namespace UIUtils {

std::string SecondsToTimeString(double time, std::string_view strToUseWhenLessThan9) {
    Split split(time);
    if (split.hours >= 1) return HoursAndMinutes(split);
    if (split.minutes == 0) return Unit("time_second_text", Filled(split.seconds, strToUseWhenLessThan9));
    return Unit("time_minute_single_text", Filled(split.minutes, strToUseWhenLessThan9)) + " " +
           UnitInTwoDigits("time_second_text", split.seconds);
}

std::string SecondsToTimeStringWithCents(int64_t milliseconds, int decimals) {
    milliseconds = std::max<int64_t>(milliseconds, 0);
    Split split(milliseconds / 1000);
    if (split.hours >= 1) return HoursAndMinutes(split);
    std::string text;
    if (split.minutes > 0) text = Unit("time_minute_single_text", split.minutes) + " ";
    std::string fraction = Numbers::Padded(milliseconds % 1000, 3).substr(0, std::clamp(decimals, 1, 3));
    return text + Unit("time_second_single_text", std::to_string(split.seconds) + "." + fraction);
}

std::string SecondsToTimeStringOnlySeconds(int64_t milliseconds, int decimals) {
    return Unit("time_second_single_text", Numbers::GroupedFixed(std::max<int64_t>(milliseconds, 0) / 1000.0, decimals));
}

std::string SecondsToTimeStringOnlyHours(double time) {
    Split split(time);
    return split.hours >= 1 ? Unit("time_hours", split.hours) : "";
}

std::string SecondsToTimeStringShort(double time) {
    Split split(time);
    int64_t hourOfDay = split.hours % 24;
    if (hourOfDay >= 1) {
        std::string text = Unit("time_hour_text", hourOfDay) + " ";
        return split.minutes >= 1 ? text + Unit("time_minute_text", split.minutes) : text;
    }
    std::string text = split.minutes > 0 ? Unit("time_minute_single_text", split.minutes) + " " : "";
    return text + Unit("time_second_text", split.seconds);
}

std::string SecondsToTimeStringFull(double time, int numberOfDigits, bool showWeeks) {
    Split split(time);
    int64_t days = split.hours / 24;
    int64_t hours = split.hours % 24;
    int64_t weeks = showWeeks ? days / 7 : 0;
    days -= weeks * 7;

    std::string text;
    int count = 0;
    auto append = [&](std::string_view key, int64_t number) {
        text += Unit(key, number) + " ";
        return ++count >= numberOfDigits;
    };
    if (weeks >= 1 && append("time_week_text", weeks)) return text;
    if (days >= 1 && append("time_day_text", days)) return text;
    if (hours >= 1 && append("time_hour_text", hours)) return text;
    if (weeks >= 1) return text;
    if (hours >= 1 || split.minutes >= 1) {
        text += UnitInTwoDigits("time_minute_text", split.minutes) + " ";
        if (count + 1 >= numberOfDigits) return text;
    }
    if (days >= 1) return text;
    return text + UnitInTwoDigits("time_second_text", split.seconds);
}

std::string GetTimeString(double time) {
    const Split split(time);
    const int64_t allDays = split.hours / 24, weeks = allDays / 7, days = allDays % 7, hours = split.hours % 24;
    const bool hasDays = days > 0 || weeks > 0, hasHours = hours > 0 || hasDays;
    std::string text;
    if (weeks > 0) text += Unit("time_week_text", weeks) + " ";
    if (hasDays) text += Unit("time_day_text", days) + " ";
    if (hasHours) text += Unit("time_hour_text", hours) + " ";
    if (weeks == 0 && (hours > 0 || split.minutes > 0)) text += UnitInTwoDigits("time_minute_text", split.minutes) + " ";
    return hasDays ? text : text + UnitInTwoDigits("time_second_text", split.seconds);
}

std::string SecondsToTimeStringCapital(double time) {
    Split split(time);
    std::string hours = std::to_string(split.hours), minutes = std::to_string(split.minutes), seconds = std::to_string(split.seconds);
    if (split.hours >= 1) return split.minutes > 0 || split.seconds > 0 ? hours + "H " + minutes + "MIN" : hours + "H";
    return split.minutes >= 1 ? minutes + "M " + seconds + "SEC" : seconds + "SEC";
}

}  // namespace UIUtils
