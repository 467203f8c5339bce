/*
 * Checks the XML and JSON readers on good, faulty and randomly damaged text. Two sample texts
 * serve both the exact comparisons and, as raw material, the damage test at the end. Good input
 * must keep its order, kinds and line numbers; faulty input must give an empty result and name its
 * fault. JSON that was read must also survive being written and read again.
 */
#include <gtest/gtest.h>

#include "engine/data/DataNode.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"

namespace {

constexpr std::string_view screen = R"(<?xml version="1.0"?>
<!-- A comment -->
<screen type="Quit" title="a &amp; b">
  <row>
    <text name="tf">  Hello <![CDATA[<you>]]> </text>
    <button/>
  </row>
</screen>
)";

constexpr std::string_view sheet =
    R"({"b":[1,1.0,"1",-2.5e3,true,null],"a":{"x":18446744073709551615,"\u00e9\ud83d\ude00":"q\"\\/\n\u0001"},"e":[{}, []]})";

TEST(DataNode, KeepsWhatAFileSays) {
    std::optional<DataNode> root = ParseXml(screen, "quit.xml");
    ASSERT_TRUE(root);
    EXPECT_EQ(root->line, 3);
    EXPECT_EQ(*root->Find("title"), "a & b");
    EXPECT_EQ(root->Find("key"), nullptr);
    const DataNode* text = root->Child("row")->Child("text");
    // Blanks at both ends are cut, while the CDATA part joins the text as it stands, with its
    // angle brackets.
    EXPECT_EQ(text->text, "Hello <you>");
    EXPECT_EQ(text->line, 5);
    EXPECT_EQ(root->children[0].children[1].line, 6);
}

TEST(DataNode, NamesTheLineOfAMistake) {
    std::string deep;
    for (int i = 0; i < 200; i++) deep += "<a>";
    for (int i = 0; i < 200; i++) deep += "</a>";
    struct Case {
        std::string text, place;
    };
    for (const auto& [text, place] : {Case{"<a>\n<b>\n</a>", "f.xml:3:"},
                                      {"", "f.xml:1:"},
                                      {"<a/>\n<b/>", "more than one root"},
                                      {"<a>\n<b x='1' x='2'/></a>", "f.xml:2: attribute \"x\" given twice"},
                                      {deep, "nested too deeply"}}) {
        SCOPED_TRACE(text.substr(0, 40));
        LogCapture log;
        EXPECT_FALSE(ParseXml(text, "f.xml"));
        EXPECT_EQ(log.Count(LogLevel::Warning), 1);
        EXPECT_TRUE(log.Contains(place));
    }
}

TEST(Json, KeepsOrderAndKinds) {
    std::optional<Json> json = Json::Parse(sheet);
    ASSERT_TRUE(json);
    EXPECT_EQ(json->Members()[0].name, "b");
    const Json& list = (*json)["b"];
    EXPECT_EQ(list[0].GetKind(), Json::Kind::Whole);
    EXPECT_EQ(list[1].GetKind(), Json::Kind::Fraction);
    EXPECT_EQ(list[2].GetKind(), Json::Kind::Text);
    EXPECT_EQ(list[3].AsInt(), -2500);
    EXPECT_EQ((*json)["a"]["x"].AsNatural(), UINT64_MAX);
    // Looking up what is not there gives a null value that can itself be looked into, so a chain
    // of lookups needs no checks between.
    EXPECT_TRUE((*json)["no"]["such"][3].IsNull());

    std::string written = json->Write();
    // A fraction keeps its point when written, so -2.5e3 becomes -2500.0 and is read back as a
    // fraction. Escaped letters come out as plain UTF-8; only the control character stays escaped.
    EXPECT_EQ(written,
              "{\"b\":[1,1.0,\"1\",-2500.0,true,null],\"a\":{\"x\":18446744073709551615,\"é😀\":\"q\\\"\\\\/\\n\\u0001\"},\"e\":[{},[]]}");
    EXPECT_EQ(Json::Parse(written), json);
    EXPECT_EQ(Json::Parse(json->Write({.indent = 2})), json);
    // 0.1f is written with the digits a float needs, not as the longer double it turns into. In
    // ASCII form the emoji becomes two escapes, a surrogate pair.
    EXPECT_EQ(Json::List({0.1f, 3.0, int64_t{INT64_MIN}, "é😀\x7f"}).Write({.ascii = true, .plainWholeFractions = true}),
              R"([0.1,3,-9223372036854775808,"\u00e9\ud83d\ude00\u007f"])");
}

TEST(Json, IsPutTogetherInCode) {
    Json json;
    json.Set("n", 1);
    // A null value becomes an object on its first Set and a list on its first Add. Setting "n"
    // again replaces the value in its old place, so it is still written first.
    json.Set("list", Json()).Add("x");
    json.Set("n", 2u);
    EXPECT_EQ(json.Write(), R"({"n":2,"list":["x"]})");
    EXPECT_TRUE(json.Remove("n"));
    EXPECT_FALSE(json.Remove("n"));
    // Of two equal names the later value wins, at the place of the earlier one.
    EXPECT_EQ(Json::Parse(R"({"a":1,"b":2,"a":3})")->Write(), R"({"a":3,"b":2})");
}

TEST(Json, RefusesWhatIsNone) {
    std::string fault;
    for (const char* wrong : {"", "{", "[1,]", "{\"a\":1,}", "nul", "01", "1 2", "\"\xff\"", "[1e999]", "{'a':1}"})
        EXPECT_FALSE(Json::Parse(wrong, &fault)) << wrong;
    EXPECT_FALSE(Json::Parse("{\n\"a\": 1,\n oops }", &fault));
    EXPECT_TRUE(fault.starts_with("line 3: ")) << fault;
    EXPECT_FALSE(Json::Parse(std::string(100'000, '['), &fault));
    EXPECT_EQ(fault, "nested too deeply");
}

/// Cuts, doubles and overwrites pieces of a good file: whatever comes out must be read or refused, never more.
TEST(Readers, SurviveDamagedFiles) {
    LogCapture log;
    Random random(20);
    int read = 0;
    for (int round = 0; round < 20'000; round++) {
        bool xml = round % 2;
        std::string text(xml ? screen : sheet);
        // Changes stop once the text is empty, because the default case writes to text[at] and
        // needs a character there. A cut at 0 is enough to empty it.
        for (int changes = random.Whole(1, 5); changes > 0 && !text.empty(); changes--) {
            auto at = static_cast<size_t>(random.Whole(0, static_cast<int>(text.size())));
            auto length = static_cast<size_t>(random.Whole(1, 12));
            switch (random.Whole(0, 4)) {
                case 0: text.resize(at); break;
                case 1: text.erase(at, length); break;
                case 2: text.insert(at, text.substr(static_cast<size_t>(random.Whole(0, static_cast<int>(text.size()))), length)); break;
                default:
                    text[at] = random.Chance(0.5f) ? "<>\"'&;{}[],:0\\/"[random.Whole(0, 15)] : static_cast<char>(random.Whole(0, 256));
            }
        }
        if (xml) {
            read += ParseXml(text, "damaged.xml").has_value();
        } else if (std::optional<Json> json = Json::Parse(text)) {
            read++;
            // Whatever the damage turned the text into, a value that was read must come back equal
            // after writing.
            ASSERT_EQ(Json::Parse(json->Write()), json) << text;
        }
    }
    // Both bounds guard the test itself: some damaged texts must still be readable and some must
    // be refused, or one of the two paths would go untested.
    EXPECT_GT(read, 100);
    EXPECT_LT(read, 19'000);
}

}  // namespace
