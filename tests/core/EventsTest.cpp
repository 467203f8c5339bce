#include <gmock/gmock.h>

#include "TestWorld.h"
#include "core/events/CallbackEvents.h"
#include "core/events/ChainedAction.h"
#include "core/events/EventDispatcher.h"
#include "core/events/Signal.h"
#include "core/utils/DoubleExtensions.h"
#include "engine/data/Log.h"

using testing::ElementsAre;
using Names = std::vector<std::string>;

namespace {
Names called;
}

/// Writes down who was called, and may change the signal meanwhile.
class SignalListener final : public Component {
public:
    std::function<void()> then;
    void Hear() {
        called.push_back(Object().name);
        if (then) then();
    }
    void HearNumber(int number) { called.push_back(Object().name + std::to_string(number)); }
};
REGISTER(SignalListener) {
    METHODS(Hear, HearNumber);
}

namespace {

using KDT::Core::Signal;

class Signals : public testing::Test {
protected:
    Signals() {
        called.clear();
        for (const char* name : {"A", "B", "C"}) {
            SceneObject& object = SceneObject::Create(name);
            listeners.push_back(&object.Add<SignalListener>());
            signal.AddTarget(object, "Hear");
        }
    }
    SceneObject& Object(int index) { return listeners[index]->Object(); }
    Names Invoke() {
        called.clear();
        signal.Invoke();
        return called;
    }
    TestWorld world;
    Signal signal = Signal::CreateVoid();
    std::vector<Ref<SignalListener>> listeners;
};

TEST_F(Signals, CallInOrderAndSkipTheDestroyed) {
    signal.AddTarget(Object(0), "NoSuchMethod");
    EXPECT_THAT(Invoke(), ElementsAre("A", "B", "C"));
    Object(1).DestroyNow();
    EXPECT_THAT(Invoke(), ElementsAre("A", "C"));
    signal.RemoveTarget(Object(0), "Hear");
    EXPECT_THAT(Invoke(), ElementsAre("C"));

    called.clear();
    signal.AddTarget(Object(2), "HearNumber");
    signal.Invoke(7.0);
    EXPECT_THAT(called, ElementsAre("C", "C7"));
}

TEST_F(Signals, ApplyChangesOfAHandlerAfterwards) {
    listeners[1]->then = [this] {
        signal.RemoveTarget(Object(0));
        signal.RemoveTarget(Object(2));
        signal.RemoveTarget(Object(2), "Hear");  // twice: B must not go in its place
        signal.AddTarget(Object(0), "Hear");
        listeners[1]->then = nullptr;
    };
    EXPECT_THAT(Invoke(), ElementsAre("A", "B", "C"));
    EXPECT_THAT(Invoke(), ElementsAre("B", "A"));
}

TEST_F(Signals, MayBeInvokedByTheirHandlers) {
    listeners[0]->then = [this] {
        listeners[0]->then = nullptr;
        signal.RemoveAllTargets();
        signal.Invoke();
    };
    EXPECT_THAT(Invoke(), ElementsAre("A", "A", "B", "C", "B", "C"));
    EXPECT_THAT(Invoke(), ElementsAre());
}

TEST(EventDispatcher, KeepsOneCallbackForEachSubscriber) {
    Corvalen::Core::EventDispatcher<std::string, int> dispatcher;
    std::vector<int> heard;
    int subscriber = 0;
    auto hear = [&](int factor) { return [&heard, factor](const std::string&, int value) { heard.push_back(value * factor); }; };
    dispatcher.AddSubscriber("x", hear(1), &subscriber);
    dispatcher.AddSubscriber("x", hear(10), &subscriber);
    auto lone = dispatcher.AddSubscriber("x", hear(100));
    dispatcher.Publish("x", 2);
    dispatcher.Publish("y", 2);
    EXPECT_THAT(heard, ElementsAre(20, 200));

    dispatcher.RemoveSubscriber("x", lone);
    dispatcher.Publish("x", 3);
    EXPECT_THAT(heard, ElementsAre(20, 200, 30));
}

TEST(EventDispatcher, GoesOnAfterAFailureAndWithinACallback) {
    Corvalen::Core::EventDispatcher<std::string, int> dispatcher;
    LogCapture log;
    std::vector<int> heard;
    dispatcher.AddSubscriber("x", [&](const std::string&, int value) {
        if (value < 3) dispatcher.Publish("x", value + 1);
    });
    dispatcher.AddSubscriber("x", [](const std::string&, int) { throw std::runtime_error("broken"); });
    dispatcher.AddSubscriber("x", [&](const std::string&, int value) { heard.push_back(value); });
    dispatcher.Publish("x", 1);
    EXPECT_THAT(heard, ElementsAre(3, 2, 1));
    EXPECT_EQ(log.Count(LogLevel::Error), 3);
    EXPECT_TRUE(log.Contains("broken"));
}

TEST(EventDispatcher, HandsOverAnEmptyValueForNoArguments) {
    auto& global = Corvalen::Core::EventDispatcher<>::GlobalInstance();
    std::vector<std::any> heard;
    global.AddSubscriber("x", [&](const std::string&, const std::vector<std::any>& args) { heard = args; });
    global.Publish("x");
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_FALSE(heard[0].has_value());
    global.RemoveAllSubscribers();
}

using namespace Orv_ServicesUtils;

TEST(ChainedActions, HandTheirResultsOn) {
    struct Later final : ChainedAction {
        void RunAction(GenericParameters parameters, Callback callback) override {
            parameters.AddParameter("steps", parameters.TryGetParamterValue("steps", 0) + 1);
            if (aborts) RequestAbort();
            finish = [=] { SafeCall(callback, parameters); };
        }
        bool aborts = false;
        std::function<void()> finish;
    };
    for (bool aborts : {false, true}) {
        SCOPED_TRACE(aborts);
        auto first = std::make_shared<Later>();
        first->aborts = aborts;
        int custom = 0, ended = 0, steps = 0;
        {
            ChainedActionExecutor chain;
            chain.Execute({}, [&](GenericParameters) { ADD_FAILURE() << "an empty chain called back"; });
            chain.Add(first);
            chain.Add(nullptr);
            chain.Add(std::make_shared<CustomChainedAction>([&](GenericParameters) { ++custom; }));
            chain.Execute({}, [&](GenericParameters result) {
                ++ended;
                steps = result.TryGetParamterValue("steps", 0);
            });
        }  // the running step keeps the rest of the chain
        EXPECT_EQ(ended, 0);
        std::exchange(first->finish, {})();
        EXPECT_EQ(ended, 1);
        EXPECT_EQ(steps, 1);
        EXPECT_EQ(custom, aborts ? 0 : 1);
    }
}

TEST(GenericParameters, FallBackToTheDefault) {
    GenericParameters bag;
    bag.AddParameter("", 1);
    bag.AddParameter("text", "yes");
    EXPECT_EQ(bag.TryGetParamterValue("", 5), 5);
    EXPECT_EQ(bag.TryGetParamterValue("text", ""), "yes");
    EXPECT_EQ(bag.TryGetParamterValue("text", 3), 3);
    GenericParameters copy = bag.GetParametersClone();
    copy.AddParameter("text", "no");
    bag.UpdateParameters(copy);
    EXPECT_EQ(bag.TryGetParamterValue("text", ""), "no");
}

TEST(CallbackEvents, RunWhatCallbacksAddAndSurviveAFailure) {
    CallbackEvents events;
    Names ran;
    events.AddEvent(nullptr);
    events.AddEvent([&] {
        ran.push_back("first");
        events.AddEvent([&] { ran.push_back("added"); });
        throw std::runtime_error("broken");
    });
    events.AddEvent([&] { ran.push_back("second"); });
    EXPECT_THROW(events.TryInvokeEvents(), std::runtime_error);
    events.TryInvokeEvents();
    EXPECT_THAT(ran, ElementsAre("first", "second", "added"));
}

TEST(DoubleExtensions, IsEvenMeansWithoutAFraction) {
    for (double even : {3.0, -4.0, 0.0}) EXPECT_TRUE(DoubleExtensions::IsEven(even)) << even;
    for (double odd : {2.5, 1e-300}) EXPECT_FALSE(DoubleExtensions::IsEven(odd)) << odd;
}

}  // namespace
