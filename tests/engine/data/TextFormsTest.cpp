/*
 * Checks the conversions between text and values: enumeration names, numbers, dates, Base64 and
 * UTF-8. Most tests walk a table of inputs and expected results, in which an empty optional or a
 * null pointer means that the text must be refused. Reading is strict, taking the whole text or
 * nothing, and writing must give fixed digits and rounding. The date tests set up clocks of their
 * own first, because missing date parts and time zones are taken from them.
 */
#include <gtest/gtest.h>

#include "engine/data/Base64.h"
#include "engine/data/Dates.h"
#include "engine/data/Enumeration.h"
#include "engine/data/Numbers.h"
#include "engine/data/Utf8.h"
#include "engine/time/Clocks.h"

enum class Ground { Grass, Sand, Ice = 7 };
VALUE_NAMES(Ground, Grass, Sand, Ice)

struct Weather {
    enum Kind { Sun, Rain };
};
VALUE_NAMES(Weather::Kind, Sun, Rain)

namespace {

TEST(Enumeration, GoesToNamesAndBack) {
    EXPECT_EQ(Name(Ground::Ice), "Ice");
    // A value without a name is written as its number, but that number is not read back: "3" is
    // refused below, while "7" is taken because Ice has that value.
    EXPECT_EQ(Name(static_cast<Ground>(3)), "3");
    EXPECT_EQ(Parse<Ground>("Sand"), Ground::Sand);
    EXPECT_EQ(Parse<Ground>("7"), Ground::Ice);
    for (const char* wrong : {"sand", "3", "", "Grass,"}) EXPECT_FALSE(Parse<Ground>(wrong)) << wrong;
    EXPECT_EQ(AllValues<Ground>(), (std::vector{Ground::Grass, Ground::Sand, Ground::Ice}));
    EXPECT_EQ(EnumerationOf(Weather::Rain).TypeName(), "Kind");
}

TEST(Numbers, AreReadWholeOrNotAtAll) {
    struct Case {
        const char* text;
        std::optional<int64_t> whole;
        std::optional<double> fraction, amount;
    };
    // The three readers grow more lenient from left to right. "1e3" is a fraction but not a whole
    // number, although its value is whole; only amounts may have thousands commas or brackets,
    // which mean a minus. The last text is one more than an int64_t can hold, so just the whole
    // reading fails.
    for (auto [text, whole, fraction, amount] : {Case{"12", 12, 12, 12},
                                                 {" -3\t", -3, -3, -3},
                                                 {"+4", 4, 4, 4},
                                                 {"2.5", {}, 2.5, 2.5},
                                                 {"1e3", {}, 1000, 1000},
                                                 {"1,234.5", {}, {}, 1234.5},
                                                 {"($12)", {}, {}, -12},
                                                 {"", {}, {}, {}},
                                                 {"1x", {}, {}, {}},
                                                 {"+-1", {}, {}, {}},
                                                 {"nan", {}, {}, {}},
                                                 {"inf", {}, {}, {}},
                                                 {"9223372036854775808", {}, 9223372036854775808.0, 9223372036854775808.0}}) {
        SCOPED_TRACE(text);
        EXPECT_EQ(Numbers::ParseWhole(text), whole);
        EXPECT_EQ(Numbers::ParseFraction(text), fraction);
        EXPECT_EQ(Numbers::ParseAmount(text), amount);
    }
    // Three billion fits an int64_t but not a 32-bit int, whose largest value is 2,147,483,647.
    EXPECT_FALSE(Numbers::ParseInt("3000000000"));
}

TEST(Numbers, AreWrittenTheSameEverywhere) {
    struct Case {
        double number;
        const char* form;
        const char* text;
    };
    // Halves are rounded away from zero, and by the decimal digits one would write: 2.675 is
    // stored as slightly less, yet gives 2.68. A result of zero loses its minus, as -0.001 does.
    // D2 counts digits without the sign, so -7 becomes -07. With "###" no digit is required, so 0
    // leaves an empty text, and an empty form gives the short general form.
    for (auto [number, form, text] : {Case{2.675, "F2", "2.68"},
                                      {2.5, "F0", "3"},
                                      {-2.5, "F0", "-3"},
                                      {0.125, "F2", "0.13"},
                                      {-0.001, "F2", "0.00"},
                                      {9.999, "F2", "10.00"},
                                      {0.0004, "F3", "0.000"},
                                      {0.0005, "F3", "0.001"},
                                      {1234567.891, "N2", "1,234,567.89"},
                                      {999, "N0", "999"},
                                      {7, "D2", "07"},
                                      {-7, "D2", "-07"},
                                      {1.25, "0.0", "1.3"},
                                      {3, "0.0", "3.0"},
                                      {0, "###", ""},
                                      {42.4, "###", "42"},
                                      {0.5, "0", "1"},
                                      {1234.5, "#,##0.##", "1,234.5"},
                                      {0.1, "", "0.1"},
                                      {3, "", "3"},
                                      {1e22, "", "1E+22"},
                                      {0.00001, "", "1E-05"},
                                      {0.0001, "", "0.0001"},
                                      {123456789012345680, "F0", "123456789012345680"}}) {
        SCOPED_TRACE(testing::Message() << number << " as " << form);
        EXPECT_EQ(Numbers::Write(number, form), text);
    }
    EXPECT_EQ(Numbers::Write(1.234f, ""), "1.234");
    EXPECT_EQ(Numbers::Write(1234567, "N0"), "1,234,567");
    // As a double this float is about 1.004999995. Rounding starts from its own short digits,
    // 1.005, and so goes up to 1.01.
    EXPECT_EQ(Numbers::Fixed(1.005f, 2), "1.01");
    EXPECT_EQ(Numbers::General(0.1 + 0.2), "0.3");
    EXPECT_EQ(Numbers::Shortest(0.1 + 0.2), "0.30000000000000004");
    // The lowest int64_t has no positive counterpart in its type, so its digits can't be had by
    // simply negating it.
    EXPECT_EQ(Numbers::Grouped(INT64_MIN), "-9,223,372,036,854,775,808");
    EXPECT_EQ(Numbers::Grouped(uint64_t{1000}, "."), "1.000");
    // Here a half goes to the even digit, so 0.125 gives 0.12, where the F2 form above gives 0.13.
    EXPECT_EQ(Numbers::RoundHalfToEven(0.125, 2), 0.12);
}

TEST(Dates, AreReadInAllTheirForms) {
    ManualClocks clocks(1'551'952'800, 3600);  // 2019-03-07 10:00 UTC, 11:00 here
    struct Case {
        const char* text;
        const char* date;
        DateKind kind;
    };
    constexpr auto utc = DateKind::Utc, open = DateKind::Unspecified;
    // Z, GMT or an offset makes the result UTC: 10:00 at +01:30 is 08:30. Without them the kind
    // stays open. "12:30" takes its day from the clocks and "3/8" its year. Month comes before
    // day, so 13/01 is refused, as are bare numbers. The last text would fall before the year 1
    // once its five hours are taken off.
    for (auto [text, date, kind] : {Case{"2019-03-07", "2019-03-07 00:00:00", open},
                                    {"2019-03-07T10:00:00Z", "2019-03-07 10:00:00", utc},
                                    {"03/07/2019 10:00 PM", "2019-03-07 22:00:00", open},
                                    {" 2019 - 03 - 07 10:00 ", nullptr, open},
                                    {"2019-03-07 10:00:01.5 +01:30", "2019-03-07 08:30:01", utc},
                                    {"Thu, 07 Mar 2019 10:00:00 GMT", "2019-03-07 10:00:00", utc},
                                    {"7 march 2019", "2019-03-07 00:00:00", open},
                                    {"March 7, 2019", "2019-03-07 00:00:00", open},
                                    {"07-Mar-2019", "2019-03-07 00:00:00", open},
                                    {"10:05 2019-03-07", "2019-03-07 10:05:00", open},
                                    {"12:30", "2019-03-07 12:30:00", open},
                                    {"12 AM 3/8", "2019-03-08 00:00:00", open},
                                    {"2/29/2019", nullptr, open},
                                    {"13/01/2019", nullptr, open},
                                    {"43531.5", nullptr, open},
                                    {"12.5", nullptr, open},
                                    {"1552000000", nullptr, open},
                                    {"-5", nullptr, open},
                                    {"", nullptr, open},
                                    {"2019-03-07 25:00", nullptr, open},
                                    {"soon", nullptr, open},
                                    {"0001-01-01 00:00 +05:00", nullptr, open}}) {
        SCOPED_TRACE(text);
        std::optional<DateTime> read = DateTime::Parse(text);
        // This has to stop the case on a mismatch, as the lines below use both the result and the
        // expected date.
        ASSERT_EQ(read.has_value(), date != nullptr);
        if (!read) continue;
        EXPECT_EQ(read->Text("yyyy-MM-dd HH:mm:ss"), date);
        EXPECT_EQ(read->kind, kind);
    }
}

TEST(Dates, KnowTheCalendar) {
    DateTime leapDay = *DateTime::From(2024, 2, 29, 13, 4, 5, 60);
    // Quoted pieces are copied without their quotes. Two of them meet here, 'o' and 'clock', so no
    // quote mark appears between them.
    EXPECT_EQ(leapDay.Text("dddd d MMM yy, h:mm tt 'o''clock' fff"), "Thursday 29 Feb 24, 1:04 PM oclock 060");
    // 2025 has no 29 February, so the day falls back to the last one of the month.
    EXPECT_EQ(leapDay.AddMonths(12).Text(), "02/28/2025 13:04:05");
    EXPECT_EQ(leapDay.AddDays(0.5).Text(), "03/01/2024 01:04:05");
    EXPECT_EQ(leapDay.DayOfYear(), 60);
    // Sums beyond the calendar stop at its ends, the year 9999 or tick 0, and do not wrap around.
    EXPECT_EQ(leapDay.AddSeconds(1e300).Year(), 9999);
    EXPECT_EQ(leapDay.AddDays(-1e9).ticks, 0);
    // The 0.4 milliseconds over the full second are dropped.
    EXPECT_EQ(DateTime::FromUnixSeconds(1.0004).ticks - DateTime::FromUnixSeconds(0).ticks, DateTime::ticksPerSecond);
    EXPECT_EQ(DateTime(DateTime::mostTicks).AddMonths(1).ticks, DateTime::mostTicks);

    // Local time is now an hour and a half behind UTC. A time of no stated kind counts as local
    // when turned into UTC, 13:04 to 14:34, and as UTC when turned into local time, 13:04 to
    // 11:34.
    ManualClocks clocks(0, -5400);
    EXPECT_EQ(leapDay.ToUtc().Text("HH:mm"), "14:34");
    EXPECT_EQ(leapDay.ToLocal().Text("HH:mm"), "11:34");
    EXPECT_EQ(leapDay.WithKind(DateKind::Utc).ToUtc(), leapDay);
}

TEST(Base64, GoesThereAndBack) {
    for (auto [bytes, text] : {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob\xff\xfe", "Zm9vYv/+"}}) {
        EXPECT_EQ(Base64::Encode(bytes), text);
        EXPECT_EQ(Base64::Decode(text), bytes);
    }
    // Line breaks inside the text are skipped. Missing padding, or anything after it, is refused.
    EXPECT_EQ(Base64::Decode("Zm\n9v"), "foo");
    for (const char* wrong : {"Z", "Zg", "Zg=", "Zg==Zg==", "Z*==", "===="}) EXPECT_FALSE(Base64::Decode(wrong)) << wrong;
}

TEST(Utf8, CountsAndChangesCharacters) {
    // Lengths count UTF-16 units, not bytes: one each for the first three characters and two for
    // the emoji.
    EXPECT_EQ(Utf8::UnitLength("aé€😀"), 5u);
    // The third unit would be half of the emoji, so the whole character is left out.
    EXPECT_EQ(Utf8::FirstUnits("aé😀b", 3), "aé");
    EXPECT_EQ(Utf8::Upper("straße éж"), "STRAßE ÉЖ");
    EXPECT_TRUE(Utf8::EqualIgnoringCase("ÉCLAIR", "éclair"));
    EXPECT_TRUE(Utf8::ContainsIgnoringCase("Große Élodie", "ÉLO"));
    // Each byte that belongs to no valid character is replaced by itself. The last three would
    // encode a surrogate, which UTF-8 forbids, so they give three marks; the bracket after the
    // broken start is kept.
    EXPECT_EQ(Utf8::Repaired("a\xff\xc3(\xed\xa0\x80"), "a\uFFFD\uFFFD(\uFFFD\uFFFD\uFFFD");
    EXPECT_EQ(Utf8::Repaired("\xe2\x82"), "\uFFFD\uFFFD");

    std::vector<std::string> names{"Zoe", "élan", "adam", "Elan", "Adam", "elan", "Eva"};
    std::sort(names.begin(), names.end(), [](const auto& a, const auto& b) { return Utf8::Compare(a, b) < 0; });
    // Letters decide first, then accents, then case with the small letter ahead. So "élan" comes
    // after "Elan" but still before "Eva".
    EXPECT_EQ(names, (std::vector<std::string>{"adam", "Adam", "elan", "Elan", "élan", "Eva", "Zoe"}));
}

}  // namespace
