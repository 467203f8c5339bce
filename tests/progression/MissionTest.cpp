#include <gtest/gtest.h>

#include "TestWorld.h"
#include "core/gameevents/GolfGameEvents.h"
#include "progression/missions/Mission.h"
#include "protocol/Missions.h"

using ZOGameEvents::GameEventsSystem;
using ZOMissions::Mission;

// What a mission asks for, from 5 of 10, when "amount" is 2.
TEST(Mission, AsksForWhatItsScriptCounts) {
    struct Case {
        const char* action;
        std::vector<std::uint32_t> asked;
    };
    for (const auto& [action, expected] : {
             Case{"STEP(1)", {6}},
             {"STEP(VAR(amount)*2)", {9}},
             {"STEP(0)", {}},
             {"STEP(2.5) STEP(1)", {}},
             {"STEP(99)", {10}},
             {"STEP(-9)", {0}},
             {"SET(3)", {3}},
             {"SET(-1)", {0}},
             {"STEP(1) STEP(1)", {6, 7}},  // the second doesn't wait for the answer to the first
             {"STEP(5) STEP(1)", {10}},
         }) {
        SCOPED_TRACE(action);
        TestWorld world;
        std::vector<std::uint32_t> asked;
        GolfMissionConfigData config;
        config.gameEvent = {"shot_evt", "no_such_event"};
        config.gameEventCondition = {"CHECK(VAR(amount)=2)", ""};
        config.gameEventAction = {action, ""};
        const auto mission = std::make_shared<Mission>(config, golf::mission{.slot_id = "slot_1", .current_progression = 5, .goal = 10},
                                                       [&](Mission& counting, std::uint32_t value) {
                                                           asked.push_back(value);
                                                           counting.OnAsked(value);
                                                       });
        GameEventsSystem::AddGameEventItem(mission, nullptr);
        GameEventsSystem::TriggerGameEvent<shot_evt>({{"amount", 2}});
        GameEventsSystem::TriggerGameEvent<shot_evt>({{"amount", 3}});
        EXPECT_EQ(asked, expected);
        EXPECT_EQ(mission->progress, 5u) << "only the server counts";
    }
}

// A refusal is forgotten, and an answer that comes late doesn't undo what was asked since.
TEST(Mission, ExpectsWhatWasAskedLast) {
    TestWorld world;
    Mission mission({}, {.current_progression = 5, .goal = 10}, [](Mission& counting, std::uint32_t value) { counting.OnAsked(value); });
    mission.AddProgress(1);
    mission.AddProgress(1);
    mission.OnAnswered(false);
    mission.Update({.current_progression = 6, .goal = 10});
    EXPECT_EQ(mission.ExpectedProgress(), 7u);
    mission.OnAnswered(true);
    EXPECT_EQ(mission.ExpectedProgress(), 6u);
}
