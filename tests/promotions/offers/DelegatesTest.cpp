// What the engine answers for games that leave it the answer.
#include <gtest/gtest.h>

#include "TestWorld.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;

static constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;

TEST(TimerDelegate, WritesTheLargestUnits) {
    struct Case {
        int64_t seconds;
        int units;
        const char* text;
    };
    for (const auto& [seconds, units, text] : {Case{hour + 2 * minute + 3, 2, "01h 02m"},
                                               {9 * day + 5 * hour, 3, "1w 2d 05h"},
                                               {7 * day, 2, "1w 00m"},
                                               {100 * hour, 4, "4d 04h 00m 00s"},
                                               {100 * hour - 1, 2, "99h 59m"},
                                               {5, 0, "00h"},
                                               {5, 9, "00h 00m 05s"}})
        EXPECT_EQ(TimerDelegate().GetTimeLeftString(seconds, units), text) << seconds;
}

TEST(NotificationDelegate, KeepsTheNightQuiet) {
    const TestWorld world;
    struct Case {
        int64_t hour, then;
    };
    const int64_t midnight = day - PromoTime::Now() % day;  // seconds until then
    for (const auto& [due, told] : {Case{6, 7}, {7, 7}, {12, 12}, {21, 21}, {22, 31}, {24, 31}})
        EXPECT_EQ(NotificationDelegate().ForceDaytime(midnight + due * hour), midnight + told * hour) << due;
}
