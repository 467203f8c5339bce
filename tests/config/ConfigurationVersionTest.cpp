/*
 * Checks the choice between built-in, saved and downloaded files as a plain table of facts and
 * decisions, with no server or files involved, and then the strict reading of the version number.
 */
#include <gtest/gtest.h>

#include "config/ConfigurationVersion.h"

TEST(ConfigurationVersion, DecidesWhichFilesAreUsed) {
    using enum ConfigurationSource;
    constexpr std::optional<int> none;
    struct Case {
        const char* what;
        // In order: the server's version, the version of the saved files, whether a file is
        // missing, and whether it is one's own server.
        ConfigurationFacts facts;
        ConfigurationDecision expected;
    };
    // A server at 95 or below leads to the built-in files. Above that, complete saved files
    // suffice if they are at least as new: 120 against a saved 130 gives Saved with version 120.
    // One's own server treats 1000 as built in and downloads from 1001.
    for (const Case& c : {
             Case{"first start, no server", {none, none, true, false}, {BuiltIn, 95}},
             Case{"no server, an old game's files", {none, 94, false, false}, {BuiltIn, 95}},
             Case{"no server: the files keep the version that they have", {none, 120, false, false}, {Saved, 120}},
             Case{"no server, a file is gone", {none, 120, true, false}, {BuiltIn, 95}},
             Case{"first start", {120, none, true, false}, {Download, 120}},
             Case{"the server is older than the game", {90, none, false, false}, {BuiltIn, 95}},
             Case{"the server has what is built in", {95, 120, false, false}, {BuiltIn, 95}},
             Case{"up to date", {120, 120, false, false}, {Saved, 120}},
             Case{"up to date, but a file is gone", {120, 120, true, false}, {Download, 120}},
             Case{"newer", {121, 120, false, false}, {Download, 121}},
             Case{"the server went back", {120, 130, false, false}, {Saved, 120}},
             Case{"one's own server", {1000, 0, false, true}, {BuiltIn, 1000}},
             Case{"one's own server with a version of its own", {120, 0, false, true}, {Saved, 120}},
             Case{"one's own server, beyond the built-in version", {1001, 0, false, true}, {Download, 1001}},
         }) {
        const ConfigurationDecision decision = DecideConfiguration(c.facts);
        EXPECT_EQ(decision.source, c.expected.source) << c.what;
        EXPECT_EQ(decision.version, c.expected.version) << c.what;
    }
}

TEST(ConfigurationVersion, IsAWholeNumberAndNothingElse) {
    EXPECT_EQ(ReadVersionFile("120\n"), 120);
    // The last number is too large for an int and has to be refused, not cut down.
    for (const char* body : {"", "<html>120</html>", "120 121", "-3", "99999999999"})
        EXPECT_EQ(ReadVersionFile(body), std::nullopt) << body;
}
