/*
 * Drives coroutine routines frame by frame and reads the order of their steps from a log. Waiter
 * offers one routine for each behaviour, the fixture puts it on an object in a fresh world, and
 * the tests start routines, run frames and compare the log. Start runs a routine up to its first
 * wait at once, so an entry can appear before any frame has run. The last two tests cover work
 * posted from another thread and a time scale of zero.
 */
#include <gmock/gmock.h>

#include <thread>

#include "TestWorld.h"

using testing::ElementsAre;

namespace {

class Waiter : public Component {
public:
    std::vector<std::string> log;
    RoutineHandle handle;
    bool open = false;
    // Shared with the local copy in Inner. Its use count is 2 while that coroutine's frame exists
    // and 1 once it has been freed.
    std::shared_ptr<int> held = std::make_shared<int>();

    Routine AllKinds() {
        log.push_back("begin");
        co_await NextFrame();
        log.push_back("frame");
        co_await Seconds(0.5f);
        log.push_back("seconds");
        co_await Until([this] { return open; });
        log.push_back("open");
        co_await NextFixedStep();
        log.push_back("step");
        co_await EndOfFrame();
        log.push_back("end of frame");
    }
    Routine Outer() {
        co_await Inner(2);
        log.push_back("outer");
    }
    Routine Inner(int frames) {
        std::shared_ptr<int> kept = held;
        for (int i = 0; i < frames; i++) {
            co_await NextFrame();
            log.push_back("inner");
        }
    }
    Routine StopsItself() {
        co_await NextFrame();
        // Stopping everything from inside doesn't cut the running code short. It goes on to its
        // next co_await and isn't resumed after that.
        StopAllRoutines();
        log.push_back("still here");
        co_await NextFrame();
        log.push_back("never");
    }
    Routine StopsInItsCondition() {
        // The condition stops the routine that is waiting on it and reads its own captured text
        // afterwards. Both the captures and `this` must therefore stay valid until the call
        // returns, even though the routine has ended.
        auto condition = [this, text = std::string("a text of the condition's own")] {
            StopAllRoutines();
            log.push_back(text);
            return true;
        };
        co_await Until(condition);
        log.push_back("never");
    }
    Routine Fails() {
        co_await NextFrame();
        throw std::runtime_error("broken");
    }
    // The name is taken by value because it is read after each suspension, when a reference to the
    // caller's temporary would dangle.
    Routine Named(std::string name) {
        for (;;) {
            log.push_back(name);
            co_await NextFrame();
        }
    }
    Routine After(RoutineHandle other) {
        co_await other;
        log.push_back("after");
    }
};

class Routines : public testing::Test {
protected:
    TestWorld test;
    Waiter& waiter = SceneObject::Create("waiter").Add<Waiter>();
};

}  // namespace

TEST_F(Routines, WaitForWhatTheyAwait) {
    RoutineHandle handle = waiter.Start(waiter.AllKinds());
    EXPECT_THAT(waiter.log, ElementsAre("begin"));
    test.RunFrame(0.01);
    EXPECT_THAT(waiter.log, ElementsAre("begin", "frame"));
    FrameTime::SetScale(0.5f);
    // At half speed the wait of 0.5 seconds takes 1.0 of real time: 0.9 gives 0.45 and isn't
    // enough, 0.2 more gives 0.55.
    test.RunFor(0.9);
    EXPECT_EQ(waiter.log.size(), 2u);
    test.RunFor(0.2);
    EXPECT_THAT(waiter.log, ElementsAre("begin", "frame", "seconds"));
    waiter.open = true;
    test.RunFrame(0.001);
    EXPECT_EQ(waiter.log.back(), "open");
    test.RunFor(0.1);
    EXPECT_THAT(waiter.log, ElementsAre("begin", "frame", "seconds", "open", "step", "end of frame"));
    EXPECT_FALSE(handle.IsRunning());
}

TEST_F(Routines, AwaitEachOtherAndFreeWhatTheyHold) {
    RoutineHandle handle = waiter.Start(waiter.Outer());
    waiter.Start(waiter.After(handle));
    test.RunFrame();
    // Inner has logged once and is waiting for its second frame, so its copy of the pointer still
    // counts.
    EXPECT_EQ(waiter.held.use_count(), 2);
    test.RunFrame();
    test.RunFrame();
    EXPECT_THAT(waiter.log, ElementsAre("inner", "inner", "outer", "after"));
    EXPECT_EQ(waiter.held.use_count(), 1);

    handle = waiter.Start(waiter.Outer());
    test.RunFrame();
    // Stopping the outer routine must free the inner one that it awaits as well, at once and not
    // in the next frame. A second Stop on the ended handle has to be harmless.
    handle.Stop();
    EXPECT_EQ(waiter.held.use_count(), 1);
    handle.Stop();
}

TEST_F(Routines, EndWithTheirObjectButNotWithTheirComponent) {
    RoutineHandle handle = waiter.Start(waiter.Named("a"));
    waiter.SetEnabled(false);
    test.RunFrame();
    EXPECT_TRUE(handle.IsRunning());
    waiter.Object().SetActive(false);
    EXPECT_FALSE(handle.IsRunning());
    // A routine started on an inactive object doesn't run even to its first wait, so "b" is
    // missing from the log. Switching the object on again doesn't bring "a" back either.
    EXPECT_FALSE(waiter.Start(waiter.Named("b")).IsRunning());
    waiter.Object().SetActive(true);
    test.RunFrame();
    EXPECT_THAT(waiter.log, ElementsAre("a", "a"));
}

TEST_F(Routines, MayStopThemselves) {
    waiter.Start(waiter.StopsItself());
    test.RunFor(0.1);
    EXPECT_THAT(waiter.log, ElementsAre("still here"));

    waiter.log.clear();
    RoutineHandle handle = waiter.Start(waiter.StopsInItsCondition());
    test.RunFor(0.1);
    EXPECT_THAT(waiter.log, ElementsAre("a text of the condition's own"));
    EXPECT_FALSE(handle.IsRunning());
}

TEST_F(Routines, ResumeInTheOrderOfTheirStart) {
    waiter.Start(waiter.Named("a"));
    RoutineHandle b = waiter.Start(waiter.Named("b"));
    waiter.Start(waiter.Named("c"));
    // Drops the entries written during Start, so that the log holds just the two frames.
    waiter.log.clear();
    test.RunFrame();
    b.Stop();
    test.RunFrame();
    EXPECT_THAT(waiter.log, ElementsAre("a", "b", "c", "a", "c"));
}

TEST_F(Routines, AFaultEndsOnlyTheRoutine) {
    std::vector<std::string> faults;
    Faults::Handle([&](const std::string& fault) { faults.push_back(fault); });
    RoutineHandle broken = waiter.Start(waiter.Fails());
    waiter.Start(waiter.Named("a"));
    test.RunFrame();
    test.RunFrame();
    EXPECT_FALSE(broken.IsRunning());
    EXPECT_THAT(faults, ElementsAre(testing::HasSubstr("broken")));
    // One entry from Start and one from each of the two frames: the fault next to it didn't
    // disturb this routine.
    EXPECT_EQ(waiter.log.size(), 3u);
}

TEST_F(Routines, WorkOfOtherThreadsRunsInTheNextFrame) {
    bool done = false;
    std::thread other([&] { MainThread::Post([&] { done = MainThread::IsCurrent(); }); });
    // Joining first makes sure that the work is already posted, so a `done` that is still false
    // shows that posting alone runs nothing.
    other.join();
    EXPECT_FALSE(done);
    test.RunFrame();
    EXPECT_TRUE(done);
}

TEST_F(Routines, AScaleOfZeroStopsScaledTimeOnly) {
    waiter.Start(waiter.Named("frame"));
    FrameTime::SetScale(0);
    // With a fixed step of zero the frames must still come to an end.
    FrameTime::SetFixedStep(0);
    double before = FrameTime::Now();
    test.RunFor(1);
    EXPECT_EQ(FrameTime::Now(), before);
    // Waiting for the next frame doesn't depend on scaled time, so the routine goes on logging
    // while Now stands still.
    EXPECT_GT(waiter.log.size(), 50u);
}
