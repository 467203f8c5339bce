#include "promotions/displays/GolfTimerDelegate.h"

#include "core/text/Translation.h"

static std::string Component(const char* key, int64_t number) {
    return Translation::Text(key, {{"$", std::to_string(number)}});
}

std::string GolfTimerDelegate::GetTimeLeftString(int64_t seconds, int numberOfDateComponents) const {
    constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour, week = 7 * day;
    const int64_t weeks = seconds / week, days = seconds % week / day, hours = seconds % day / hour, minutes = seconds % hour / minute;
    std::string text;
    int count = 0;
    const auto append = [&](const char* key, int64_t number) {
        text += Component(key, number) + " ";
        return ++count >= numberOfDateComponents;
    };
    if (weeks > 0 && append("time_week_text", weeks)) return text;
    if (days > 0 && append("time_day_text", days)) return text;
    if (hours > 0 && append("time_hour_text", hours)) return text;
    if (weeks > 0) return text;
    if ((hours > 0 || minutes > 0) && append("time_minute_text", minutes)) return text;
    return days > 0 ? text : text + Component("time_second_text", seconds % minute);
}
