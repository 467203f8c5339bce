/*
 * Checks what references, clones and events do when the objects behind them are destroyed, copied
 * or switched off. Holder carries fields that a clone must redirect, keep or leave empty, and it
 * can be referred to both as itself and through the plain struct Named. The event test uses a
 * listener of its own, which changes the event and destroys another listener while a call is under
 * way. Each test starts with a TestWorld, before it creates objects.
 */
#include <gmock/gmock.h>

#include <map>

#include "TestWorld.h"

namespace {

struct Named {
    virtual ~Named() = default;
    int number = 0;
};

class Holder : public Component, public Named {
public:
    Ref<Holder> friendInside;
    Ref<Named> asInterface;
    Ref<SceneObject> outside;
    std::vector<Ref<SceneObject>> list;
    std::map<std::string, Ref<Holder>> table;
    // Left empty in a clone: the test puts one number into the source's cache and expects none in
    // the copy's.
    NotCloned<std::vector<int>> cache;
    Event<int> Changed;
    int value = 0;

    void OnChanged(int amount) { value += amount; }
};

}  // namespace

TEST(References, AreEmptyOnceTheObjectIsGone) {
    TestWorld test;
    Ref<Holder> holder = &SceneObject::Create("a").Add<Holder>();
    Ref<Named> seenAsInterface = holder;
    Ref<SceneObject> object = &holder->Object();
    holder->friendInside = holder;  // pointing at itself keeps nothing alive
    object->DestroyNow();
    // Destroying the object empties all three at once, whether they refer to the component, its
    // interface or the object itself.
    EXPECT_FALSE(holder || seenAsInterface || object);
    EXPECT_EQ(holder, nullptr);
    // Access through an emptied reference throws instead of reaching into the destroyed component.
    EXPECT_THROW(holder->value = 1, ContractError);
}

TEST(References, OfACloneStayInsideTheCopy) {
    TestWorld test;
    SceneObject& other = SceneObject::Create("other");
    SceneObject& source = SceneObject::Create("source");
    SceneObject& child = SceneObject::Create("child", &source);
    Holder& first = source.Add<Holder>();
    Holder& second = child.Add<Holder>();
    first.friendInside = &second;
    first.asInterface = &second;
    // `other` isn't below `source`, so the copy must go on pointing at the same object, while
    // references to `child` have to move to the copied child.
    first.outside = &other;
    first.list = {&child, &other};
    first.table["second"] = &second;
    first.value = 7;
    second.number = 3;
    first.cache->push_back(1);
    first.Changed.Add(&second, &Holder::OnChanged);

    // Cloning a component copies its whole object with the children, and returns the counterpart
    // of that component.
    Holder& copy = SceneObject::Clone(first);
    SceneObject* copiedChild = copy.Object().Child(0);
    EXPECT_EQ(copy.ObjectName(), "source");
    EXPECT_EQ(copy.friendInside.Get(), copiedChild->Get<Holder>());
    EXPECT_EQ(copy.asInterface.Get(), copiedChild->Get<Named>());
    EXPECT_EQ(copy.asInterface->number, 3);
    EXPECT_EQ(copy.outside.Get(), &other);
    EXPECT_THAT(copy.list, testing::ElementsAre(Ref<SceneObject>(copiedChild), Ref<SceneObject>(&other)));
    EXPECT_EQ(copy.table["second"].Get(), copiedChild->Get<Holder>());
    EXPECT_EQ(copy.value, 7);
    EXPECT_TRUE(copy.cache->empty());
    EXPECT_TRUE(copy.Changed.IsEmpty());
    EXPECT_EQ(first.friendInside.Get(), &second);
}

TEST(Events, CallOverASnapshotAndSkipTheDead) {
    TestWorld test;
    struct Listener : Component {
        Event<int>* event = nullptr;
        Ref<SceneObject> victim;
        std::vector<int> heard;
        void Hear(int value) { heard.push_back(value); }
        void HearOnce(int value) {
            heard.push_back(value);
            event->Remove(this, &Listener::HearOnce);
            event->Add(this, &Listener::Hear);
            // This destroys the other listener in the middle of Raise(1), before its turn. The
            // handler just added isn't called for 1 either, so `heard` is 1 and then 2.
            if (victim) victim->DestroyNow();
        }
    };
    Event<int> event;
    Listener& a = SceneObject::Create("a").Add<Listener>();
    Ref<Listener> doomed = &SceneObject::Create("b").Add<Listener>();
    a.event = &event;
    a.victim = &doomed->Object();
    event.Add(&a, &Listener::HearOnce);
    event.Add(doomed.Get(), &Listener::Hear);
    event.Raise(1);
    event.Raise(2);
    EXPECT_THAT(a.heard, testing::ElementsAre(1, 2));

    event.Clear();
    a.heard.clear();
    event.Add(&a, &Listener::Hear);
    event.Add(&a, &Listener::Hear);
    event.Raise(3);
    // Takes away one of the two equal entries, so 4 is heard once after 3 was heard twice.
    event.Remove(&a, &Listener::Hear);
    event.Raise(4);
    // One entry is still there from before, yet 5 is heard a single time: Once doesn't add a
    // second one beside it.
    event.Once(&a, &Listener::Hear);
    event.Raise(5);
    EXPECT_THAT(a.heard, testing::ElementsAre(3, 3, 4, 5));

    a.heard.clear();
    event.WhileActive(&a, &Listener::Hear);
    event.Raise(6);
    a.Object().SetActive(false);
    EXPECT_TRUE(event.IsEmpty());
    a.Object().SetActive(true);
    event.Raise(7);
    EXPECT_THAT(a.heard, testing::ElementsAre(6)) << "it ended when the component was switched off";
}
