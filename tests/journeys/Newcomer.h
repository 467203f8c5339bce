#pragma once

#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "flow/tutorial/TimedBoxTutorial.h"
#include "flow/tutorial/TutorialManager.h"
#include "journeys/Golfer.h"
#include "net/GameStatus.h"
#include "rewards/boxes/BoxesManager.h"
#include "ui/screens/UIManager.h"

/// For journeys of somebody who has never seen the game.
class Newcomer : public testing::Test {
protected:
    explicit Newcomer(Journey::Player player = Journey::Player::New) : journey(Game::Show::Nothing, player) {}

    static bool IsUp(const std::string& screen) { return UIManager::Instance && UIManager::Instance->FindShown(screen); }
    static bool IsIn(GameStateTypes state) { return GameStatus::Instance() && GameStatus::Instance()->CurrentGameState() == state; }
    static TutorialManager& Tutorial() { return *TutorialManager::Instance(); }
    static void TouchAnywhere() { Input::Tap(Screen::Size() * 0.5f); }

    // The chapters, each from where the last one ends
    void PlayPracticeHole() {
        ASSERT_TRUE(journey.Until([] { return IsIn(GameStateTypes::PlayingTutorial); }));
        ASSERT_TRUE(journey.Play([&] { return journey.Sees("handAnimation"); }, 20));
        journey.Pass(1);
        journey.TakePicture("tutorial_hand");
        ASSERT_TRUE(golfer.PlayUntil([&] { return journey.Sees("tfTapToContinue"); }, 200));
        journey.TakePicture("tutorial_holed");
        TouchAnywhere();
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMatchmaking"); }, 10));
    }
    void PlayFirstMatch() {
        ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->IsPlayingMatches(); }, 40));
        ASSERT_TRUE(golfer.PlayUntil([] { return IsIn(GameStateTypes::Reward); }));
        EXPECT_TRUE(BoxesManager::Instance()->GetTutorialTimedBox() != nullptr);
    }
    void GoHome() {
        ASSERT_TRUE(journey.Play([] { return Tutorial().IsInStep(TimedBoxTutorial::RewardToMain); }, 60));
        journey.Pass(1);
        journey.TakePicture("tutorial_reward");
        journey.Tap("BtBack");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }, 20));
    }
    void OpenFirstBox() {
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMain") && Tutorial().IsInStep(TimedBoxTutorial::OnBoxInMain); }, 20));
        journey.Pass(2);
        journey.TakePicture("tutorial_box");
        journey.Tap("slot0");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIUnlockBoxPopup"); }, 5));
        journey.Pass(1);
        journey.TakePicture("tutorial_unlock");
        journey.Tap("btUnlock");
        ASSERT_TRUE(journey.Play([] { return Tutorial().IsInStep(TimedBoxTutorial::OnBoxReady); }, 30));
        journey.Pass(1);
        journey.Tap("slot0");
        ASSERT_TRUE(journey.Play([&] { return journey.Sees("tapToOpen"); }, 10));
        TouchAnywhere();
        ASSERT_TRUE(journey.Play([] { return !Tutorial().IsInTutorial(); }, 20));
        journey.Pass(2);
        journey.TakePicture("tutorial_opened");
    }

    Journey journey;
    Golfer golfer{journey};
};
