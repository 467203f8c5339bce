#include <gmock/gmock.h>

#include "TestWorld.h"
#include "config/player/PlayerData.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "progression/achievements/Achievement.h"

using testing::ElementsAre;

namespace {

struct AchievementTest : testing::Test {
    TestWorld world;
    TemporaryPlayerFolder folder;
    PlayerData& player = SceneObject::Create("Player").Add<PlayerData>();

    static Achievement Make(const std::string& script) {
        return Achievement({.ID = 12, .ActionData = script, .LevelIds = {7, 8, 9}, .LevelObjectives = {10, 50, 100}});
    }
};

TEST_F(AchievementTest, ScriptsCountSteps) {
    struct Case {
        const char* script;
        int steps;  // of the 5 that are there before
    };
    for (const auto& [script, steps] : {
             Case{"CHECK(lVAR(win)=1) UPDATE(1)", 6},
             {"CHECK(lVAR(win)=0) UPDATE(1)", 5},
             {"CHECK(5) CHECK(-2) UPDATE(1)", 6},
             {"CHECK(0) UPDATE(1)", 5},
             {"CHECK(-1) UPDATE(1)", 5},
             {"CHECK(2.5) UPDATE(1)", 5},
             {"UPDATE(CHECK(lVAR(win)=1,5,1))", 10},
             {"UPDATE(CHECK(lVAR(win)=2,5,1))", 6},
             {"UPDATE(lVAR(winnings)/2) UPDATE(1)", 5},  // a fraction
             {"UPDATE(lVAR([winnings])-1)", 255},
             {"UPDATE(2) UPDATE(lVAR(missing)) UPDATE(4)", 7},
             {"SET(VALUE()*3)", 15},
             {"SET(2)", 2},
             {"rVAR(x) UPDATE(1)", 5},
             {"PLAY(x) UPDATE(1)", 5},
             {"UPDATE(gPREF(total))", 5},
             {"sPREF(total,3) UPDATE(gPREF(total)+1)", 9},
         }) {
        SCOPED_TRACE(script);
        Settings::Player().DeleteAll();
        Make("SET(5)").Compute({});
        Make(script).Compute({{"win", 1}, {"winnings", 251}});
        EXPECT_EQ(Make(script).LocalStep(), steps) << "also for one that is made anew";
    }
}

TEST_F(AchievementTest, LevelsCountOnceTheyAreConfirmed) {
    Achievement achievement = Make("UPDATE(lVAR(n))");
    achievement.Compute({{"n", 60}});
    EXPECT_THAT(achievement.CheckCompletionUpdate(), ElementsAre(7, 8));
    achievement.Complete(1);
    EXPECT_THAT(achievement.CheckCompletionUpdate(), ElementsAre());
    achievement.Complete(0);
    EXPECT_EQ(achievement.LocalCompleted(), 1);
    Make("SET(3)").Compute({});
    EXPECT_EQ(achievement.LocalStep(), 50) << "not below what is confirmed";
    achievement.Complete(2);  // on another device
    EXPECT_EQ(achievement.LocalStep(), 100);
}

}  // namespace
