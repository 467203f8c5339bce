#include <gmock/gmock.h>

#include "TestWorld.h"
#include "engine/objects/Layout.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> calls;

std::vector<std::string> TakeCalls() {
    return std::exchange(calls, {});
}

/// Notes each of its calls, and does one thing inside one of them.
class Noting : public Component {
public:
    std::string doIn;
    std::function<void(Noting&)> action;

    void OnWake() override { Note("wake"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnFixedStep() override { Note("step"); }
    void OnFrame() override { Note("frame"); }
    void OnLateFrame() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }

private:
    void Note(const std::string& call) {
        calls.push_back(ObjectName() + " " + call);
        if (call == doIn && action) action(*this);
    }
};

Noting& MakeNoting(const std::string& name, SceneObject* parent = nullptr) {
    return SceneObject::Create(name, parent).Add<Noting>();
}

class BrokenSystem final : public System {
public:
    void OnInput() override { throw std::runtime_error("broken"); }
    void OnPhysics(float) override { throw std::runtime_error("broken"); }
};

class Life : public testing::Test {
protected:
    void SetUp() override { calls.clear(); }
    TestWorld test;
};

}  // namespace

TEST_F(Life, CallsComeInTheirOrder) {
    SceneObject& object = MakeNoting("a").Object();
    EXPECT_THAT(TakeCalls(), ElementsAre("a wake", "a enable"));
    test.RunFrame(0.02);
    EXPECT_THAT(TakeCalls(), ElementsAre("a start", "a step", "a frame", "a late"));
    object.Destroy();
    EXPECT_THAT(TakeCalls(), IsEmpty());
    test.RunFrame(0.001);
    EXPECT_THAT(TakeCalls(), ElementsAre("a frame", "a late", "a disable", "a destroy"));
}

TEST_F(Life, ASystemThatFailsStopsNobodyElse) {
    int faults = 0;
    Faults::Handle([&](const std::string&) { faults++; });
    test.world.Get<BrokenSystem>();
    MakeNoting("a");
    TakeCalls();
    test.RunFrame(0.02);
    EXPECT_EQ(faults, 2);
    EXPECT_THAT(TakeCalls(), ElementsAre("a start", "a step", "a frame", "a late"));
}

TEST_F(Life, AnInactiveObjectWakesWhenItsAncestorsAreActive) {
    SceneObject& outer = SceneObject::Create("outer");
    outer.SetActive(false);
    Noting& inner = MakeNoting("inner", &outer);
    EXPECT_THAT(TakeCalls(), IsEmpty());
    EXPECT_EQ(test.world.FindFirst<Noting>(), nullptr);
    EXPECT_EQ(test.world.FindFirst<Noting>(true), &inner);

    inner.SetEnabled(false);
    outer.SetActive(true);
    EXPECT_THAT(TakeCalls(), ElementsAre("inner wake"));
    inner.SetEnabled(true);
    EXPECT_THAT(TakeCalls(), ElementsAre("inner enable"));
}

TEST_F(Life, AComponentMayEndItselfOrItsParentInAnyOfItsCalls) {
    for (std::string call : {"wake", "enable", "start", "step", "frame", "late", "disable", "destroy"}) {
        for (bool atOnce : {false, true}) {
            SCOPED_TRACE(call + (atOnce ? " at once" : ""));
            SceneObject& parent = SceneObject::Create("parent");
            parent.SetActive(false);
            Noting& noting = MakeNoting("a", &parent);
            noting.doIn = call;
            noting.action = [atOnce](Noting& self) {
                SceneObject* above = self.Object().Parent();
                if (atOnce)
                    above->DestroyNow();
                else
                    above->Destroy();
            };
            Ref<Noting> ref = &noting;
            parent.SetActive(true);
            test.RunFrame(0.02);
            if (ref) ref->Object().DestroyNow();
            test.RunFrame(0.02);
            EXPECT_FALSE(ref);
            EXPECT_EQ(std::ranges::count(calls, "a destroy"), 1);
            calls.clear();
        }
    }
}

TEST_F(Life, AComponentMayEndItselfAloneInAnyOfItsCalls) {
    for (std::string call : {"wake", "enable", "start", "step", "frame", "late", "disable", "destroy"}) {
        SCOPED_TRACE(call);
        SceneObject& object = SceneObject::Create("a");
        object.SetActive(false);
        Ref<Noting> ended = &object.Add<Noting>();
        ended->doIn = call;
        ended->action = [](Noting& self) { SceneObject::RemoveNow(self); };
        Ref<Noting> next = &object.Add<Noting>();
        object.SetActive(true);
        test.RunFrame(0.02);
        EXPECT_TRUE(next->IsActiveAndEnabled());
        object.DestroyNow();
        EXPECT_EQ(std::ranges::count(calls, "a destroy"), 2);
        calls.clear();
    }
}

TEST_F(Life, SwitchingOffInTheOwnWakeKeepsSiblingsFromStarting) {
    SceneObject& object = SceneObject::Create("a");
    object.SetActive(false);
    Noting& first = object.Add<Noting>();
    first.doIn = "wake";
    first.action = [](Noting& self) { self.Object().SetActive(false); };
    object.Add<Noting>();
    object.SetActive(true);
    test.RunFrame(0.02);
    EXPECT_THAT(calls, ElementsAre("a wake"));
}

TEST_F(Life, ADisableStepMayMoveChildrenAway) {
    SceneObject& pool = SceneObject::Create("pool");
    SceneObject& list = SceneObject::Create("list");
    Noting& owner = list.Add<Noting>();
    Ref<Noting> row = &MakeNoting("row", &list);
    owner.doIn = "disable";
    owner.action = [&](Noting&) { row->Object().SetParent(&pool); };
    list.DestroyNow();
    ASSERT_TRUE(row);
    EXPECT_TRUE(row->IsActiveAndEnabled());
}

TEST_F(Life, DestructionGoesFromTheDeepestAndLast) {
    SceneObject& root = MakeNoting("root").Object();
    SceneObject& first = MakeNoting("first", &root).Object();
    MakeNoting("deep", &first);
    MakeNoting("last", &root);
    TakeCalls();
    root.DestroyNow();
    std::erase_if(calls, [](const std::string& call) { return call.ends_with("disable"); });
    EXPECT_THAT(calls, ElementsAre("last destroy", "deep destroy", "first destroy", "root destroy"));
}

TEST_F(Life, AllOfASceneWakeBeforeAnyStartsAndFindEachOther) {
    struct Finder {
        static void Find(Noting&) { calls.push_back(World::Current().Find("second") ? "found" : "missing"); }
    };
    Ref<SceneObject> layout = Layout::Parse("<scene><object name='first'/><object name='second'/></scene>", "test");
    Noting& first = layout->Child(0)->Add<Noting>();
    first.doIn = "wake";
    first.action = Finder::Find;
    layout->Child(1)->Add<Noting>();
    Scenes::AddSource(layout.Get(), [&](const std::string& name) { return name == "course" ? layout : nullptr; });

    Ref<SceneObject> kept = &SceneObject::Create("kept"), old = &SceneObject::Create("old");
    kept->KeepAcrossScenes();
    Scenes::Loading loading = Scenes::Load("course");
    EXPECT_FALSE(loading.IsDone());
    test.RunFrame(0.02);
    EXPECT_TRUE(loading.IsDone());
    EXPECT_TRUE(kept);
    EXPECT_FALSE(old);
    EXPECT_THAT(calls, ElementsAre("first wake", "found", "first enable", "second wake", "second enable", "first start", "second start",
                                   "first step", "second step", "first frame", "second frame", "first late", "second late"));
    layout->DestroyNow();
}

TEST_F(Life, AnObjectMayUnloadItsOwnSceneWhileItEnds) {
    struct Unloader {
        static void Unload(Noting&) { Scenes::Unload("course"); }
    };
    Ref<SceneObject> layout = Layout::Parse("<scene><object name='first'/><object name='second'/></scene>", "test");
    Scenes::AddSource(layout.Get(), [&](const std::string& name) { return name == "course" ? layout : nullptr; });
    Scenes::LoadNow("course", Scenes::Mode::Additive);
    Noting& first = World::Current().Find("first")->Add<Noting>();
    first.doIn = "destroy";
    first.action = Unloader::Unload;
    first.Object().DestroyNow();
    test.RunFrame(0.02);
    EXPECT_FALSE(World::Current().Find("second"));
    layout->DestroyNow();
}

TEST_F(Life, PauseIsToldOnlyWhenItHappened) {
    struct Telling : Component {
        void OnPause(bool paused) override { calls.push_back(paused ? "paused" : "resumed"); }
    };
    SceneObject::Create("a").Add<Telling>();
    test.world.SetPaused(false);
    test.world.SetPaused(true);
    test.world.SetPaused(true);
    test.world.SetPaused(false);
    EXPECT_THAT(calls, ElementsAre("paused", "resumed"));
}

TEST_F(Life, PlacesFollowTheParent) {
    SceneObject& parent = SceneObject::Create("parent");
    SceneObject& child = SceneObject::Create("child", &parent);
    child.SetLocalPosition({0, 0, 2});
    parent.SetPosition({1, 0, 0});
    parent.SetEulerAngles({0, 90, 0});
    parent.SetLocalScale({2, 2, 2});
    EXPECT_LT(Vector3::Distance(child.Position(), {5, 0, 0}), 1e-5f);
    child.SetParent(nullptr, Keep::World);
    EXPECT_LT(Vector3::Distance(child.LocalPosition(), {5, 0, 0}), 1e-5f);
    EXPECT_LT(Vector3::Distance(child.LocalScale(), {2, 2, 2}), 1e-5f);
    child.SetParent(&parent, Keep::Local);
    EXPECT_LT(Vector3::Distance(child.LocalPosition(), {5, 0, 0}), 1e-5f);
}
