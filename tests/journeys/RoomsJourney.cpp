// Matches among friends: from an invitation to the results, with the server's people and with another person's game.
#include "config/player/PlayerData.h"
#include "engine/canvas/Button.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "journeys/SecondPhone.h"
#include "journeys/SignIn.h"
#include "net/GameStatus.h"
#include "social/friends/UIFriendItem.h"
#include "social/rooms/UIRoomPage.h"
#include "ui/screens/UIManager.h"

using golf::room_status_changed;

namespace {

FriendsChallenges& Rooms() {
    return *FriendsChallenges::Instance();
}
GameStatus& Game() {
    return *GameStatus::Instance();
}
bool IsUp(const std::string& screen) {
    return UIManager::Instance && UIManager::Instance->FindShown(screen);
}

class RoomsJourney : public testing::Test {
protected:
    void Start(bool doesCastInvite = false) {
        journey.Server().Run([&] { journey.Server().rooms.doesCastInvite = doesCastInvite; });
        journey.StartGame();
        ASSERT_NO_FATAL_FAILURE(SignIn(journey));
        journey.Tap("Friends");
        ASSERT_TRUE(journey.Play([] { return IsUp("UISocialPage"); }, 5));
        journey.Pass(1);
    }

    /// Taps the button of everybody in the list who is here.
    void ChallengeAll() {
        std::vector<std::string> asked;
        for (const Ref<UIFriendItem>& row : journey.Find("friendScroller")->Get<FriendsListAdapter>()->VisibleRows()) {
            if (!row->Friend() || !row->Friend()->StatusDetails.IsOnline || Rooms().RoomSeats().size() >= 6) continue;
            if (row->buttons->btChallenge->IsInteractable()) journey.Tap(row->buttons->btChallenge->Object());
            journey.Pass(0.2);
        }
    }
    /// Opens a room with the first friend, then asks the others.
    void OpenRoom() {
        journey.Tap(journey.Find("friendScroller")->Get<FriendsListAdapter>()->VisibleRows().at(0)->buttons->btChallenge->Object());
        ASSERT_TRUE(journey.Until([] { return IsUp("UIRoomPage") && Rooms().HasRoom(); }));
        journey.Pass(1);
        journey.Tap("tfChallenge");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIInviteFriendsPopup"); }, 5));
        journey.Pass(1);
        ChallengeAll();
        journey.Tap("btClose");
        ASSERT_TRUE(journey.Play([] { return Rooms().RoomOccupiedSeatsAmount() > 1; }, 10)) << "somebody comes";
        journey.Pass(1);
    }
    void PlayMatch() {
        journey.Tap("btPlayNow");
        ASSERT_TRUE(journey.Play([] { return Rooms().GetCurrentMatchStatus() == room_status_changed::waiting_to_start; }, 5));
        ASSERT_TRUE(journey.Play([] { return Game().IsPlayingMatches(); }, 60));
        ASSERT_TRUE(golfer.PlayUntil([] { return Game().CurrentGameState() == GameStateTypes::Reward; }));
        ASSERT_TRUE(journey.Play([] { return IsUp("UIRoomPage") && Rooms().GetLastMatchResults(); }, 10)) << "they are shown in the room";
    }

    Journey journey;
    Golfer golfer{journey};
};

TEST_F(RoomsJourney, FriendsPlayAgainAndAgain) {
    ASSERT_NO_FATAL_FAILURE(Start());
    ASSERT_NO_FATAL_FAILURE(OpenRoom());
    journey.TakePicture("room");
    ASSERT_NO_FATAL_FAILURE(PlayMatch());
    journey.Pass(2);
    journey.TakePicture("room_results");
    journey.ExpectWhatTheServerKnows();

    ASSERT_TRUE(journey.Play([&] { return journey.Sees("btPlayNow"); }, 200)) << "once all have finished";
    ASSERT_NO_FATAL_FAILURE(PlayMatch());
    journey.Pass(1);
    journey.Tap("BackButton");
    journey.Pass(1);
    journey.Tap("btYes");
    ASSERT_TRUE(journey.Play([] { return IsUp("UISocialPage") && Game().IsOffgame(); }, 10));
    EXPECT_FALSE(Rooms().HasRoom());
    journey.ExpectWhatTheServerKnows();
}

}  // namespace
