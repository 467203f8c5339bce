/*
 * Builds small worlds of scene objects and drives them frame by frame to check managers,
 * singletons, the main thread's queue, fixed steps, state machines, tags and pools. Queued
 * actions, fixed steps and delayed destruction happen inside RunFrame, so the order of calls and
 * frames in a test is part of what it checks. The components at the top exist for these tests;
 * TestEntity reports its steps through a shared list.
 */
#include <gmock/gmock.h>

#include <thread>

#include "TestWorld.h"
#include "core/containers/QueuePool.h"
#include "core/events/MainThreadDispatcher.h"
#include "core/scene/FSM.h"
#include "core/scene/Manager.h"
#include "core/scene/MonoEventsEngine.h"
#include "core/scene/SingletonComponent.h"
#include "core/scene/TagComponent.h"
#include "engine/data/Log.h"

using Corvalen::Core::MainThreadDispatcher;
using testing::ElementsAre;
using Names = std::vector<std::string>;

class TestManager final : public Manager<TestManager> {};
REGISTER(TestManager) {}

class TestSingleton final : public Corvalen::Core::SingletonComponent<TestSingleton> {};
REGISTER(TestSingleton) {}

namespace {
// Filled by every TestEntity in the order in which the engine calls them.
Names steps;
}
class TestEntity final : public Component, public IMonoFixedUpdate {
public:
    // A disabled entity stays registered and is only passed over, so it takes its old place again
    // once enabled.
    bool Enabled() const override { return IsActiveAndEnabled(); }
    void MonoFixedUpdate() override {
        steps.push_back(Object().name);
        // Runs after this entity's own entry, so the removal falls into the middle of a running
        // step.
        if (removeOnStep) MonoEventsEngine::Remove(*removeOnStep);
    }
    void OnStart() override { MonoEventsEngine::Add(*this); }
    void OnDestroy() override { MonoEventsEngine::Remove(*this); }
    Ref<TestEntity> removeOnStep;
};
REGISTER(TestEntity) {}

namespace {

TEST(Managers, TheLastToWakeIsTheInstance) {
    TestWorld world;
    EXPECT_EQ(TestManager::Instance(), nullptr);
    TestManager& first = SceneObject::Create("first").Add<TestManager>();
    TestManager& second = SceneObject::Create("second").Add<TestManager>();
    // The newer manager hides the older one without removing it; once it is destroyed, the first
    // is found again.
    EXPECT_EQ(TestManager::Instance(), &second);
    second.Object().DestroyNow();
    EXPECT_EQ(TestManager::Get(), &first);
    first.Object().DestroyNow();
    // Without an argument GetOrCreate only looks; passing true, as the next test does, allows it
    // to make a manager.
    EXPECT_EQ(TestManager::GetOrCreate(), nullptr);
    SceneObject::Create("third").Add<TestManager>();
    EXPECT_NE(TestManager::GetOrCreate(), nullptr);
}

TEST(Managers, AreMadeOnceInEveryGame) {
    // The second round shows that no pointer from the first world is left behind.
    for (int game = 0; game < 2; ++game) {
        TestWorld world;
        TestManager* manager = TestManager::GetOrCreate(true);
        ASSERT_NE(manager, nullptr);
        EXPECT_EQ(manager->Object().name, "TestManager");
        EXPECT_EQ(TestManager::GetOrCreate(), manager);
        EXPECT_EQ(manager->Object().GetScene(), &World::Current().PersistentScene());
    }
}

TEST(CoreSingletons, AreMadeOnTheMainThreadForWhoeverAsks) {
    TestWorld world;
    std::atomic<TestSingleton*> seen[2] = {};
    std::thread askers[2];
    // The askers wait until the main thread makes the singleton, so the frames have to run before
    // the threads are joined; joining first would never end.
    for (int i = 0; i < 2; ++i) askers[i] = std::thread([&seen, i] { seen[i] = TestSingleton::Instance(); });
    while (!seen[0] || !seen[1]) world.RunFrame();
    for (std::thread& asker : askers) asker.join();
    EXPECT_EQ(seen[0], TestSingleton::Instance());
    EXPECT_EQ(seen[1], TestSingleton::Instance());
    EXPECT_EQ(TestSingleton::Instance()->Object().name, "Singletons");

    LogCapture log;
    Ref<TestSingleton> second = &SceneObject::Create("other").Add<TestSingleton>();
    // The surplus singleton is gone after one frame, and the Ref to it turns false.
    world.RunFrame();
    EXPECT_FALSE(second);
    EXPECT_TRUE(log.Contains("there should never be more than 1 TestSingleton singleton!"));

    TestSingleton::Instance()->Object().DestroyNow();
    // Once destroyed, the singleton is not made again in this world: Instance logs the reason and
    // returns null.
    EXPECT_EQ(TestSingleton::Instance(), nullptr);
    EXPECT_TRUE(log.Contains("[SingletonObject] Instance 'TestSingleton' already destroyed on application quit."));
}

TEST(MainThreadDispatcher, RunsActionsInOrderOnTheMainThread) {
    TestWorld world;
    Names ran;
    // False puts the action in the queue even on the main thread, while true runs it at once
    // there. An action queued from the queue still runs in the same frame.
    MainThreadDispatcher::Invoke(
        [&] {
            ran.push_back("queued");
            MainThreadDispatcher::Invoke([&] { ran.push_back("from the queue"); }, false);
        },
        false);
    MainThreadDispatcher::Invoke([&] { ran.push_back("at once"); }, true);
    EXPECT_THAT(ran, ElementsAre("at once"));
    world.RunFrame();
    EXPECT_THAT(ran, ElementsAre("at once", "queued", "from the queue"));
}

TEST(MainThreadDispatcher, ReleasesWhoeverWaits) {
    std::atomic<int> ended = 0;
    std::string failure;
    std::thread failing, late;
    {
        TestWorld world;
        failing = std::thread([&] {
            try {
                // The exception crosses over to the waiting thread instead of ending the frame
                // that ran the action.
                MainThreadDispatcher::InvokeAndWait([] { throw std::runtime_error("broken"); });
            } catch (const std::exception& error) {
                failure = error.what();
            }
            ++ended;
        });
        while (!ended) world.RunFrame();
        // Nobody runs another frame in this world, so its end has to release the waiting thread
        // with an exception, and the action must not run.
        late = std::thread(
            [&] { EXPECT_THROW(MainThreadDispatcher::InvokeAndWait([] { ADD_FAILURE() << "ran after the game"; }), std::runtime_error); });
    }
    failing.join();
    // Joined outside the block, since this thread may be waiting for the world to go.
    late.join();
    EXPECT_EQ(failure, "broken");
    TestWorld next;
    // An action left over from the old world would run here and report its failure.
    next.RunFrame();
}

TEST(MonoEventsEngine, StepsEntitiesInTheOrderOfTheirRegistration) {
    TestWorld world;
    steps.clear();
    SceneObject& engine = SceneObject::Create("engine");
    engine.Add<MonoEventsEngine>();
    std::vector<TestEntity*> entities;
    for (const char* name : {"A", "B", "C"}) entities.push_back(&SceneObject::Create(name).Add<TestEntity>());
    // Returns only the names from one frame; each entity steps once in a frame of this length.
    auto step = [&] {
        steps.clear();
        world.RunFrame(0.0201);
        return steps;
    };
    // The first two frames let the entities start and register, so their results are not looked
    // at.
    step();
    step();
    EXPECT_THAT(step(), ElementsAre("A", "B", "C"));
    // A steps before B and removes it, so B misses even the current step. A repeats the removal in
    // later steps, which changes nothing.
    entities[0]->removeOnStep = entities[1];
    EXPECT_THAT(step(), ElementsAre("A", "C"));  // within the very same step
    entities[0]->SetEnabled(false);
    EXPECT_THAT(step(), ElementsAre("C"));
    entities[0]->SetEnabled(true);
    entities[2]->Object().DestroyNow();
    EXPECT_THAT(step(), ElementsAre("A"));
    EXPECT_EQ(MonoEventsEngine::FixedUpdateSystem().ItemsCount(), 1);
    // The engine's end empties the registry although A is still alive.
    engine.DestroyNow();
    EXPECT_EQ(MonoEventsEngine::FixedUpdateSystem().ItemsCount(), 0);
}

TEST(StateMachine, LeavesBeforeItEnters) {
    enum class Mode { None, A, B, C };
    struct Owner {
        Names calls;
    } owner;
    KDT::Core::FSMObject<Owner, Mode> machine;
    machine.Target = &owner;
    auto log = [](std::string text) { return [text](Owner& owner) { owner.calls.push_back(text); }; };
    // No state has been added yet, so this one is unknown and refused.
    EXPECT_THROW(machine.SetState(Mode::A), ContractError);
    // The callbacks are enter, update, fixed update and exit; a null one is skipped.
    machine.AddState(Mode::A, log("A+"), log("A"), nullptr, log("A-"));
    machine.AddState(Mode::B, log("B+"), nullptr, log("Bfixed"), log("B-"));
    EXPECT_THROW(machine.AddState(Mode::B, nullptr, nullptr, nullptr, nullptr), ContractError);
    machine.SetState(Mode::A);
    machine.Update();
    machine.SetState(Mode::B);
    machine.UpdateFixed();
    EXPECT_EQ(machine.PrevState(), Mode::A);
    // Setting the current state again leaves and enters it, which gives the second "B-", "B+"
    // pair.
    machine.SetState(Mode::B);
    // C was never added: the machine leaves B and ends up in None, where Update calls nothing.
    machine.SetState(Mode::C);
    machine.Update();
    EXPECT_EQ(machine.State(), Mode::None);
    EXPECT_THAT(owner.calls, ElementsAre("A+", "A", "A-", "B+", "Bfixed", "B-", "B+", "B-"));
}

// Enter adds 100, update 1 and exit 1000, so the count alone shows which calls an owner got.
class Walker final : public FSM {
public:
    struct Count final : FSMState<Walker> {
        using FSMState::FSMState;
        void OnStateEnter() override { owner->count += 100; }
        void OnStateUpdate() override { owner->count += 1; }
        void OnStateExit() override { owner->count += 1000; }
    };
    int count = 0;
    // The state points back to the walker that contains it, so a clone needs a state bound to
    // itself, not to the original.
    Count counting{this};
};

TEST(StateMachine, RunsItsStateEveryFrameAndClonesCleanly) {
    TestWorld world;
    Walker& walker = SceneObject::Create("walker").Add<Walker>();
    walker.SwitchState(&walker.counting);
    world.RunFrame();
    // The clone takes over the count of 101 but no running state: its own switch adds 100 without
    // an exit, and the next frame 1, making 202. The original gets 1000 on leaving and ends at
    // 1101.
    Walker& clone = SceneObject::Clone(walker);
    clone.SwitchState(&clone.counting);
    walker.SwitchState(nullptr);
    world.RunFrame();
    EXPECT_EQ(walker.count, 1101);
    EXPECT_EQ(clone.count, 101 + 100 + 1);
}

TEST(TagComponents, AreFoundByTheirTag) {
    using Development::GolfTagComponent, Development::Tag;
    TestWorld world;
    auto& first = SceneObject::Create("1").Add<GolfTagComponent>();
    auto& second = SceneObject::Create("2").Add<GolfTagComponent>();
    first.SetTagTypeValue(Tag::PromoCoins);
    second.SetTagTypeValue(Tag::PromoCoins);
    // A tag nobody carries gives zero rather than an error.
    EXPECT_EQ(GolfTagComponent::Count(Tag::PromoHeaderName), 0);
    EXPECT_THAT(GolfTagComponent::FindAll(Tag::PromoCoins), ElementsAre(&first, &second));
    first.Object().DestroyNow();
    EXPECT_EQ(GolfTagComponent::Count(Tag::PromoCoins), 1);
}

TEST(QueuePool, ReusesItsItemsAndForgetsTheDestroyed) {
    TestWorld world;
    SceneObject &parent = SceneObject::Create("parent"), &original = SceneObject::Create("item");
    original.SetLocalPosition({1, 2, 3});
    // Fills the parent with two clones in advance; the original itself does not become a child.
    QueuePool<TestEntity> pool(original.Add<TestEntity>(), &parent, 2);
    EXPECT_EQ(parent.ChildCount(), 2);
    TestEntity& first = pool.GetItemFromPool();
    EXPECT_TRUE(first.Object().IsActive());
    EXPECT_EQ(first.Object().LocalPosition(), Vector3(1, 2, 3));
    pool.GetItemFromPool();
    // Both prepared items are taken by now, so the pool makes a third.
    pool.GetItemFromPool();
    EXPECT_EQ(parent.ChildCount(), 3);

    first.Object().DestroyNow();
    // One taken item was destroyed behind the pool's back. It has to be dropped, which leaves two
    // of three, both inactive.
    pool.ReleaseAllItems();
    int items = 0, active = 0;
    pool.ForEach([&](TestEntity& item) { ++items, active += item.Object().IsActive(); });
    EXPECT_EQ(items, 2);
    EXPECT_EQ(active, 0);

    pool.GetItemFromPool();
    // Clears the waiting item only; the one just taken stays with the parent as its single child.
    pool.Clear();
    world.RunFrame();
    EXPECT_EQ(parent.ChildCount(), 1);
}

}  // namespace
