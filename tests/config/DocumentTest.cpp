// Cells, rows, test groups, versions and the binder of sheets.

#include <gtest/gtest.h>

#include "config/Sheets.h"
#include "config/TerrainType.h"
#include "config/document/CellText.h"
#include "config/document/Sheet.h"
#include "engine/data/Log.h"

namespace {

// Takes the inside of a JSON object without its braces and makes it the single row of a sheet.
// This replaces the sheets in use; the returned shared pointer keeps the row itself alive.
std::shared_ptr<const ConfigurationRow> OneRow(const std::string& cells) {
    UseSheets(R"({"sheet": [{)" + cells + "}]}");
    return ConfigurationParser::GetList("sheet").at(0);
}

}  // namespace

TEST(ConfigurationRow, ReadsWhatDesignersWrite) {
    const auto row =
        OneRow(R"("whole": 7, "three": 3.0, "half": 2.5, "text": "3.0", "junk": "12abc", "grouped": "1,000.5", "list": "4,x,6", "empty": "",
                               "color": "FF8000", "place": "none", "rect": "1,2,3,4", "date": "2020-01-02", "bad": "Gras", "terrain": "Sand", "on": true)");
    EXPECT_EQ(row->GetInt("whole", 1), 7);
    EXPECT_EQ(row->GetInt("three"), 3);
    // A fraction or a text isn't a whole number and reads as 0. The second argument stands in for
    // a missing cell, not for a bad one: "12abc" gives 0 despite the 5.
    EXPECT_EQ(row->GetInt("half"), 0);
    EXPECT_EQ(row->GetInt("text"), 0);
    EXPECT_EQ(row->GetInt("junk", 5), 0);
    EXPECT_EQ(row->GetInt("missing", 5), 5);
    EXPECT_EQ(row->GetString("three"), "3");
    EXPECT_EQ(row->GetString("half"), "2.5");
    EXPECT_EQ(row->GetString("on"), "True");
    EXPECT_FLOAT_EQ(row->GetFloat("grouped"), 1000.5f);
    // The two readings treat a bad part differently: GetIntArray keeps its place with a 0,
    // GetStringAsIntList drops it.
    EXPECT_EQ(row->GetIntArray("list", ','), (std::vector{4, 0, 6}));
    EXPECT_EQ(row->GetStringAsIntList("list", ','), (std::vector{4, 6}));
    EXPECT_TRUE(row->GetIntArray("empty", ',').empty());
    EXPECT_EQ(row->GetStringArray("missing", ','), std::vector<std::string>{""});
    EXPECT_EQ(row->GetColor("color"), (Color{1, 128 / 255.0f, 0, 1}));
    EXPECT_EQ(row->GetColor("junk"), Color::white);
    EXPECT_EQ(row->GetRect("place"), (Rect{0, 270, 300, 150}));
    EXPECT_EQ(row->GetRect("rect"), (Rect{1, 2, 3, 4}));
    // Midnight UTC at the start of that day.
    EXPECT_EQ(row->ParseDate("date")->UnixSeconds(), 1577923200);
    EXPECT_FALSE(row->ParseDate("junk"));
    EXPECT_EQ(row->GetEnum<TerrainType>("terrain"), TerrainType::Sand);
    // Enums and test values have no harmless default, so a bad cell throws; a Sheet answers a bad
    // enum by leaving out the row.
    EXPECT_THROW(row->GetEnum<TerrainType>("bad"), BadCell);
    EXPECT_THROW(row->GetABTestValue("tier_fees", "missing"), BadCell);
}

TEST(ConfigurationRow, ReadsSwitchesByTheirSound) {
    struct Case {
        const char* text;
        bool plain;
        bool testedOrTrue;
        bool testedOrFalse;
    };
    // The plain reading takes "on" and "2" as true, while the tested one doesn't know them and
    // returns its fallback, as it does for an empty text. "unknown" and "none" are false in both,
    // whatever the fallback.
    for (auto [text, plain, orTrue, orFalse] :
         {Case{"", false, true, false}, Case{"0", false, false, false}, Case{"1", true, true, true}, Case{"TRUE", true, true, true},
          Case{"false", false, false, false}, Case{"unknown", false, false, false}, Case{"none", false, false, false},
          Case{"on", true, true, false}, Case{"2", true, true, false}}) {
        EXPECT_EQ(CellText::ToSwitch(text), plain) << text;
        EXPECT_EQ(CellText::ToTestedSwitch(text, true), orTrue) << text;
        EXPECT_EQ(CellText::ToTestedSwitch(text, false), orFalse) << text;
    }
}

TEST(ConfigurationABTestValue, DiffersByGroup) {
    const auto row = OneRow(R"("fee": {"name": "rush", "default": 5, "b": 7, "list": "1|2"}, "plain": "1,2,3")");
    const ConfigurationABTestValue fee = row->GetABTestValue("tier_fees", "fee");
    EXPECT_EQ(fee.AbTestName, "rush");
    EXPECT_EQ(fee.GetGroupValue("b"), 7);
    // Group c has no entry, so whole numbers and texts take the default of 5.
    EXPECT_EQ(fee.GetGroupValue("c"), 5);
    EXPECT_EQ(fee.GetGroupValue(""), 5);
    EXPECT_EQ(fee.GetGroupValue("c", "?"), "5");
    EXPECT_EQ(fee.GetGroupValue("c", 2.5f), 2.5f);  // fractions and switches don't fall back to the control group
    EXPECT_EQ(fee.GetGroupValue("c", true), true);
    EXPECT_EQ(fee.GetGroupValues("list"), (std::vector{1, 2}));
    // A plain cell serves whatever group is asked for and is split at commas, while the list
    // inside a tested cell is split at bars.
    EXPECT_EQ(row->GetABTestValue("tier_fees", "plain").GetGroupValues("any"), (std::vector{1, 2, 3}));
    EXPECT_TRUE(row->GetABTestValueIfExists("fee"));
    EXPECT_FALSE(row->GetABTestValueIfExists("plain"));
    // A tested cell read as a plain one counts as true, but as the number 0.
    EXPECT_TRUE(row->GetBool("fee"));
    EXPECT_EQ(row->GetInt("fee"), 0);
}

TEST(ConfigurationParser, SharesRowsAndNamesMissingSheets) {
    UseSheets(R"({"a": [{"x": 1}], "b": [{"x": 2}]})");
    const auto first = ConfigurationParser::GetList("a");
    // Equal here means the same row objects, not the same contents: asking with true reads the
    // rows anew, so the lists differ.
    EXPECT_EQ(ConfigurationParser::GetList("a"), first);
    EXPECT_NE(ConfigurationParser::GetList("a", true), first);
    EXPECT_EQ(ConfigurationParser::GetList({"b", "a"}).at(0)->GetInt("x"), 2);

    const LogCapture log;
    EXPECT_TRUE(ConfigurationParser::GetList("c").empty());
    EXPECT_TRUE(log.Contains("Sheet NOT PRESENT ->  c"));
}

TEST(VersionMatrix, FindsTheLastReleaseThatIsNotNewer) {
    UseSheets(R"({"versionMatrixList": [{"androidVersion": 10}, {"androidVersion": 20}, {"androidVersion": 30}]})");
    // The id is the row's place counted from 0. Version 25 lies between 20 and 30 and gets 1;
    // version 5 is older than the first release and still gets 0.
    for (auto [version, id] : {std::pair{5, 0}, {25, 1}, {30, 2}, {99, 2}})
        EXPECT_EQ(VersionMatrix::GetClientVersionId(version), id) << version;
    // Rows needn't be sorted: for 25 the release 20 at place 2 is found, although the newer 30
    // stands first.
    UseSheets(R"({"versionMatrixList": [{"androidVersion": 30}, {"androidVersion": 10}, {"androidVersion": 20}]})");
    EXPECT_EQ(VersionMatrix::GetClientVersionId(25), 2);
}

TEST(Sheet, KeepsRowsForThisVersion) {
    struct Case {
        int min, max;
        bool least, range, strict;
    };
    // The client's version id is 2 throughout. Least looks at the minimum alone, Range also at the
    // maximum but takes 0 as no limit, and Strict refuses a maximum of 0.
    for (auto [min, max, least, range, strict] :
         {Case{0, 0, true, true, false}, Case{2, 0, true, true, false}, Case{3, 0, false, false, false}, Case{0, 2, true, true, true},
          Case{0, 1, true, false, false}}) {
        const auto row = OneRow(Format("\"minClientVersion\": {}, \"maxClientVersion\": {}", min, max));
        EXPECT_EQ(IsForThisVersion(*row, Gate::Least, 2), least) << min << " " << max;
        EXPECT_EQ(IsForThisVersion(*row, Gate::Range, 2), range) << min << " " << max;
        EXPECT_EQ(IsForThisVersion(*row, Gate::Strict, 2), strict) << min << " " << max;
    }
}

TEST(Sheet, LeavesOutOnlyTheBadRowAndNamesIt) {
    struct Thing {
        int id = 0;
        std::string name = "nameless";
        TerrainType terrain = TerrainType::Grass;
    };
    // "Mud" is no terrain, so the second row is dropped and logged, counting rows from 1. The ids
    // 1, 1 and 3 remain, which makes two records.
    UseSheets(
        R"({"things": [{"id": 1, "terrain": "Sand"}, {"id": 2, "terrain": "Mud"}, {"id": 1, "name": "again", "terrain": "Ice"}, {"id": 3, "terrain": "Ice"}]})");
    const Sheet<Thing> sheet =
        Sheet<Thing>("things").Column("id", &Thing::id).Column("name", &Thing::name).Column("terrain", &Thing::terrain);

    const LogCapture log;
    const RecordTable<int, Thing> firstCounts = sheet.ReadTable(&Thing::id);
    ASSERT_EQ(firstCounts.Count(), 2u);
    // The first row has no name cell, so the member's initial value stays.
    EXPECT_EQ(firstCounts.Find(1)->name, "nameless");
    EXPECT_EQ(firstCounts.begin()->terrain, TerrainType::Sand);
    EXPECT_TRUE(log.Contains("things, row 2"));
    EXPECT_TRUE(log.Contains("1 stands there twice"));
    // With LastCounts the later row of the same id wins, so the name is now the one from the third
    // row.
    EXPECT_EQ(sheet.ReadTable(&Thing::id, Twice::LastCounts).Find(1)->name, "again");
}
