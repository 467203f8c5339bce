#include <gtest/gtest.h>

#include <cmath>

#include "engine/math/Curve.h"
#include "engine/math/Easing.h"
#include "engine/math/Gradient.h"
#include "engine/math/Random.h"
#include "engine/math/Scalar.h"

namespace {

TEST(Easing, StartsAndEndsWhereItShould) {
    using namespace Easing;
    struct Case {
        const char* name;
        EaseFunction curve;
        float middle;
    };
    for (auto [name, curve, middle] : {Case{"none", EaseNone, 0.5f},
                                       {"in quad", EaseInQuad, 0.25f},
                                       {"out quad", EaseOutQuad, 0.75f},
                                       {"in-out quad", EaseInOutQuad, 0.5f},
                                       {"in cubic", EaseInCubic, 0.125f},
                                       {"out cubic", EaseOutCubic, 0.875f},
                                       {"in-out cubic", EaseInOutCubic, 0.5f},
                                       {"in quart", EaseInQuart, 0.0625f},
                                       {"in quint", EaseInQuint, 0.03125f},
                                       {"out quint", EaseOutQuint, 0.96875f},
                                       {"in-out sine", EaseInOutSine, 0.5f},
                                       {"in-out circ", EaseInOutCirc, 0.5f},
                                       {"out back", EaseOutBack, 1.0876975f},
                                       {"in bounce", EaseInBounce, 0.234375f},
                                       {"out bounce", EaseOutBounce, 0.765625f}}) {
        SCOPED_TRACE(name);
        EXPECT_NEAR(curve(0, 10, 4, 2), 10, 1e-5f);
        EXPECT_NEAR(curve(1, 10, 4, 2), 10 + 4 * middle, 1e-5f);
        EXPECT_NEAR(curve(2, 10, 4, 2), 14, 1e-5f);
    }
    EXPECT_EQ(EaseInExpo(0, 1, 10, 3), 1);
    EXPECT_NEAR(EaseInExpo(3, 1, 10, 3), 10.99f, 1e-5f);
    EXPECT_EQ(EaseNone(4, 0, 1, 2), 2);
}

TEST(Curve, RunsThroughItsKeysAndStopsAtItsEnds) {
    EXPECT_FLOAT_EQ(Curve().At(0.3f), 0.3f);
    Curve curve = *Curve::Parse("0,0 1,2,0 3,-1,0,inf 4,5");
    struct Case {
        float time, value;
    };
    for (auto [time, value] : {Case{-5, 0}, {0, 0}, {1, 2}, {2, 0.5f}, {3, -1}, {3.99f, -1}, {4, 5}, {99, 5}, {NAN, 0}}) {
        SCOPED_TRACE(time);
        EXPECT_NEAR(curve.At(time), value, 1e-5f);
    }
    for (const char* wrong : {"", "1", "0,0 x,1", "0,0 1,1,1,1,1", "1,0 0,1", "0,nan", "0,0,"}) EXPECT_FALSE(Curve::Parse(wrong)) << wrong;
}

TEST(Gradient, BlendsBetweenItsColours) {
    Gradient gradient = *Gradient::Parse("#000 white@0.5 #ff000000@1");
    EXPECT_EQ(gradient.At(0.25f), (Color{0.5f, 0.5f, 0.5f, 1}));
    EXPECT_EQ(gradient.At(0.75f), (Color{1, 0.5f, 0.5f, 0.5f}));
    EXPECT_EQ(gradient.At(7), (Color{1, 0, 0, 0}));
    EXPECT_EQ(Gradient::Parse("red green blue")->At(0.5f), (Color{0, 1, 0, 1}));
    EXPECT_FALSE(Gradient::Parse("red@x"));
}

TEST(Colour, ReadsAndWritesHex) {
    struct Case {
        const char* text;
        std::optional<Color> color;
    };
    for (const auto& [text, color] : {Case{"#F00", Color{1, 0, 0, 1}},
                                      {"#0f08", Color{0, 1, 0, 136 / 255.0f}},
                                      {"#0000ff", Color{0, 0, 1, 1}},
                                      {"#00000000", Color::clear},
                                      {"white", Color::white},
                                      {"#12345", {}},
                                      {"#GGG", {}},
                                      {"", {}},
                                      {"#", {}}}) {
        SCOPED_TRACE(text);
        EXPECT_EQ(Color::Parse(text), color);
    }
    EXPECT_EQ((Color{1, 0.999f, -3, 0.5f}.ToHexWithAlpha()), "FFFE007F");
}

TEST(SmoothDamp, ArrivesWithoutPassing) {
    float value = 0, velocity = 0, fastest = 0;
    for (int i = 0; i < 300; i++) {
        value = Scalar::SmoothDamp(value, 10, velocity, 0.3f, 15, 0.02f);
        fastest = std::max(fastest, velocity);
        ASSERT_LE(value, 10);
    }
    EXPECT_NEAR(value, 10, 1e-3f);
    EXPECT_LE(fastest, 15.1f);
}

TEST(Random, KeepsToItsEnds) {
    Random random(1);
    int counts[4] = {};
    float least = 9, most = -9;
    for (int i = 0; i < 40'000; i++) {
        counts[random.Whole(0, 4)]++;
        int swapped = random.Whole(3, 0);
        ASSERT_TRUE(swapped >= 1 && swapped <= 3);
        float fraction = random.Fraction(2, -1);
        least = std::min(least, fraction), most = std::max(most, fraction);
    }
    for (int count : counts) EXPECT_NEAR(count, 10'000, 500);
    EXPECT_TRUE(least >= -1 && least < -0.99f && most <= 2 && most > 1.99f);
    EXPECT_EQ(random.Whole(5, 5), 5);
    EXPECT_LT(random.Whole(INT32_MIN, INT32_MAX), INT32_MAX);
    Random first(42), second(42);
    EXPECT_EQ(first.Next(), second.Next());
}

}  // namespace
