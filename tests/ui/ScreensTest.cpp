/*
 * Checks how the UIManager opens, closes, swaps and stacks screens, using small screen classes
 * with and without clips, whose layouts the fixture adds. Tests give orders, often in the middle
 * of a motion, let simulated time pass, and compare events and visibility with what was last asked
 * for. ExpectOrder then holds the canvas, the manager's list, the current page and the popup stack
 * against each other, and is valid only when all motion is over. The last test feeds random orders
 * to the manager and keeps its own simple model of the result.
 */
#include <map>

#include "engine/math/Random.h"
#include "ui/UiWorld.h"
#include "ui/popups/UIWaitingPopup.h"

// Screens with a show clip of 0.2 s and a hide clip of 0.1 s, and the same without any.
class PageA : public UIPage {};
class PageB : public UIPage {};
class PageC : public UIPage {};
class StillPage : public UIPage {};
class PopupA : public UIPopup {};
class PopupB : public UIPopup {};
class PopupC : public UIPopup {};
class StillPopup : public UIPopup {};
// Writes down the order in which it is filled and started, so that a test can see the message come
// first.
class Note : public UIFlyer {
public:
    void SetMessage() override { told += "message "; }
    void InvokeShowStart() override {
        told += "start";
        UIFlyer::InvokeShowStart();
    }
    std::string told;
};
/// Finds nothing to show as soon as it is there.
class ShyPopup : public UIPopup {
public:
    // The base goes first, so the popup is hidden from within the manager's own Show, before that
    // call has returned.
    void InvokeShowStart() override {
        UIPopup::InvokeShowStart();
        UIManager::Instance->Hide<ShyPopup>();
    }
};
/// Calls itself past the manager.
class RudePopup : public UIPopup {
public:
    using UIPopup::Hide;
    using UIPopup::Show;
};
// Fails at the very end of hiding, without reaching the base class, to show that the manager
// finishes the job regardless.
class ClumsyPopup : public UIPopup {
public:
    void InvokeHideEnd() override { throw std::runtime_error("it falls over its own feet"); }
};
// The layouts name these classes as strings, so each one is registered together with its base.
REGISTER(PageA, UIPage) {}
REGISTER(PageB, UIPage) {}
REGISTER(PageC, UIPage) {}
REGISTER(StillPage, UIPage) {}
REGISTER(PopupA, UIPopup) {}
REGISTER(PopupB, UIPopup) {}
REGISTER(PopupC, UIPopup) {}
REGISTER(StillPopup, UIPopup) {}
REGISTER(Note, UIFlyer) {}
REGISTER(ShyPopup, UIPopup) {}
REGISTER(RudePopup, UIPopup) {}
REGISTER(ClumsyPopup, UIPopup) {}

namespace {

class ScreensTest : public testing::Test, public Tracked {
protected:
    // The clips are loaded before the layouts that name them. Keys are pairs of time and value:
    // "comes" grows from half to full size in 0.2 s, "goes" shrinks back in 0.1 s.
    ScreensTest() {
        Assets::LoadText(R"(<clips>
            <AnimationClip name="comes"><tracks><track what="scale" keys="0 0.5, 0.2 1"/></tracks></AnimationClip>
            <AnimationClip name="goes"><tracks><track what="scale" keys="0 1, 0.1 0.5"/></tracks></AnimationClip></clips>)",
                         "test");
        for (const char* name : {"PageA", "PageB", "PageC", "PopupA", "PopupB", "PopupC", "ShyPopup", "ClumsyPopup"})
            world.AddLayout(name, Format(R"(<place type="{}" anchor="Fill" show="comes" hide="goes"/>)", name));
        for (const char* name : {"StillPage", "StillPopup", "Note", "RudePopup"})
            world.AddLayout(name, Format(R"(<place type="{}" anchor="Fill"/>)", name));
    }

    // Already true while a screen is still coming, but not for a page that waits for the old one
    // to leave.
    template <typename T>
    bool IsUp() {
        return screens.Get<T>()->IsShown();
    }

    /// No screen is stuck, doubled or dead: call it when all motion is over.
    void ExpectOrder() {
        // The children of the canvas in drawing order, without the inactive ones and those that
        // are no screens.
        std::vector<UIObject*> active;
        for (SceneObject* child : screens.CanvasForeground->Object().Children())
            if (UIObject* screen = child->Get<UIObject>(); screen && child->IsActive()) active.push_back(screen);

        std::vector<UIObject*> listed;
        for (const Ref<UIObject>& screen : screens.GetAllActiveObjects()) listed.push_back(screen.Get());
        EXPECT_EQ(active, listed) << "drawn in the order of the manager's list";
        EXPECT_TRUE(std::ranges::is_sorted(listed, {}, &UIObject::Offset));

        // Backgrounds and flyers are neither pages nor popups, so they take part only in the
        // checks of order and motion.
        std::vector<UIObject*> pages, popups;
        for (UIObject* screen : active) {
            EXPECT_FALSE(screen->IsAnimating()) << screen->ObjectName();
            EXPECT_FALSE(screen->IsHiding()) << screen->ObjectName();
            if (dynamic_cast<UIPage*>(screen)) pages.push_back(screen);
            if (dynamic_cast<UIPopup*>(screen)) popups.push_back(screen);
        }
        EXPECT_LE(pages.size(), 1u);
        // With no page on the canvas the manager must have no current page either.
        EXPECT_EQ(pages.empty() ? nullptr : pages.front(), screens.Pages().CurrentPage.Get());
        std::vector<UIObject*> stack;
        for (const Ref<UIObject>& popup : screens.Popups().GetAllActiveObjects()) stack.push_back(popup.Get());
        EXPECT_EQ(popups, stack);
    }

    UiWorld world;
    UIManager& screens = world.Screens();
};

TEST_F(ScreensTest, OneOpensAndClosesWithItsClips) {
    std::string steps;
    PopupA& popup = *screens.Get<PopupA>();
    // Get makes the screen but leaves it inactive until it is shown.
    EXPECT_FALSE(popup.Object().IsActive());
    popup.ShowStart.Do(this, [&](UIObject*) { steps += "ShowStart "; });
    popup.ShowEnd.Do(this, [&](UIObject*) { steps += "ShowEnd "; });
    popup.HideStart.Do(this, [&](UIObject*) { steps += "HideStart "; });
    // Handlers of HideEnd must run before the object is switched off; otherwise this records "too
    // late ".
    popup.HideEnd.Do(this, [&](UIObject* screen) { steps += screen->Object().IsActive() ? "HideEnd " : "too late "; });

    EXPECT_EQ(screens.Show<PopupA>(), &popup);
    EXPECT_EQ(steps, "ShowStart ");
    EXPECT_FALSE(screens.IsActiveInScene<PopupA>()) << "only at the end of the frame";
    world.RunFor(0.1);
    EXPECT_TRUE(screens.IsActiveInScene<PopupA>());
    // Halfway through the 0.2 s clip the scale has left 0.5 and not yet reached 1.
    EXPECT_GT(popup.Object().LocalScale().x, 0.5f);
    EXPECT_LT(popup.Object().LocalScale().x, 1);
    screens.HandleBackButton();
    EXPECT_TRUE(IsUp<PopupA>()) << "the back key waits until it has come";
    world.RunFor(0.15);
    EXPECT_EQ(steps, "ShowStart ShowEnd ");
    EXPECT_EQ(popup.Object().LocalScale().x, 1);

    screens.HandleBackButton();
    EXPECT_EQ(steps, "ShowStart ShowEnd HideStart ");
    world.RunFor(0.05);
    EXPECT_TRUE(screens.IsActiveInScene<PopupA>());
    world.RunFor(0.1);
    EXPECT_EQ(steps, "ShowStart ShowEnd HideStart HideEnd ");
    // One sound for each way: the back key that came too early made none.
    EXPECT_EQ(world.heard, "popup_in window_out");
    ExpectOrder();
}

TEST_F(ScreensTest, OnlyTheManagerOpensThem) {
    RudePopup& popup = *screens.Get<RudePopup>();
    // Caught by hand and not with EXPECT_THROW, because the message is checked too: it has to name
    // the screen and the right way to call.
    try {
        popup.Show();
        ADD_FAILURE() << "shown without approval";
    } catch (const ContractError& error) {
        EXPECT_NE(std::string(error.what()).find("Object RudePopup should be shown by calling UIManager.Instance.Show!!"),
                  std::string::npos);
    }
    // The manager's Show grants the approval and uses it up, so a direct call afterwards fails
    // again.
    screens.Show<RudePopup>();
    EXPECT_THROW(popup.Show(), ContractError) << "an approval is good for one time";
    EXPECT_THROW(popup.Hide(), ContractError);
}

TEST_F(ScreensTest, OneThatFailsGoesAllTheSame) {
    int faults = 0;
    Faults::Handle([&](const std::string&) { faults++; });
    // Twice, since the first failure must not leave anything behind that keeps the popup from
    // coming or going again. The count shows one report for each hiding.
    for (int time = 1; time <= 2; time++) {
        screens.Show<ClumsyPopup>();
        world.RunFor(0.3);
        EXPECT_TRUE(IsUp<ClumsyPopup>());
        screens.Hide<ClumsyPopup>();
        world.RunFor(0.3);
        EXPECT_FALSE(IsUp<ClumsyPopup>());
        EXPECT_EQ(faults, time);
        ExpectOrder();
    }
}

TEST_F(ScreensTest, PagesSwap) {
    std::string changes;
    screens.Pages().PageChanged.Do(this, [&](UIObject* page) { changes += page->ObjectName() + " "; });
    screens.Show<PageA>();
    world.RunFor(0.3);
    screens.Show<PageB>();
    EXPECT_FALSE(IsUp<PageB>()) << "the old page leaves first";
    // Covers 0.1 s for PageA to go and 0.2 s for PageB to come.
    world.RunFor(0.5);
    EXPECT_TRUE(IsUp<PageB>());
    ExpectOrder();

    // The back key returns to the page before, which counts as a change of page.
    screens.HandleBackButton();
    world.RunFor(0.5);
    EXPECT_TRUE(IsUp<PageA>());
    screens.Show<PageA>();
    world.RunFor(0.5);
    EXPECT_EQ(changes, "PageA PageB PageA ") << "the current page again is no change";

    screens.Show<StillPage>();
    world.RunFor(0.5);
    screens.Show<PageB>();
    // Checked without running a frame: StillPage has no hide clip to wait for, so PageB becomes
    // the current page within Show.
    EXPECT_EQ(changes, "PageA PageB PageA StillPage PageB ") << "without a clip the swap is done at once";
    world.RunFor(0.3);
    ExpectOrder();
}

// While one page makes way for another, the last wish counts.
TEST_F(ScreensTest, ASwapUnderWayTakesNewOrders) {
    // `page` is the page that must be current in the end; an empty name means none.
    struct Case {
        const char* what;
        std::function<void()> order;
        const char* page;
    };
    const Case cases[] = {
        {"a third page", [&] { screens.Show<PageC>(); }, "PageC"},
        {"the leaving page again", [&] { screens.Show<PageA>(); }, "PageA"},
        {"the coming page is closed", [&] { screens.Hide<PageB>(); }, ""},
        {"everything is closed", [&] { screens.HideAll<UIPage>(); }, ""},
        {"everything is closed, then a page", [&] { screens.HideAll<UIPage>(), screens.Show<PageC>(); }, "PageC"},
        {"the back key", [&] { screens.HandleBackButton(); }, "PageB"},
        {"the top page is closed", [&] { screens.HideTopPage(); }, "PageB"},
    };
    for (const Case& oneCase : cases) {
        SCOPED_TRACE(oneCase.what);
        // Clears what the case before left, so that each one starts from PageA alone.
        screens.HideAll<UIPage>();
        screens.Show<PageA>();
        world.RunFor(0.3);
        screens.Show<PageB>();
        // PageA needs 0.1 s to go, so after 0.05 s the order arrives while it is leaving and PageB
        // is still waiting.
        world.RunFor(0.05);
        oneCase.order();
        world.RunFor(0.6);
        UIObject* current = screens.Pages().CurrentPage.Get();
        EXPECT_EQ(current ? current->ObjectName() : "", oneCase.page);
        ExpectOrder();
    }
}

TEST_F(ScreensTest, PopupsStack) {
    screens.Show<PopupA>();
    screens.Show<StillPopup>();
    screens.Show<PopupC>();
    world.RunFor(0.3);
    // Popups shown one after the other get 131, 132 and 133.
    EXPECT_EQ(screens.Get<PopupA>()->Offset, 131);
    EXPECT_EQ(screens.Get<PopupC>()->Offset, 133);
    ExpectOrder();

    // StillPopup goes without a clip, and the rest are numbered anew from 130 at once, which
    // closes the gap.
    screens.Hide<StillPopup>();
    EXPECT_EQ(screens.Get<PopupA>()->Offset, 130);
    EXPECT_EQ(screens.Get<PopupC>()->Offset, 131);
    screens.Show<PopupA>();
    EXPECT_EQ(screens.Popups().CurrentPopup(), screens.Get<PopupC>()) << "one that is up stays where it is";

    screens.HandleBackButton();
    world.RunFor(0.3);
    EXPECT_TRUE(IsUp<PopupA>());
    EXPECT_FALSE(IsUp<PopupC>());

    screens.Show<PopupB>();
    // One frame only, so that PopupB is still in its show clip when everything is closed.
    world.RunFrame();
    int told = 0;
    screens.Popups().PopupShowed.Do(this, [&](UIObject*) { told++; });
    // Hiding all takes effect without waiting for clips. PopupA was below PopupB and must not be
    // announced as showing again on the way.
    screens.HideAll<UIPopup>();
    EXPECT_EQ(screens.Popups().ActivePopupsCount(), 0);
    EXPECT_FALSE(screens.IsActiveInScene<UIPopup>());
    EXPECT_EQ(told, 0);
    ExpectOrder();
}

TEST_F(ScreensTest, OneThatClosesItselfAtOnceIsGone) {
    // The hiding comes from inside this call, so the manager must not go on to list or animate a
    // popup that has already been told to go.
    screens.Show<ShyPopup>();
    world.RunFor(0.5);
    EXPECT_FALSE(IsUp<ShyPopup>());
    EXPECT_EQ(screens.Popups().ActivePopupsCount(), 0);
    ExpectOrder();
}

TEST_F(ScreensTest, OneThatIsWantedAgainWhileItGoesComesAgain) {
    screens.Show<PopupA>();
    world.RunFor(0.3);
    bool again = true;
    screens.Get<PopupA>()->HideEnd.Do(this, [&](UIObject*) {
        // Only the first HideEnd asks for it again. The handler stays attached, and without the
        // exchange the popup could not be closed below.
        if (std::exchange(again, false)) screens.Show<PopupA>();
    });
    screens.Hide<PopupA>();
    world.RunFor(0.5);
    EXPECT_TRUE(IsUp<PopupA>());
    ExpectOrder();
    screens.Hide<PopupA>();
    world.RunFor(0.5);
    EXPECT_FALSE(IsUp<PopupA>());
    ExpectOrder();
}

// A handler of HideStart may close the screen once more, or keep it.
TEST_F(ScreensTest, OneThatIsWantedWhileItBeginsToGoStays) {
    screens.Show<PopupA>();
    world.RunFor(0.3);
    // First the handler calls Hide from within Hide: this must neither start the hiding again nor
    // recurse, so HideStart is told once.
    int starts = 0;
    bool keep = false;
    screens.Get<PopupA>()->HideStart.Do(this, [&](UIObject*) {
        starts++;
        if (keep)
            screens.Show<PopupA>();
        else
            screens.Hide<PopupA>();
    });
    screens.Hide<PopupA>();
    world.RunFor(0.3);
    EXPECT_EQ(starts, 1);
    EXPECT_FALSE(IsUp<PopupA>());

    // Now the handler calls Show from within Hide. The later wish wins, even though the popup had
    // only just begun to come when it was told to go.
    keep = true;
    screens.Show<PopupA>();
    screens.Hide<PopupA>();
    world.RunFor(0.5);
    EXPECT_TRUE(IsUp<PopupA>());
    ExpectOrder();
}

TEST_F(ScreensTest, BackgroundsStayBelowAndSkipTheirClip) {
    screens.Show<PageA>();
    UISharedBackground& background = *screens.Get<UISharedBackground>();
    // Holds for the next Show only, which uses it up.
    background.SetSkipAnimation(true);
    screens.Show<UISharedBackground>();
    EXPECT_FALSE(background.IsAnimating());
    EXPECT_FALSE(background.SkipAnimation()) << "for one time";
    world.RunFor(0.3);
    // Shown after PageA and still the lowest child, so it is drawn behind the page.
    EXPECT_EQ(background.Object().SiblingIndex(), 0);
    screens.Show<UISharedBackground>();
    EXPECT_FALSE(background.IsAnimating()) << "it is up already";
    screens.Show<UIShared3DBackground>();
    screens.Hide<UISharedBackground>();
    // No time has passed: the background is switched off within Hide.
    EXPECT_FALSE(background.Object().IsActive());
    EXPECT_TRUE(IsUp<UIShared3DBackground>()) << "they are two";
    // It was really gone this time and the skipping is used up, so it comes with its clip.
    screens.Show<UISharedBackground>();
    EXPECT_TRUE(background.IsAnimating());
}

TEST_F(ScreensTest, FlyersAreFilledBeforeTheyShow) {
    screens.Show<Note>();
    // The text is in place before the start is told, so that handlers find a flyer that is already
    // filled.
    EXPECT_EQ(screens.Get<Note>()->told, "message start");
    EXPECT_EQ(screens.Get<Note>()->BaseOffset, OffsetType::Flyer);
    EXPECT_EQ(world.heard, "");
}

TEST_F(ScreensTest, TheBackKeyIsDeadWhileThePlayerWaits) {
    screens.Show<PopupA>();
    world.RunFor(0.3);
    screens.Show<UIWaitingPopup>();
    world.RunFor(0.5);
    // Closes neither the waiting popup nor the one below it.
    screens.HandleBackButton();
    world.RunFor(0.5);
    EXPECT_TRUE(IsUp<PopupA>());
    EXPECT_TRUE(IsUp<UIWaitingPopup>());
}

TEST_F(ScreensTest, OneTapIsTakenOnce) {
    // The first to ask in a frame uses up the input and others are refused until the next frame,
    // so one tap cannot set off two actions.
    EXPECT_TRUE(UIManager::IsInputValid());
    EXPECT_FALSE(UIManager::IsInputValid());
    world.RunFrame();
    EXPECT_TRUE(UIManager::IsInputValid());
}

// Whatever is asked for, in any order and in the middle of any motion: the last wish for each screen comes true, and nothing gets stuck.
TEST_F(ScreensTest, AnyOrderEndsWell) {
    using Call = void (*)(UIManager&);
    // Show and Hide are templates, so a screen picked at run time needs its calls ready as
    // function pointers.
    struct Screen {
        const char* name;
        Call show, hide;
    };
    const Screen pages[] = {
        {"PageA", [](UIManager& s) { s.Show<PageA>(); }, [](UIManager& s) { s.Hide<PageA>(); }},
        {"PageB", [](UIManager& s) { s.Show<PageB>(); }, [](UIManager& s) { s.Hide<PageB>(); }},
        {"StillPage", [](UIManager& s) { s.Show<StillPage>(); }, [](UIManager& s) { s.Hide<StillPage>(); }},
    };
    const Screen popups[] = {
        {"PopupA", [](UIManager& s) { s.Show<PopupA>(); }, [](UIManager& s) { s.Hide<PopupA>(); }},
        {"PopupB", [](UIManager& s) { s.Show<PopupB>(); }, [](UIManager& s) { s.Hide<PopupB>(); }},
        {"StillPopup", [](UIManager& s) { s.Show<StillPopup>(); }, [](UIManager& s) { s.Hide<StillPopup>(); }},
    };
    // The fixed seed gives the same orders on each run, so a failure can be repeated.
    Random random(7);
    // Stops at the first round that fails. The screens are not reset between rounds, so each one
    // starts from what the last one left.
    for (int round = 0; round < 300 && !HasFailure(); round++) {
        std::string orders;
        // The model of what should be up at the end. The page is taken over from the round before;
        // popups are entered once an order concerns them.
        std::map<std::string, bool> wanted;
        std::string page = screens.Pages().CurrentPage ? screens.Pages().CurrentPage->ObjectName() : "";
        // Whole leaves out its upper bound, as the indices into the three entries require, so this
        // gives 2 to 8 orders.
        for (int i = random.Whole(2, 9); i > 0; i--) {
            const Screen& one = random.Chance(0.5f) ? pages[random.Whole(0, 3)] : popups[random.Whole(0, 3)];
            const bool isPage = &one >= pages && &one < pages + 3;
            // About 8% of the orders close everything; of the rest 65% show and 35% hide, so
            // roughly 60% and 32% of all.
            if (random.Chance(0.08f)) {
                orders += "close all, ";
                screens.HideAll<UIPage>();
                screens.HideAll<UIPopup>();
                page.clear();
                for (const Screen& popup : popups) wanted[popup.name] = false;
            } else if (random.Chance(0.65f)) {
                orders += Format("show {}, ", one.name);
                one.show(screens);
                if (isPage)
                    page = one.name;
                else
                    wanted[one.name] = true;
            } else {
                orders += Format("hide {}, ", one.name);
                one.hide(screens);
                // Hiding a page that is not the last one wished for changes nothing in the model.
                if (isPage && page == one.name) page.clear();
                if (!isPage) wanted[one.name] = false;
            }
            // From 0 to 11 frames, so the next order may come in the same frame, within a clip or
            // after it.
            for (int frames = random.Whole(0, 12); frames > 0; frames--) world.RunFrame();
        }
        // Longer than a page's going and another's coming, 0.3 s together, so that ExpectOrder may
        // be called.
        world.RunFor(0.8);
        SCOPED_TRACE(orders);
        ExpectOrder();
        const Ref<UIObject>& current = screens.Pages().CurrentPage;
        EXPECT_EQ(current ? current->ObjectName() : "", page);
        // Looked up by name, because the type is not known at run time here.
        for (const auto& [name, isUp] : wanted) EXPECT_EQ(screens.FindShown(name) != nullptr, isUp) << name;
    }
}

}  // namespace
