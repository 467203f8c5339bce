// Which offer the button of the home page shows when there are several.
#include <gtest/gtest.h>

#include "engine/device/OutsideApps.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "promotions/lobby/LobbyButtonChoiceApplier.h"

using namespace Orv_LobbyButton;

namespace {

LobbyButtonPromo Promo(const char* id, int priority = 0, int64_t remainingTime = 100) {
    return {.promoId = id, .priority = priority, .remainingTime = remainingTime, .shouldExist = true};
}
LobbyButtonPromo Once(const char* id) {
    LobbyButtonPromo promo = Promo(id);
    promo.isOneTimeOnly = true;
    return promo;
}
LobbyButtonPromo About(const char* id, const char* game) {
    LobbyButtonPromo promo = Promo(id);
    promo.applicationBundleId = game;
    return promo;
}
LobbyButtonPromo Unwanted(const char* id) {
    LobbyButtonPromo promo = Promo(id, 99);
    promo.shouldExist = false;
    return promo;
}

}  // namespace

TEST(LobbyButtonChoiceApplier, ShowsEachInItsTurn) {
    struct Case {
        const char* name;
        std::vector<LobbyButtonPromo> promos;
        const char* chosen;
        const char* seen = "";  // and when
        const char* last = "";
        int sessionsWith = 0, sessionsWithout = 0;  // before this one
    };
    OutsideApps::SetInstalled({"installed"});
    for (const Case& one : {
             Case{"none", {}, ""},
             {"the more important one", {Promo("a", 1), Promo("b", 5)}, "b"},
             {"the one that ends sooner", {Promo("a", 5, 90), Promo("b", 5, 20)}, "b"},
             {"the first", {Promo("a"), Promo("b")}, "a"},
             {"one that was never shown", {Promo("a", 9), Promo("b")}, "b", R"({"a": 100})", "", 0, 2},
             {"the one shown longest ago", {Promo("a", 9), Promo("b")}, "b", R"({"a": 200, "b": 100})", "", 0, 2},
             {"it rests for three sessions", {Promo("a"), Promo("b")}, "", R"({"a": 100})", "", 0, 1},
             {"a session is over", {Promo("a"), Promo("b")}, "", R"({"a": 100})", "a", 0},
             {"one that may show once only", {Once("a"), Promo("b")}, "b", R"({"a": 100, "b": 200})", "", 0, 2},
             {"nothing for a game that is there", {About("a", "installed"), About("b", "other")}, "b"},
             {"it was installed since", {About("a", "installed"), Promo("b")}, "", R"({"a": 100})", "a", -1},
             {"the last one is gone", {Promo("b")}, "b", R"({"a": 100})", "a", -1},
             {"the last one stays, whatever else there is", {Promo("b", 9), Once("a")}, "a", R"({"a": 100})", "a", -1},
             {"the sheet says no", {Unwanted("a"), Promo("b")}, "b"},
             {"unreadable", {Promo("a")}, "a", "no json"},
         }) {
        SCOPED_TRACE(one.name);
        const TemporaryPlayerFolder folder;
        Settings& settings = Settings::Player();
        settings.SetText("meppk_lb_sp", one.seen);
        settings.SetText("meppk_lb_lcp", one.last);
        settings.SetInt("meppk_nswvp", one.sessionsWith);
        settings.SetInt("meppk_nswp", one.sessionsWithout);
        LobbyButtonPersistence persistence;
        persistence.OnNewSession("me");
        EXPECT_EQ(LobbyButtonChoiceApplier::Choose(one.promos, persistence), one.chosen);
    }
    OutsideApps::SetInstalled({});
}
