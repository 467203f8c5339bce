/*
 * Checks the text helpers for durations, amounts, lists, translations, XML and rich text, along
 * with log channel priorities read from the settings. Many cases are tables of a finished text and
 * its expected form, which show cutting, padding and separators at their limits. Translation and
 * settings keep shared state, so the tests that change it also put it back.
 */
#include <gtest/gtest.h>

#include "core/log/ColoredMessage.h"
#include "core/log/RichTextTag.h"
#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "core/text/XMLReader.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"

namespace {

/// Translates "time_hour_text" to "hour$" and so on.
struct Units {
    Units() {
        Translation::SetLookup([](std::string_view key) {
            // Needs a key of at least five characters; a shorter one would be undefined behaviour
            // for a string_view.
            key.remove_prefix(5);  // "time_"
            if (key.ends_with("_text")) key.remove_suffix(5);
            // The "$" marks the place of the number: "hour$" with 1 becomes "hour1".
            return std::string(key) + "$";
        });
    }
    ~Units() { Translation::SetLookup({}); }
};

TEST(UIUtils, WritesDurations) {
    // Has to stand before the table, whose texts are made while the list is being built.
    Units units;
    struct Case {
        std::string text, expected;
    };
    constexpr double Hour = 3600, Day = 24 * Hour;
    using namespace UIUtils;
    // 3725 is 3600 + 2 * 60 + 5, and the five seconds are dropped once there are hours. 61999 with
    // one decimal gives one minute and 1.9, cut and not rounded. Nine days and five hours limited
    // to two units become a week and two days, or nine days and five hours without weeks.
    for (const auto& [text, expected] : {
             Case{SecondsToTimeString(3725, "0"), "hour1 minute02 "},
             Case{SecondsToTimeString(65, "0"), "minute_single01 second05"},
             Case{SecondsToTimeString(7, ""), "second7"},
             Case{SecondsToTimeString(7, "0"), "second07"},
             Case{SecondsToTimeString(Hour, "0"), "hour1 "},
             Case{SecondsToTimeString(90000, ""), "hour25 "},
             Case{SecondsToTimeString(-5, ""), "second0"},
             Case{SecondsToTimeStringWithCents(1050, 2), "second_single1.05"},
             Case{SecondsToTimeStringWithCents(61999, 1), "minute_single1 second_single1.9"},
             Case{SecondsToTimeStringOnlySeconds(1234500, 2), "second_single1,234.50"},
             Case{SecondsToTimeStringOnlyHours(3599), ""},
             Case{SecondsToTimeStringOnlyHours(7200), "hours2"},
             Case{SecondsToTimeStringShort(Day + 2 * Hour), "hour2 "},
             Case{SecondsToTimeStringShort(65), "minute_single1 second5"},
             Case{SecondsToTimeStringFull(9 * Day + 5 * Hour, 2), "week1 day2 "},
             Case{SecondsToTimeStringFull(9 * Day + 5 * Hour, 2, false), "day9 hour5 "},
             Case{SecondsToTimeStringFull(Day + 30, 3), "day1 "},
             Case{SecondsToTimeStringFull(2 * Hour + 5, 3), "hour2 minute00 second05"},
             Case{SecondsToTimeStringFull(0, 2), "second00"},
             Case{GetTimeString(7 * Day + 3 * Hour + 1205), "week1 day0 hour3 "},
             Case{GetTimeString(Day + 65), "day1 hour0 minute01 "},
             Case{GetTimeString(Hour + 7), "hour1 minute00 second07"},
             Case{SecondsToTimeStringCapital(2 * Hour + 5), "2H 0MIN"},
             Case{SecondsToTimeStringCapital(69), "1M 9SEC"},
         })
        EXPECT_EQ(text, expected);
}

TEST(Translation, FillsInValuesAsTheyAre) {
    Translation::SetLookup([](std::string_view) { return "$name and $: 10 $"; });
    // "$name" must be matched before its beginning "$", and the "$" inside the value put in for it
    // must stay, or "Big $ Joe" would turn into "Big 3 Joe".
    EXPECT_EQ(Translation::Text("", {{"$name", "Big $ Joe"}, {"$", "3"}}), "Big $ Joe and 3: 10 3");
    Translation::SetLookup({});
}

TEST(StringUtils, WritesAmounts) {
    using namespace KDT::Core::StringUtils;
    struct Case {
        std::string text, expected;
    };
    // Short amounts use a decimal comma, so 1500 becomes "1,5K", and -5000 is not shortened at
    // all. MillisecondsToTime is given seconds: 75.456 is 1 minute, 15 seconds and 45 hundredths,
    // the rest being cut, and 6000 gives 100 minutes without a carry into hours.
    for (const auto& [text, expected] : {
             Case{FormatGroupSeparator(uint64_t{1'234'567}), "1,234,567"},
             Case{FormatGroupSeparator(1'234'567, "."), "1.234.567"},
             Case{FormatGroupSeparator(-1234), "-1,234"},
             Case{FormatGroupSeparator(999), "999"},
             Case{FormatGroupSeparatorMK(999, "F1"), "999"},
             Case{FormatGroupSeparatorMK(1000, "F1"), "1,0K"},
             Case{FormatGroupSeparatorMK(1500, "F1"), "1,5K"},
             Case{FormatGroupSeparatorMK(uint64_t{2'500'000}, "F1"), "2,5M"},
             Case{FormatGroupSeparatorMK(1234, ""), "1,234K"},
             Case{FormatGroupSeparatorMK(-5000, "F1"), "-5000"},
             Case{MillisecondsToTime(75.456f, true), "01:15:45"},
             Case{MillisecondsToTime(6000, false), "100:00"},
             Case{MillisecondsToTime(-1, false), "00:00"},
         })
        EXPECT_EQ(text, expected);
}

TEST(StringExtensions, ReadLists) {
    using namespace StringExtensions;
    // Pieces that are no number, such as " x" or the empty one in the next line, are left out and
    // not read as zero.
    EXPECT_EQ(GetIntsFromCSV(" 1, x,3", ','), (std::vector{1, 3}));
    EXPECT_EQ(GetFloatsFromCSV("1.5;;2", ';'), (std::vector{1.5f, 2.0f}));
    EXPECT_EQ(AddCSVValue("1,2", 3, ','), "1,2,3");
    EXPECT_EQ(AddCSVValue("", "x", ','), "x");
    // The first letter takes two bytes in UTF-8, so changing a single byte would not do.
    EXPECT_EQ(Capitalize("éa"), "Éa");
    EXPECT_EQ(CountChars("a,b;c", ",;"), 2);
    // The commas stand at 1 and 3, so the second is at 3. Zero counts like one, and asking for a
    // third gives -1.
    EXPECT_EQ(N_IndexOf("a,b,c", ',', 2), 3);
    EXPECT_EQ(N_IndexOf("a,b,c", ',', 0), 1);
    EXPECT_EQ(N_IndexOf("a,b,c", ',', 3), -1);
}

TEST(XMLReader, ReadsTranslations) {
    // The comment contains a ">" that must not end it, and the attribute in single quotes is not
    // taken, which leaves two.
    auto root = KDT::XML::XMLReader::read(
        "<?xml version=\"1.0\"?><!-- a > b --><texts>\n"
        "<language id=\"en\" name=\"English\" broken='x'><yes><![CDATA[<b>Yes</b>]]></yes><no> No &amp; "
        "</no><gap/><last>z</last></language>"
        "</texts>");
    ASSERT_EQ(root->children.size(), 1u);
    // The root is a node around the document: its child is "texts", and the language lies one
    // level below.
    const auto& language = *root->children[0]->children.at(0);
    EXPECT_EQ(language.attributes.size(), 2u);
    EXPECT_EQ(language.attributes.at("name"), "English");
    EXPECT_EQ(language.innerText, "");
    ASSERT_EQ(language.children.size(), 4u);
    EXPECT_EQ(language.children[0]->cdata, "<b>Yes</b>");
    // Entities and outer spaces stay as they were written.
    EXPECT_EQ(language.children[1]->innerText, " No &amp; ");
    EXPECT_EQ(language.children[3]->tagName, "last");
    EXPECT_EQ(language.children[3]->parentNode, &language);
}

TEST(XMLReader, TakesAnyTextCutOffAnywhere) {
    std::string text = "<a x=\"1\" x=\"2\"><!-- c --><b><![CDATA[d]]> tail</b></a></a></z><c/>";
    // Any beginning of the text, even one that ends inside a tag or comment, still gives the
    // nameless outer node instead of an exception.
    for (size_t length = 0; length <= text.size(); ++length) EXPECT_EQ(KDT::XML::XMLReader::read(text.substr(0, length))->tagName, "NONE");
    auto root = KDT::XML::XMLReader::read(text);
    // The surplus closing tags are ignored, so "c" lands beside "a" at the top. Of two attributes
    // with the same name the first one stays.
    ASSERT_EQ(root->children.size(), 2u);
    EXPECT_EQ(root->children[0]->attributes.at("x"), "1");
    EXPECT_EQ(root->children[0]->children.at(0)->cdata, "d");
}

TEST(XMLReader, RefusesWhatNestsTooDeeply) {
    std::string deep;
    for (int i = 0; i < 300'000; i++) deep += "<a>";
    // The whole tree is given up; no part of it comes back.
    EXPECT_TRUE(KDT::XML::XMLReader::read(deep)->children.empty());
}

TEST(RichText, NestsItsTags) {
    EXPECT_EQ(RichTextTag::AddRichTextTags("x", {}), "x");
    // The first tag in the list becomes the outermost.
    EXPECT_EQ(RichTextTag::AddRichTextTags("x", {RichTextTag::Bold(), RichTextTag::Size(12)}), "<b><size=12>x</size></b>");
    // Channels are limited to 0 to 1 and then cut: 1.2 gives FF, -0.5 gives 00, and 0.5 * 255 =
    // 127.5 gives 7F.
    EXPECT_EQ(RichTextTag::Color({1.2f, -0.5f, 0.5f}).ColorHex, "FF007F");
    EXPECT_EQ(OrvLog::Network().BuildLogMessage("connected"), "<b><color=#FF0000>Network: </color></b><color=#00FFFF>connected</color>");
    EXPECT_NE(LobbyButtonLogs().BuildLogMessage("").find("#FFFF00"), std::string::npos);
}

TEST(LogChannels, TakePrioritiesFromTheSettings) {
    TemporaryPlayerFolder folder;
    // Makes the settings start again in the temporary folder, before anything is set.
    Settings::Reopen();
    // Entries are split at ";" and need one name and one number around a single "=". Only the
    // first fits, so Chat keeps its default despite being named twice.
    Settings::Player().SetText("orvlog.log.log_channel_priority", "OrvLog.Network=3;bad;OrvLog.Chat=x;=2;OrvLog.Chat=0=1");
    using namespace Corvalen::ZOLog;
    Log log;
    EXPECT_EQ(log.GetChannelPriority<OrvLog::Network>(), LogPriority::Detailed);
    EXPECT_EQ(log.GetChannelPriority<OrvLog::Chat>(), LogPriority::Default);
    EXPECT_EQ(log.GetChannelPriority<PromotionsLogs>(), LogPriority::Default);
    // A type that is no log channel has no priority, unlike a channel that the settings don't
    // mention.
    EXPECT_EQ(log.GetChannelPriority<int>(), LogPriority::None);
    Settings::Reopen();
}

}  // namespace
