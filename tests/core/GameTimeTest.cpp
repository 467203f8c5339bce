#include <gmock/gmock.h>

#include "TestWorld.h"
#include "core/time/TimeManager.h"
#include "core/time/TimeOut.h"
#include "core/time/Timer.h"

namespace {

class GameTime : public testing::Test {
protected:
    GameTime() : master(*TimeManager::Instance()->MasterSource()) { world.RunFrame(0); }
    TestWorld world;
    TimeSource& master;
};

TEST_F(GameTime, CapsLongFrames) {
    TimeSource& source = SceneObject::Create("own").Add<TimeSource>();
    world.RunFrame(0);
    double before = source.TotalTime();
    world.RunFrame(2);
    EXPECT_FLOAT_EQ(source.DeltaTime(), 1.0f / 12);
    EXPECT_FLOAT_EQ(source.TotalTime() - before, 1.0f / 12);
    EXPECT_FLOAT_EQ(master.maxDeltaTime, FrameTime::LongestDelta());
}

TEST_F(GameTime, CountsPauses) {
    world.RunFrame(0.05);
    double before = TimeManager::time();
    master.Pause();
    master.Pause();
    EXPECT_EQ(FrameTime::Scale(), 0);
    EXPECT_EQ(TimeManager::deltaTime(), 0);
    master.SetTimeMultiplier(0.5f);
    EXPECT_EQ(FrameTime::Scale(), 0) << "a paused game began to move";
    master.Resume();
    world.RunFrame(10);
    EXPECT_TRUE(master.IsPaused());
    EXPECT_EQ(TimeManager::time(), before);
    master.Resume();
    EXPECT_EQ(FrameTime::Scale(), 0.5f);
    EXPECT_FLOAT_EQ(FrameTime::FixedStep(), master.fixedDeltaTime / 2);
    world.RunFrame(0.05);
    EXPECT_NEAR(TimeManager::time() - before, 0.025, 1e-6);
}

TEST_F(GameTime, PausesWithTheApplication) {
    World::Current().SetPaused(true);
    EXPECT_TRUE(master.IsPaused());
    World::Current().SetPaused(false);
    World::Current().SetFocused(false);
    EXPECT_FALSE(master.IsPaused());
}

TEST_F(GameTime, PlaysSlowMotionRampsOneAfterTheOther) {
    master.PlaySloMo(1, 0.2f, 1, KDT::Math::KDTEasing::EaseNone);
    master.QueueSloMo(0.6f, 1);
    for (auto [seconds, multiplier] : {std::pair{0.5, 0.6f}, {0.5, 0.2f}, {0.25, 0.3f}}) {
        world.RunFrame(seconds);
        EXPECT_NEAR(master.TimeMultiplier(), multiplier, 1e-5);
        EXPECT_EQ(FrameTime::Scale(), master.TimeMultiplier());
    }
    master.StopSloMo();
    EXPECT_EQ(master.TimeMultiplier(), 1) << "stopped early: back to where the ramps began";

    master.PlaySloMo(0, 0.1f);
    world.RunFrame(0.2);
    world.RunFrame(0.2);
    EXPECT_EQ(master.TimeMultiplier(), 0);
    EXPECT_FALSE(master.IsPlayingSloMo());
}

TEST_F(GameTime, HasATwinThatGoesOnDuringGamePauses) {
    using Twin = Corvalen::Core::TimeManager;
    Twin::Time();
    world.RunFrame(0);
    master.Pause();
    double game = TimeManager::time(), own = Twin::Time();
    world.RunFrame(0.05);
    EXPECT_EQ(TimeManager::time(), game);
    EXPECT_NEAR(Twin::Time() - own, 0.05, 1e-6);
    World::Current().SetPaused(true);  // a look at another app
    World::Current().SetPaused(false);
    EXPECT_EQ(FrameTime::Scale(), 0) << "the twin set the paused game going";
}

TEST_F(GameTime, SourcesLeaveTheirManagerOneByOne) {
    using List = KDT::Core::IntrusiveList<TimeSource>;
    std::vector<TimeSource*> sources;
    List list;
    for (const char* name : {"a", "b", "c"}) {
        sources.push_back(&SceneObject::Create(name).Add<TimeSource>());
        TimeManager::Instance()->RemoveSource(*sources.back());
        list.Add(*sources.back());
    }
    EXPECT_TRUE(list.Remove(*sources[1]));
    std::vector<TimeSource*> left;
    for (TimeSource& source : list) left.push_back(&source);
    EXPECT_THAT(left, testing::ElementsAre(sources[0], sources[2]));
    list.Clear();
}

TEST(Timer, IsUpAtOnceWithoutAReset) {
    Timer timer(2);
    timer.Play();
    timer.Update(0.1f);
    EXPECT_TRUE(timer.IsTimeUp());
    timer.Reset();
    timer.Play();
    timer.Update(1.9f);
    EXPECT_FALSE(timer.IsTimeUp());
}

class TimeOuts : public GameTime, public Orv_ServicesUtils::TimeOut::TimeOutListener {
protected:
    TimeOuts() : host(&SceneObject::Create("host").Add<TimeSource>()) {}
    void OnTimeOut(const std::string& id) override { expired.push_back(id); }
    void RunFor(int seconds) {
        for (int i = 0; i < seconds * 10; ++i) world.RunFrame(0.1);
    }
    Ref<Component> host;
    std::vector<std::string> expired;
};

TEST_F(TimeOuts, CountGameTimeFromTheLastStart) {
    Orv_ServicesUtils::TimeOut::TimeOut timeout("login");
    timeout.SetComponent(*host);
    timeout.SetTimeOutListener(this);
    timeout.StartTimeOut();
    RunFor(20);
    timeout.StartTimeOut();
    RunFor(20);
    master.Pause();
    RunFor(20);
    master.Resume();
    RunFor(9);
    EXPECT_TRUE(expired.empty());
    RunFor(2);
    EXPECT_THAT(expired, testing::ElementsAre("login"));

    timeout.SetTimeOutSeconds(0);
    timeout.StartTimeOut();
    EXPECT_EQ(expired.size(), 2u);
    timeout.SetTimeOutSeconds(1);
    timeout.StartTimeOut();
    timeout.StopTimeOut();
    timeout.StartTimeOut();
    host->Object().SetActive(false);
    RunFor(2);
    EXPECT_EQ(expired.size(), 2u);
}

TEST_F(TimeOuts, MayBeDestroyedByTheirCallback) {
    std::unique_ptr<Orv_ServicesUtils::Timer> timer;
    int calls = 0;
    timer = Orv_ServicesUtils::TimeOutTimerFactory().CreateTimer("ad", *host, [&] {
        ++calls;
        timer.reset();
    });
    timer->SetTimeOutSeconds(1);
    timer->ResetAndStartTimer();
    RunFor(3);
    EXPECT_EQ(calls, 1);
}

}  // namespace
