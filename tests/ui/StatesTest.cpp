#include "ui/UiWorld.h"
#include "ui/states/AppStateManager.h"
#include "ui/states/UIAppStateShower.h"

using namespace StateManager;

namespace {

class StatesTest : public testing::Test, public Tracked {
protected:
    StatesTest() {
        states.MajorStateChanged.Do(this, [&](State before, State now) { heard += Name(before) + ">" + Name(now) + " "; });
        states.MinorStateChanged.Do(this, [&](Step before, Step now) { heard += before.value_or("-") + ">" + now.value_or("-") + " "; });
    }
    std::string Heard() { return std::exchange(heard, {}); }

    UiWorld world;
    AppStateManager& states = *AppStateManager::Instance();
    std::string heard;
};

TEST_F(StatesTest, TheChronicleOnlyGrows) {
    EXPECT_EQ(states.CurrentMajor(), State::Application_Loading);
    EXPECT_FALSE(states.HasPreviousMajorState());
    EXPECT_EQ(states.GetPreviousStep(), StepDescription());

    states.ChangeState(State::MainPage).ChangeState(State::Shop).ChangeState(State::Shop);
    EXPECT_EQ(Heard(), "Application_Loading>MainPage MainPage>Shop ");
    states.Back();
    states.Back();
    EXPECT_EQ(Heard(), "Shop>MainPage MainPage>Shop ");
    states.ChangeState(State::Shop, "ChatPanel");
    states.ChangeMinorState("ChatPanel");
    EXPECT_EQ(Heard(), "->ChatPanel ");
    EXPECT_TRUE(states.WasInStep(State::Shop, {}));
    states.Back();
    states.Back();
    EXPECT_EQ(Heard(), "ChatPanel>- ->ChatPanel ");
    EXPECT_EQ(states.StringDump(2), "MainPage: *; --> Shop: * > ChatPanel > * > ChatPanel");
    EXPECT_EQ(states.GetPreviousStep(4), (StepDescription{State::MainPage, {}}));
    EXPECT_EQ(states.GetPreviousStep(99), StepDescription());
}

TEST_F(StatesTest, AnOverridingStateStandsAbove) {
    states.ChangeState(State::In_Game, "CanShoot");
    Heard();
    states.SetOverridingState(State::In_Game, "PausePopup");
    states.ChangeMinorState("BallShot");
    states.RemoveOverridingState();
    EXPECT_EQ(Heard(), "CanShoot>PausePopup PausePopup>BallShot ");

    states.SetOverridingState(State::Lucky_Shot, "LuckyShotPopup");
    EXPECT_EQ(&states.GetMajorStateAt(0), &states.GetState());
    EXPECT_EQ(states.GetPreviousMajorState()->MajorState(), State::In_Game);
    states.Back(true, false, false);
    EXPECT_TRUE(states.IsInMajorState(State::Lucky_Shot)) << "one step, and it may not leave";
    states.Back(true, false, true);
    EXPECT_EQ(Heard(), "In_Game>Lucky_Shot Lucky_Shot>In_Game ");
    EXPECT_THROW(states.GetMajorStateAt(5), ContractError);
}

TEST_F(StatesTest, PlacesToReturnTo) {
    states.ChangeState(State::MainPage, "InfoStatsPopup");
    states.OpenParenthesis("shopping");
    states.ChangeState(State::Shop);
    states.OpenParenthesis();
    states.ChangeState(State::Tier_Page);
    states.CloseParenthesis("shopping");
    EXPECT_TRUE(states.IsInStep(State::MainPage, "InfoStatsPopup"));
    Heard();
    states.CloseParenthesis();
    EXPECT_EQ(Heard(), "") << "none is left";
}

TEST_F(StatesTest, ReadsStatesFromText) {
    EXPECT_EQ(AppState("MainPage").MinorState(), Step());
    EXPECT_EQ(AppState("MainPage|CanShoot|Aiming").MinorState(), Step("CanShoot"));
    for (const char* bad : {"", "Nowhere", "|CanShoot"}) EXPECT_THROW(AppState{bad}, ContractError) << bad;
}

TEST_F(StatesTest, TheNoticeFollows) {
    states.ShowStateNotice();
    UIAppStateShower& notice = *UIManager::Instance->Get<UIAppStateShower>();
    states.ChangeState(State::Shop, "ChatPanel");
    EXPECT_EQ(notice.tfMajor->GetText() + " " + notice.tfMinor->GetText(), "Shop ChatPanel");
    EXPECT_FALSE(notice.extraBox->IsActive());
    states.AddExtraState(ExtraState::None);
    EXPECT_EQ(notice.tfExtra->GetText(), "None");
    states.RemoveExtraState(ExtraState::None);
    EXPECT_FALSE(notice.extraBox->IsActive());
    states.HideStateNotice();
    EXPECT_FALSE(notice.IsShown());
}

}  // namespace
