#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "protocol/MatchValues.h"

namespace {

TEST(MatchValues, PositionsTravelAsText) {
    EXPECT_EQ(golf::PositionText({1.5f, 0, -3.254f}), "1.50_0.00_-3.25");
    struct Case {
        const char* text;
        std::optional<Vector3> position;
    };
    for (const auto& [text, position] : {Case{"1.50_0.00_-3.25", Vector3(1.5f, 0, -3.25f)}, Case{"1,50_0,00_-3,25", {}},
                                         Case{"1_2_3_4", {}}, Case{"1_2", {}}, Case{"1_nan_3", {}}, Case{"1_1e999_3", {}}, Case{"", {}}}) {
        EXPECT_EQ(golf::ParsePositionText(text), position) << text;
    }
    EXPECT_FALSE(golf::FromWire({.x = 1, .y = std::numeric_limits<double>::max(), .z = 0}));
}

TEST(MatchValues, NumbersAreCutAsTheServerExpects) {
    EXPECT_EQ(golf::PacketClock(0.0125), 12u);
    EXPECT_EQ(golf::PacketClock(0.0135), 14u);
    EXPECT_NEAR(golf::FlagDistance({12.349f, 0, 0}, {}), 12.34, 1e-9);
}

}  // namespace
