#include <gtest/gtest.h>

#include <cmath>

#include "TestWorld.h"
#include "core/gameevents/GolfGameEvents.h"

namespace {

using namespace ZOGameEvents;

double Evaluate(std::string_view text) {
    return GameEventsSyntaxHelper::Evaluate(text);
}

TEST(GameEventExpression, FollowsXPathNumbers) {
    struct Case {
        const char* text;
        double value;
    };
    for (auto [text, value] : {
             Case{"1 + 2*3 - 4/8", 6.5},
             Case{"7 % 4 = 3", 1},
             Case{"-7 % 4", -3},
             Case{"2-1", 1},
             Case{"--2", 2},
             Case{"(1 + 2) * 3", 9},
             Case{"1 < 2 and 3 >= 3", 1},
             Case{"1 > 2 or 0", 0},
             Case{"1 != 1", 0},
             Case{".5 + 1.", 1.5},
             Case{"' 12 ' + 1", 13},
             Case{"'Sand' = 'Sand'", 1},
             Case{"'Sand' = \"Ice\"", 0},
             Case{"Sand = 'Sand'", 0},
             Case{"Sand != 'Sand'", 0},
             Case{"not(1 = 2)", 1},
             Case{"1 < 2 < 2", 1},
             Case{"1 = '1'", 1},
             Case{"floor(2.7)", 2},
             Case{"5 div 2", 2.5},
         })
        EXPECT_EQ(Evaluate(text), value) << text;
    for (const char* text : {"", "Sand", "1 +", "(1", "1)", "'x", "1 2", "1e5", "'x' + 1", "nothing(1)", "1 = = 1"})
        EXPECT_TRUE(std::isnan(Evaluate(text))) << text;
    EXPECT_TRUE(std::isnan(Evaluate(std::string(100'000, '('))));
}

TEST(GameEventScript, PassesWhenEveryGroupDoes) {
    GameEventTriggerData data;
    data.AddData("rankPos", 1);
    data.AddData("level", 7);
    data.AddData("none", 0);
    data.AddData("bankShot", true);
    data.AddData("terrain", std::string("Sand"));
    data.AddData("absent", GameEventTriggerData::Value());
    GameEventItem item;
    std::vector<std::string> calls;
    item.CreateCustomCommand("step", [&](std::string_view, std::string_view action, const GameEventTriggerData*, GameEventItem&) {
        calls.emplace_back(action);
        return std::optional(std::to_string(calls.size()));
    });
    item.CreateCustomCommand("FAIL", [](auto...) { return std::optional<std::string>(); });

    struct Case {
        const char* text;
        bool passes;
        std::vector<std::string> calls;
    };
    for (const auto& [text, passes, expectedCalls] : {
             Case{"", true, {}},
             Case{"1 > 2", true, {}},
             Case{"CHECK(VAR(rankPos) = 1)", true, {}},
             Case{"CHECK(VAR(rankPos) = 2)", false, {}},
             Case{"CHECK(0)", false, {}},
             Case{"CHECK(2)", true, {}},
             Case{"VAR(none)", true, {}},
             Case{"VAR(missing)", false, {}},
             Case{"VAR(absent)", false, {}},
             Case{"check(1)", false, {}},
             Case{"CHECK('VAR(terrain)' = 'Sand')", true, {}},
             Case{"CHECK(VAR(terrain) = 'Sand')", false, {}},
             Case{"CHECK(VAR(bankShot) = 1) and CHECK(VAR( _[level]_ ) > 6)", true, {}},
             Case{"CHECK(1, 2)", false, {}},
             Case{"STEP(IF(VAR(level) > 5, 10, 20))", true, {"10"}},
             Case{"STEP(IF(VAR(level) > 9, 10, 20, 30))", true, {"20"}},
             Case{"STEP(1) + STEP(1)", true, {"1", "1"}},
             Case{"CHECK(STEP(1) + STEP(1) = 2)", true, {"1", "1"}},  // the first result stands for both
             Case{"CHECK(0) STEP(1)", false, {}},
             Case{"STEP(1) FAIL(2) STEP(3)", false, {"1"}},
             Case{"STEP((1 + 2) * 3)", true, {"3 * 3"}},
             Case{"CHECK( not ( 1 = 2 ) )", true, {}},
             Case{"CHECK(1", true, {}},
             Case{"CHECK(CHECK(0)", false, {}},
             Case{"CHECK((((((((((1))))))))))", true, {}},
             Case{"CHECK(((((((((((1)))))))))))", false, {}},
         }) {
        calls.clear();
        EXPECT_EQ(GameEventsSyntaxHelper::ComputeActions(text, &data, &item), passes) << text;
        EXPECT_EQ(calls, expectedCalls) << text;
    }
}

class GameEvents : public testing::Test {
protected:
    GameEvents() { GameEventsSystem::Reset(); }
    ~GameEvents() override { GameEventsSystem::Reset(); }

    /// A listener that writes its name and the event's data into `heard`.
    std::shared_ptr<GameEventItem> Listener(std::string name, std::vector<std::pair<GameEventType, std::string>> conditions) {
        auto item = std::make_shared<GameEventItem>();
        for (const auto& [type, condition] : conditions)
            item->AddEventFunctionToDelegate(GameEventFunctionToDelegateBuilder()
                                                 .ChooseGameEventFunction(type)
                                                 .ChooseConditionDescriptor(condition)
                                                 .AddDelegate(
                                                     [this](GameEventItem&, GameEventTriggerData& data, const std::string& name) {
                                                         heard.push_back(name + " " + data.ToString());
                                                         if (onHeard) onHeard(name);
                                                     },
                                                     name)
                                                 .Create());
        return item;
    }
    std::vector<std::string> heard;
    std::function<void(const std::string&)> onHeard;
    int owner = 0, otherOwner = 0;
};

TEST_F(GameEvents, WaitForTheFirstListener) {
    GameEventsSystem::Initialize();
    GameEventsSystem::TriggerGameEvent<login_evt>({{"guest", 1}});
    GameEventsSystem::TriggerGameEvent<level_up_evt>({{"step", 1}, {"level", 4}});
    auto item = Listener("m", {{typeid(login_evt), ""}, {typeid(level_up_evt), "CHECK(VAR(level) > 3)"}});
    GameEventsSystem::AddGameEventItem(item, &owner);
    EXPECT_EQ(heard, (std::vector<std::string>{"m guest:1", "m step:1; level:4"}));

    heard.clear();
    GameEventsSystem::TriggerGameEvent<level_up_evt>({{"level", 3}});
    GameEventsSystem::TriggerGameEvent<shot_evt>();
    EXPECT_TRUE(heard.empty());
}

TEST_F(GameEvents, CountARequestorOnce) {
    auto item = Listener("m", {{typeid(login_evt), ""}});
    GameEventsSystem::AddGameEventItem(item, &owner);
    GameEventsSystem::AddGameEventItem(item, &owner);
    GameEventsSystem::AddGameEventItem(item, &otherOwner);
    GameEventsSystem::TriggerGameEvent<login_evt>();
    EXPECT_EQ(heard.size(), 2u);
    GameEventsSystem::RemoveGameEventItem(item, &owner);
    GameEventsSystem::TriggerGameEvent<login_evt>();
    EXPECT_EQ(heard.size(), 3u);
}

TEST_F(GameEvents, LetActionsChangeTheListeners) {
    auto first = Listener("first", {{typeid(login_evt), ""}}), second = Listener("second", {{typeid(login_evt), ""}});
    auto late = Listener("late", {{typeid(login_evt), ""}});
    onHeard = [&](const std::string& name) {
        if (name == "first") GameEventsSystem::RemoveGameEventItem(first, &owner);  // nobody is left out for it
        if (name == "second") GameEventsSystem::AddGameEventItem(late, &owner);
    };
    GameEventsSystem::AddGameEventItem(first, &owner);
    GameEventsSystem::AddGameEventItem(second, &owner);
    GameEventsSystem::TriggerGameEvent<login_evt>();
    EXPECT_EQ(heard, (std::vector<std::string>{"first Empty GameEventTriggerData", "second Empty GameEventTriggerData",
                                               "late Empty GameEventTriggerData"}));
}

TEST_F(GameEvents, CarryTheCountersOfAGiftFlow) {
    GameEventsSystem::AddGameEventItem(Listener("gift", {{typeid(gift_evt), "CHECK(VAR(StartingInboxSize) = 6)"}}), &owner);
    GolfGiftActionGameEvent::OnGiftActionBegin(1, 2, 3);
    GolfGiftActionGameEvent::OnAcceptingGift(true, 5);
    GolfGiftActionGameEvent::OnAcceptingGift(false, 3'000'000'000);
    GolfGiftActionGameEvent::OnSendingGifts(2);
    GolfGiftActionGameEvent::OnGiftActionEnd();
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0],
              "gift StartingInboxSize:6; StartingNumSuggestionsInInbox:3; NumAcceptedFreeGifts:1; AmountFreeGifts:5; "
              "NumAcceptedGifts:1; AmountFromFriends:2147483647; NumRequestedGifts:0; NumSentGifts:2; NumAcceptedRequests:0; "
              "NumSentSuggestedGifts:0");
}

class hooked_evt final : public GolfGameEventFunction {
public:
    static inline std::vector<std::string> calls;
    void Startup() override { calls = {"startup"}; }
    void Trigger(GameEventTriggerData&) override { calls.push_back("trigger"); }
    void AfterTrigger(GameEventTriggerData&, const Items* updated) override {
        calls.push_back(updated ? "after " + std::to_string(updated->size()) : "after none");
    }
};
GAME_EVENT(hooked_evt);

TEST_F(GameEvents, ForgetTheListenersOfAnEndedGame) {
    {
        TestWorld world;
        GameEventsSystem::AddGameEventItem(Listener("old", {{typeid(login_evt), ""}}), &owner);
    }
    GameEventsSystem::TriggerGameEvent<login_evt>();
    EXPECT_TRUE(heard.empty());
}

TEST_F(GameEvents, CallTheHooksOfTheirType) {
    GameEventsSystem::AddGameEventItem(Listener("m", {{typeid(hooked_evt), "VAR(x)"}, {typeid(hooked_evt), "VAR(x)"}}), &owner);
    GameEventsSystem::TriggerGameEvent<hooked_evt>();
    GameEventsSystem::TriggerGameEvent<hooked_evt>({{"x", 0}});
    EXPECT_EQ(hooked_evt::calls, (std::vector<std::string>{"startup", "trigger", "after none", "trigger", "after 1"}));
}

TEST(GameEventTypes, AreFoundByTheNamesThatMissionsUse) {
    EXPECT_EQ(GameEventsSystem::FindType("watch_videoads_evt"), GameEventType(typeid(watch_videoads_evt)));
    EXPECT_TRUE(GameEventsSystem::FindType("test_function"));
    EXPECT_TRUE(GameEventsSystem::FindType("GolfGameEventFunction"));
    EXPECT_FALSE(GameEventsSystem::FindType("Login_evt"));
}

}  // namespace
