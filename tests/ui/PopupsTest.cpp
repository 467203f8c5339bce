/*
 * Exercises the popups and the fader through a complete UiWorld: a test shows screens through the
 * UIManager, lets simulated time pass, taps named parts, and reads back texts, visibility and
 * recorded sounds. The fixture's helpers take the screen's type and look the screen up again on
 * each call. Motion takes time, so a check placed before Settle proves that something has not
 * happened yet, and one placed after it looks at the end state. The fader's tests reuse the
 * fixture but step time in fractions of a fade.
 */
#include "config/RoomsAbove.h"
#include "core/time/TimeManager.h"
#include "ui/ScreenLayouts.h"
#include "ui/UiWorld.h"
#include "ui/popups/UIBalloon.h"
#include "ui/popups/UIExtraPopup.h"
#include "ui/popups/UIFeedbackButtonsPopup.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/popups/UIFeedbackPopup.h"
#include "ui/popups/UIFlyersRequestsManager.h"
#include "ui/popups/UILoadingScreen.h"
#include "ui/popups/UINativeDialog.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIFader.h"

// Has no behaviour of its own; its layout is added by the flyer test, and the registration lets
// that layout name the class.
class TestFlyer : public UIFlyer {};
REGISTER(TestFlyer, UIFlyer) {}

namespace {

class PopupsTest : public testing::Test, public Tracked {
protected:
    // Searches the whole tree below the screen. The name goes along to Expect, so that a failure
    // tells which part was sought.
    template <typename T>
    SceneObject& Part(const std::string& name) {
        SceneObject* found = screens.Get<T>()->Object().FindDeep(name);
        Expect(found != nullptr, name);
        return *found;
    }
    // `template` is needed in the call because the type of the expression before it depends on T.
    template <typename T>
    std::string Says(const std::string& name) {
        return Part<T>(name).template GetInChildren<Text>(true)->GetText();
    }
    template <typename T>
    void TapOn(const std::string& name) {
        world.Tap(Part<T>(name));
    }
    template <typename T>
    bool IsUp() {
        return screens.Get<T>()->IsShown();
    }
    // Long enough for a popup to come or go. Leave it out where a test is about the time in
    // between.
    void Settle() { world.RunFor(0.5); }

    UiWorld world;
    // Must be declared after `world`, since members are initialised in the order of their
    // declaration.
    UIManager& screens = world.Screens();
};

// Failures are raised inside the call. The result, the layouts without a known class, is not
// looked at, so those are passed over.
TEST_F(PopupsTest, EveryLayoutResolves) {
    ScreenLayouts::ExpectAllResolve();
}

TEST_F(PopupsTest, AQuestionHasTwoAnswers) {
    using Question = UIFeedbackButtonsPopup;
    // Collects the callbacks in the order they run: "yes " from the button, "no " from the back
    // key, and "yes " from the back key once backIsYes is set.
    std::string answers;
    auto ask = [&](bool backIsYes, const std::string& title) {
        Question::SetupAndShow(
            "coming_soon_description", "menu_yes", "menu_no", [&] { answers += "yes "; }, [&] { answers += "no "; }, backIsYes, title);
    };
    ask(false, "menu_extra");
    // Tapped in the same frame as it is shown; a popup that is still coming takes no answer.
    TapOn<Question>("btYes");
    EXPECT_EQ(answers, "") << "it is still coming";
    Settle();
    EXPECT_EQ(Says<Question>("tfTitle"), "Extra");
    EXPECT_EQ(Says<Question>("btYes"), "Yes");
    // Both values are taken with a title, to compare with the popup without one and with the
    // titled one after it.
    const float below = Part<Question>("tfDescription").Position().y;
    const float height = RectPlace::Of(Part<Question>("Window")).Height();
    TapOn<Question>("btYes");
    Settle();
    EXPECT_FALSE(IsUp<Question>());

    ask(false, "");
    Settle();
    EXPECT_FALSE(Part<Question>("Header").IsActive());
    EXPECT_LT(RectPlace::Of(Part<Question>("Window")).Height(), height) << "the description moves into the title's room";
    screens.HandleBackButton();
    Settle();
    ask(true, "menu_extra");
    Settle();
    // Exactly equal, so a question without a title must not leave its shifted layout behind for
    // the next.
    EXPECT_EQ(Part<Question>("tfDescription").Position().y, below);
    screens.HandleBackButton();
    // There is no Settle before this check: the answer has to come with the key press, not when
    // the popup has gone.
    EXPECT_EQ(answers, "yes no yes ");
}

TEST_F(PopupsTest, TheSystemsDialoguesComeOneAfterTheOther) {
    std::string answers;
    auto answered = [&](const std::string& button) { answers += button + " "; };
    UINativeDialog::Present({"", "Leave?", {"Stay", "Quit"}, false}, answered);
    UINativeDialog::Present({"Sign in", "Come in!", {"Later"}, true}, answered);
    // Finds the answer by the text on the button. It settles first because the dialogue before has
    // to leave before the next one's buttons can be found.
    auto tapAnswer = [&](const std::string& text) {
        Settle();
        for (Button* button : screens.Get<UINativeDialog>()->Object().GetAllInChildren<Button>())
            if (button->GetInChildren<Text>()->GetText() == text) return world.Tap(button->Object());
        ADD_FAILURE() << "no answer " << text;
    };
    // The same as the first one and queued before that is answered; it must still get an answer of
    // its own.
    UINativeDialog::Present({"", "Leave?", {"Stay", "Quit"}, false}, answered);
    tapAnswer("Quit");
    tapAnswer("Later");
    Settle();
    // The third dialogue is answered by the back key, which counts as "Stay", the first of its
    // buttons.
    screens.HandleBackButton();
    Settle();
    EXPECT_EQ(answers, "Quit Later Stay ") << "the back key changes nothing";
    EXPECT_FALSE(IsUp<UINativeDialog>());
    EXPECT_FALSE(TimeManager::Instance()->MasterSource()->IsPaused());
}

TEST_F(PopupsTest, AnAnswerMayAskTheNextQuestion) {
    // The callback sets up the very popup that is just closing, so the new question must survive
    // the end of the old one.
    UIFeedbackButtonsPopup::SetupAndShow("menu_extra", "menu_yes", "menu_no",
                                         [] { UIFeedbackButtonsPopup::SetupAndShow("menu_practice", "menu_yes", "menu_no", {}); });
    Settle();
    TapOn<UIFeedbackButtonsPopup>("btYes");
    Settle();
    EXPECT_TRUE(IsUp<UIFeedbackButtonsPopup>());
    EXPECT_EQ(Says<UIFeedbackButtonsPopup>("tfDescription"), "Practice");
}

TEST_F(PopupsTest, AMessageLiesAboveOtherPopups) {
    UIFeedbackMessage& message = *screens.Get<UIFeedbackMessage>();
    message.Setup("feedback_error", true);
    screens.Show<UIFeedbackMessage>();
    screens.Show<UIExtraPopup>();
    Settle();
    // The list runs upwards by offset, so index 1 puts the message above the extra popup, although
    // that one was shown later.
    EXPECT_EQ(screens.GetAllActiveObjects().at(1), &message) << "below the fader only";
    EXPECT_EQ(Says<UIFeedbackMessage>("tfFeedback"), LocalizationManager::GetLocaleString("feedback_error"));
    // With false the text is taken as it stands, neither looked up nor stripped of its tags. It is
    // set while the message is up and must outlast hiding and showing again.
    message.Setup("a <b>name</b>", false);
    world.heard.clear();
    TapOn<UIFeedbackMessage>("btClose");
    EXPECT_EQ(world.heard, "click window_out");
    Settle();
    EXPECT_FALSE(IsUp<UIFeedbackMessage>());
    screens.Show<UIFeedbackMessage>();
    EXPECT_EQ(Says<UIFeedbackMessage>("tfFeedback"), "a <b>name</b>");
}

TEST_F(PopupsTest, InformationTellsWhenItHasGone) {
    std::string steps;
    UIFeedbackPopup& popup = *screens.Show<UIFeedbackPopup>();
    popup.Setup("coming_soon_title", "coming_soon_description", "menu_continue", [&] { steps += "callback "; });
    popup.HideEnd.Do(this, [&](UIObject*) { steps += "HideEnd "; });
    Settle();
    EXPECT_TRUE(screens.IsActiveInScene<UIFeedbackPopup>());
    EXPECT_FALSE(Part<UIFeedbackPopup>("btClose").IsActive());
    TapOn<UIFeedbackPopup>("btContinue");
    // Unlike the question, which answers at once, this popup holds its callback back until it has
    // gone, and runs it before the handlers of HideEnd.
    EXPECT_EQ(steps, "");
    Settle();
    EXPECT_EQ(steps, "callback HideEnd ");

    // The last two arguments bring the close button and leave out the show clip.
    popup.Setup("coming_soon_title", "coming_soon_description", "menu_continue", {}, true, false);
    screens.Show<UIFeedbackPopup>();
    EXPECT_FALSE(popup.IsAnimating());
    // Without a clip nothing would fade the popup in again, so showing has to reset the opacity
    // itself.
    EXPECT_EQ(popup.Get<CanvasGroup>()->Alpha(), 1) << "whatever its last hiding did to it";
    world.RunFrame();
    EXPECT_TRUE(screens.IsActiveInScene<UIFeedbackPopup>()) << "without its clip it is a screen like any other";
    TapOn<UIFeedbackPopup>("btClose");
    Settle();
    EXPECT_FALSE(IsUp<UIFeedbackPopup>());
}

TEST_F(PopupsTest, LoadingShowsHowFarItIs) {
    UILoadingScreen& loading = *screens.Show<UILoadingScreen>();
    struct Case {
        float progress;
        const char* text;
        bool bar;
    };
    // The number is cut, not rounded: 0.999 gives 99.9 and so "99%", which keeps "100%" for the
    // real end. Values outside 0 to 1 are clamped, and at 0 the bar is hidden.
    for (auto [progress, text, bar] : {Case{0, "0%", false}, Case{-1, "0%", false}, Case{0.999f, "99%", true}, Case{1.7f, "100%", true}}) {
        SCOPED_TRACE(progress);
        loading.LoadingUpdate(progress);
        EXPECT_EQ(Says<UILoadingScreen>("LoadingNumText"), text);
        EXPECT_EQ(Part<UILoadingScreen>("LoadingBar").IsActive(), bar);
    }
    screens.HandleBackButton();
    EXPECT_TRUE(IsUp<UILoadingScreen>());
    screens.Hide<UILoadingScreen>();
    Settle();
    // The last progress was 1.7, so a second showing must start afresh at 0% instead of at the old
    // 100%.
    screens.Show<UILoadingScreen>();
    EXPECT_EQ(loading.Get<CanvasGroup>()->Alpha(), 1);
    EXPECT_EQ(Says<UILoadingScreen>("LoadingNumText"), "0%");
    EXPECT_FALSE(Part<UILoadingScreen>("LoadingBar").IsActive());
    EXPECT_EQ(world.heard, "");
}

TEST_F(PopupsTest, WaitingShowsItsMessage) {
    // Reached through its interface, as callers outside the UI do. The message is shown literally,
    // so a caller translates it first.
    IWaitingPopup* waiting = RoomAbove<IWaitingPopup>();
    ASSERT_NE(waiting, nullptr);
    waiting->Show("One moment");
    Settle();
    EXPECT_EQ(Says<UIWaitingPopup>("tfFeedback"), "One moment");
    waiting->Hide();
    Settle();
    EXPECT_FALSE(IsUp<UIWaitingPopup>());
}

TEST_F(PopupsTest, BlockingKeepsTouchesOff) {
    screens.Show<UIExtraPopup>();
    Settle();
    screens.Show<UIInputBlockingPopup>();
    Settle();
    TapOn<UIExtraPopup>("btClose");
    screens.HandleBackButton();
    EXPECT_TRUE(IsUp<UIExtraPopup>());
    screens.Hide<UIInputBlockingPopup>();
    Settle();
    // The same tap as before now works, which proves that the first one failed because of the
    // blocking and not because of the button.
    TapOn<UIExtraPopup>("btClose");
    Settle();
    EXPECT_FALSE(IsUp<UIExtraPopup>());
}

TEST_F(PopupsTest, ABalloonGoesByItselfOrAtATap) {
    UIBalloon& balloon = *screens.Get<UIBalloon>();
    const Vector2 place{3, 4};
    balloon.Setup("friends_invite_whatsapp_install", place, 1);
    screens.Show<UIBalloon>();
    // The balloon is set to last 1 s: it is still up at 0.9 s and gone at 1.5 s.
    world.RunFor(0.9);
    EXPECT_TRUE(balloon.IsShown());
    EXPECT_NEAR(balloon.contentPanel->Object().Position().x, place.x, 0.01f);
    EXPECT_NEAR(balloon.contentPanel->Object().Position().y, place.y, 0.06f) << "it bobs by 5 units";
    world.RunFor(0.6);
    EXPECT_FALSE(balloon.IsShown());

    // With false at the end it outstays its 1 s, and a tap is needed to close it.
    balloon.Setup("friends_invite_whatsapp_install", place, 1, false);
    screens.Show<UIBalloon>();
    world.RunFor(3);
    EXPECT_TRUE(balloon.IsShown());
    world.Tap(balloon.contentPanel->Object());
    Settle();
    EXPECT_FALSE(balloon.IsShown());
}

// Lets a test switch between being in a match and outside one.
class Match final : public Tracked, public IMatchState {
public:
    bool IsOffgame() const override { return isOffgame; }
    bool isOffgame = true;
};

TEST_F(PopupsTest, FlyersFlyOnlyInAMatch) {
    world.AddLayout("TestFlyer", R"(<place type="TestFlyer" anchor="Fill"/>)");
    UIFlyersRequestsManager& flyers = *UIFlyersRequestsManager::Instance();
    // Three states are tried: no match state at all, one that is off game, and one in game. The
    // first two give null.
    EXPECT_EQ(flyers.RequestInGameFlyerShow<TestFlyer>(), nullptr) << "there is no match yet";
    Match match;
    ServeRoomsBelow<IMatchState>(&match);
    EXPECT_EQ(flyers.RequestInGameFlyerShow<TestFlyer>(), nullptr);
    match.isOffgame = false;
    ASSERT_NE(flyers.RequestInGameFlyerShow<TestFlyer>(), nullptr);
    EXPECT_TRUE(IsUp<TestFlyer>());
    flyers.RequestInGameFlyerHide<TestFlyer>();
    // The layout names no clips, so the flyer is gone without any time passing.
    EXPECT_FALSE(IsUp<TestFlyer>());
}

TEST_F(PopupsTest, Pictures) {
    world.Show(R"(<homeView/>)");
    // Runs 0.4 s in four frames so that the popup has come, takes the picture, then hides all
    // popups so that the next picture starts without them.
    const auto capture = [&](const std::string& name) {
        for (int i = 0; i < 4; i++) world.RunFrame(0.1);
        world.Capture("popups/" + name);
        screens.HideAll<UIPopup>();
    };
    screens.Show<UIExtraPopup>();
    capture("extra");
    screens.Show<UIComingSoonPopup>();
    capture("comingSoon");
    screens.Get<UIFeedbackMessage>()->Setup("feedback_error", true);
    screens.Show<UIFeedbackMessage>();
    capture("message");
    screens.Show<UIFeedbackPopup>()->Setup("coming_soon_title", "coming_soon_description", "menu_continue", {}, true);
    capture("information");
    UIFeedbackButtonsPopup::SetupAndShow("feedback_error", "menu_yes", "menu_no", {}, {}, false, "menu_extra");
    capture("question");
    UIFeedbackButtonsPopup::SetupAndShow("feedback_error", "menu_yes", "menu_no", {});
    capture("questionWithoutTitle");
    RoomAbove<IWaitingPopup>()->Show(LocalizationManager::GetLocaleString("feedback_please_wait"));
    capture("waiting");
    screens.Show<UILoadingScreen>()->LoadingUpdate(0.42f);
    capture("loading");
    screens.Get<UIBalloon>()->Setup("friends_invite_whatsapp_install", {3.2f, 5});
    screens.Show<UIBalloon>();
    capture("balloon");
}

// The fader

class FaderTest : public PopupsTest {
protected:
    // The tolerance of 0.02 allows for the length of a frame. Touches are blocked above 0.4, so a
    // cover of 0.3 lets them through and one of 0.5 holds them. `isThere` is asked separately
    // because a cover may be active at opacity 0.
    void ExpectCover(float opacity, bool isThere) {
        EXPECT_NEAR(fader.Alpha(), opacity, 0.02f);
        EXPECT_EQ(fader.fadeGo->Object().IsActive(), isThere);
        EXPECT_EQ(fader.fadeGo->blocksTouches, opacity > 0.4f);
    }
    UIFader& fader = *screens.Fader;
};

TEST_F(FaderTest, CoversAndReveals) {
    ExpectCover(0, false);
    fader.FadeIn(1);
    world.RunFor(0.3);
    ExpectCover(0.3f, true);
    // With the time scale at 0 the fade still gets from 0.3 to 1, so it runs on unscaled time. The
    // scale is set back before the next fades.
    FrameTime::SetScale(0);
    world.RunFor(0.8);
    FrameTime::SetScale(1);
    ExpectCover(1, true);
    fader.FadeOut(1);
    world.RunFor(0.5);
    ExpectCover(0.5f, true);
    // Waits 0.5 s at the present 0.5, then covers the remaining half in half of the 2 s, hence the
    // 1.05 s below.
    fader.FadeIn(2, Color::white, 0.5f, -1);  // only half of the way is left
    world.RunFor(0.5);
    ExpectCover(0.5f, true);
    world.RunFor(1.05);
    ExpectCover(1, true);
    fader.ClearFade();
    world.RunFor(0.25);
    ExpectCover(0, false);
    fader.FadeOut(0);
    world.RunFrame();
    // A fade out of no length leaves the cover active though invisible, unlike ClearFade.
    ExpectCover(0, true);
}

TEST_F(FaderTest, TurnsRoundOnlyWhatWasDone) {
    // Nothing was faded to black before, so this must not start a fade.
    fader.FadeToTransparent(1);
    ExpectCover(0, false);
    fader.FadeToBlack(0);
    ExpectCover(1, true);
    fader.FadeToTransparent(0.2f);
    world.RunFor(0.25);
    ExpectCover(0, false);

    std::string steps;
    // The three times add up to 0.5 s. At 0.35 s the cover is full and the callback has not run,
    // by 0.45 s it has run with the flag given last, and at 0.75 s the cover is gone.
    fader.FadeInAndOut(
        0.1f, 0.2f, 0.2f, [&](bool scored) { steps += scored ? "scored " : "missed "; }, true);
    world.RunFor(0.35);
    EXPECT_EQ(steps, "");
    ExpectCover(1, true);
    world.RunFor(0.1);
    EXPECT_EQ(steps, "scored ");
    world.RunFor(0.3);
    ExpectCover(0, false);
}

}  // namespace
