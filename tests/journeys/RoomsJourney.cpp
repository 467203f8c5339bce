// Matches among friends: from an invitation to the results, with the server's people and with another person's game.
#include "config/player/PlayerData.h"
#include "content/CourseContent.h"
#include "engine/canvas/Button.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "journeys/SecondPhone.h"
#include "journeys/SignIn.h"
#include "net/GameStatus.h"
#include "protocol/Message.h"
#include "server/FriendInRoom.h"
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

void LeaveRoom(Journey& journey) {
    journey.Tap("BackButton");
    journey.Pass(1);
    journey.Tap("btNo");  // not to stay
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
        journey.Tap(*journey.Find("UIInviteFriendsPopup")->FindDeep("btClose"));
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
    journey.Tap("BtPlayRush");
    journey.Pass(1);
    ASSERT_NO_FATAL_FAILURE(PlayMatch());
    EXPECT_EQ(Game().SelectedGameplayType, GameplayTypes::rush);
    journey.Pass(1);
    journey.TakePicture("room_results_rush");
    LeaveRoom(journey);
    ASSERT_TRUE(journey.Play([] { return IsUp("UISocialPage") && Game().IsOffgame(); }, 10));
    EXPECT_FALSE(Rooms().HasRoom());
    journey.ExpectWhatTheServerKnows();
}

TEST_F(RoomsJourney, TheLandComesWhileTheyWait) {
    constexpr int desert = 2, dunes = 3;  // a land that doesn't come with the game, and its first tier
    ASSERT_NO_FATAL_FAILURE(Start());
    ASSERT_NO_FATAL_FAILURE(OpenRoom());
    ASSERT_FALSE(CourseContent::AreDownloaded(desert));
    journey.Tap("btScrollRight");
    ASSERT_TRUE(journey.Play([] { return Rooms().GetCurrentTierInfo().tierId == dunes; }, 5));
    journey.Pass(1);
    journey.Tap("btPlayNow");
    ASSERT_TRUE(journey.Play([] { return Game().IsPlayingMatches(); }, 60));
    EXPECT_EQ(Match::Instance()->EnvironmentId, desert);
    EXPECT_TRUE(Match::Instance()->ThePlayer->CurrentHole());
    journey.Pass(4);
    journey.TakePicture("room_in_desert");
}

// What may come between, with a friend whose game is played by hand

class RoomWayOut : public RoomsJourney {
protected:
    RoomWayOut() {
        Start();
        berta = std::make_unique<FriendInRoom>(journey.Server(), "17", "Berta Wood");
        journey.EachFrame = [this] { berta->Tick(journey.Server().Now()); };
        journey.Tap("Home");
        journey.Pass(3);
    }
    ~RoomWayOut() override { journey.EachFrame = {}; }  // a test that failed takes a picture, when she is gone

    bool IsInvited() const { return journey.Sees("FriendChallange"); }
    void Accept() {
        ASSERT_TRUE(journey.Play([&] { return IsInvited(); }, 10));
        journey.Pass(0.6);
        journey.Tap("btAccept");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIRoomPage") && Rooms().HasRoom(); }, 20));
        journey.Pass(1);
    }
    void ComeToBerta() {
        berta->Open();
        berta->Invite(Me());
        ASSERT_NO_FATAL_FAILURE(Accept());
        ASSERT_TRUE(journey.Play([] { return Rooms().RoomOccupiedSeatsAmount() == 2 && !Rooms().PlayerIsHost(); }, 5));
    }
    void LetBertaCome() {
        Rooms().ChallengeFriendsOnline({berta->Name()});
        ASSERT_TRUE(journey.Play([&] { return berta->Count(golf::req::room_invite_request) > 0; }, 5));
        berta->Come();
        ASSERT_TRUE(journey.Play([] { return Rooms().RoomOccupiedSeatsAmount() == 2; }, 5));
        journey.Pass(1);
    }
    void StartMatch() {
        journey.Pass(1);
        journey.Tap("btClassic");
        ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
        journey.Pass(1);
        journey.Tap("TierLogo");
        ASSERT_TRUE(journey.Play([] { return Game().IsPlayingMatches(); }, 60));
    }
    void ExpectMayPlay() {
        EXPECT_TRUE(journey.Play([&] { return journey.Sees("btPlayNow") || (IsUp("UIMain") && journey.Sees("btClassic")); }, 20));
    }
    static std::string Me() { return PlayerData::Instance()->Id(); }

    std::unique_ptr<FriendInRoom> berta;
};

TEST_F(RoomWayOut, TheHostLeaves) {
    ASSERT_NO_FATAL_FAILURE(ComeToBerta());
    EXPECT_FALSE(journey.Sees("btPlayNow")) << "she begins";
    berta->Leave();
    ASSERT_TRUE(journey.Play([] { return Rooms().PlayerIsHost() && Rooms().RoomOccupiedSeatsAmount() == 1; }, 5));
    EXPECT_TRUE(journey.Play([&] { return journey.Sees("ChallengeHostChanged"); }, 5));
    journey.TakePicture("room_host_left");
    UIManager::Instance->HandleBackButton();
    EXPECT_TRUE(journey.Play([&] { return !journey.Sees("ChallengeHostChanged"); }, 1)) << "the back key sends it away";
    EXPECT_FALSE(journey.Sees("UIFeedbackButtonsPopup")) << "and nobody asks whether to leave";
    Rooms().Challenge({berta->Name()});
    ASSERT_TRUE(journey.Play([&] { return berta->Count(golf::req::room_invite_request) > 0; }, 5));
    berta->Come();
    ExpectMayPlay();
}

TEST_F(RoomWayOut, AFriendDeclinesWhileOthersAreInvited) {
    Rooms().ChallengeFriendsOnline({berta->Name()});
    ASSERT_TRUE(journey.Play([&] { return berta->Count(golf::req::room_invite_request) > 0; }, 5));
    journey.Pass(2);
    journey.Tap("tfChallenge");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIInviteFriendsPopup"); }, 5));
    berta->Answer(Rooms().RoomId(), false);
    ASSERT_TRUE(journey.Play([] { return Rooms().RoomSeats().size() == 1; }, 5));
    journey.Pass(10);
    UIManager::Instance->HandleBackButton();
    journey.Pass(1);
    EXPECT_TRUE(journey.Sees("ChallengeHostChanged")) << "behind the popup nobody could read it";
    EXPECT_TRUE(journey.Play([&] { return !journey.Sees("ChallengeHostChanged"); }, 6));
}

TEST_F(RoomWayOut, AGuestsLinkDies) {
    ASSERT_NO_FATAL_FAILURE(LetBertaCome());
    journey.Tap("btPlayNow");
    ASSERT_TRUE(journey.Play([] { return Rooms().IsHostAndWaitingForMatch(); }, 5));
    berta->Cut();
    ASSERT_TRUE(journey.Play([&] { return IsUp("UIFeedbackMessage"); }, 20)) << "nobody else plays";
    ExpectMayPlay();
    EXPECT_TRUE(journey.Play([] { return Rooms().RoomOccupiedSeatsAmount() == 1; }, 60)) << "her seat isn't kept for ever";
    EXPECT_FALSE(journey.Sees("btPlayNow"));
}

TEST_F(RoomWayOut, TheServerForgetsTheMatch) {
    ASSERT_NO_FATAL_FAILURE(LetBertaCome());
    journey.Tap("btPlayNow");
    ASSERT_TRUE(journey.Play([&] { return berta->Is(room_status_changed::waiting_to_start); }, 5));
    berta->AnswerStart(true);
    ASSERT_TRUE(journey.Play([] { return Game().IsPlayingMatches(); }, 60));
    journey.Pass(6);
    journey.EachFrame = {};
    journey.StopServer();
    journey.StartServer();
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("UINetworkPopup"); })) << "the player hears of it";
    journey.Pass(0.5);
    journey.Tap("btRetry");
    EXPECT_TRUE(journey.Until([&] { return IsUp("UIMain") && !Rooms().HasRoom(); }));
    ExpectMayPlay();
}

TEST_F(RoomWayOut, EverybodyDeclines) {
    ASSERT_NO_FATAL_FAILURE(LetBertaCome());
    journey.Tap("btPlayNow");
    ASSERT_TRUE(journey.Play([&] { return berta->Is(room_status_changed::waiting_to_start); }, 5));
    EXPECT_FALSE(journey.Sees("btPlayNow"));
    berta->AnswerStart(false);
    ASSERT_TRUE(journey.Play([&] { return IsUp("UIFeedbackMessage"); }, 20));
    journey.Pass(4);
    ExpectMayPlay();
}

TEST_F(RoomWayOut, ThePlayerDeclines) {
    ASSERT_NO_FATAL_FAILURE(ComeToBerta());
    berta->AskForMatch();
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("ChallengeMatchStart"); }, 5));
    journey.Pass(1);
    journey.Tap("btQuit");
    EXPECT_FALSE(journey.Play([] { return IsUp("UIFeedbackMessage"); }, 4)) << "he knows that he has no time";
    EXPECT_TRUE(IsUp("UIRoomPage"));
    EXPECT_TRUE(berta->Is(room_status_changed::init));
}

TEST_F(RoomWayOut, AnInvitationIsThereBeforeThePlayersOwnRoom) {
    berta->Open();
    berta->Invite(Me());
    ASSERT_TRUE(journey.Play([&] { return IsInvited(); }, 10));
    Rooms().ChallengeFriendsOnline({});
    ASSERT_TRUE(journey.Play([] { return Rooms().HasRoom(); }, 5));
    journey.Pass(0.1);
    EXPECT_TRUE(journey.Read("TfUserName").ends_with("You will leave your room"));
}

TEST_F(RoomWayOut, AnInvitationComesDuringAMatch) {
    ASSERT_NO_FATAL_FAILURE(StartMatch());
    berta->Open();
    berta->Invite(Me());
    ASSERT_TRUE(journey.Play([&] { return IsInvited(); }, 10));
    journey.Pass(0.6);
    journey.TakePicture("room_invitation_in_match");
    ASSERT_TRUE(journey.Play([&] { return !IsInvited(); }, 10)) << "it doesn't stay in the way";
    Game().QuitGame(false, false);
    ASSERT_NO_FATAL_FAILURE(Accept());
    EXPECT_TRUE(journey.Play([&] { return berta->Room()->joined_users.size() == 2; }, 5));
}

TEST_F(RoomWayOut, AnInvitationIsAcceptedDuringAMatch) {
    ASSERT_NO_FATAL_FAILURE(StartMatch());
    berta->Open();
    berta->Invite(Me());
    ASSERT_NO_FATAL_FAILURE(Accept());
    EXPECT_TRUE(Game().IsOffgame());
    EXPECT_TRUE(journey.Play([&] { return berta->Room()->joined_users.size() == 2; }, 5));
}

TEST_F(RoomWayOut, AnInvitationComesDuringALuckyShot) {
    journey.Tap("btLuckyShot");
    ASSERT_TRUE(journey.Play([] { return IsUp("UILuckyShotInGamePage"); }, 60));
    berta->Open();
    berta->Invite(Me());
    for (int i = 0; i < 100; i++) {
        journey.Pass(0.1);
        ASSERT_FALSE(IsInvited());
    }
    Game().QuitGame(false, false);
    ASSERT_NO_FATAL_FAILURE(Accept());
}

/// Two private rooms: nobody hears who sits where, but whoever sits here has no challenge left.
TEST_F(RoomWayOut, BothChallengeEachOther) {
    Rooms().ChallengeFriendsOnline({berta->Name()});
    ASSERT_TRUE(journey.Play([] { return Rooms().HasRoom(); }, 5));
    Rooms().ChangeAccessibility(true);
    berta->Open();
    berta->Invite(Me());
    berta->Change([](room_status_changed& wish) { wish.accessibility = room_status_changed::private_room; });
    ASSERT_TRUE(journey.Play([&] { return IsInvited(); }, 10));
    berta->Come();
    ASSERT_TRUE(journey.Play([] { return Rooms().RoomOccupiedSeatsAmount() == 2; }, 5));
    EXPECT_TRUE(journey.Play([&] { return !IsInvited(); }, 5));
}

TEST_F(RoomWayOut, ThePlayerLeavesBeforeThereIsARoom) {
    journey.Server().Script(golf::req::room_create, [&](Client& client, const golf::req& request) {
        journey.Server().Later(3, [&, request] { journey.Server().AnswerAsUsual(client, request); });
    });
    Rooms().ChallengeFriendsOnline({berta->Name()});
    journey.Pass(1);
    LeaveRoom(journey);
    journey.Pass(5);
    EXPECT_FALSE(Rooms().HasRoom());
    EXPECT_EQ(berta->Count(golf::req::room_invite_request), 0);
}

TEST_F(RoomWayOut, TheRoomIsFull) {
    berta->Open();
    berta->InviteCast(journey.Server());
    const auto bertasRoom = [&] { return FriendsManager::Instance()->GetFriend(berta->Name())->StatusDetails.roomDetails; };
    ASSERT_TRUE(journey.Play([&] { return bertasRoom().has_value(); }, 20)) << "the list says that she is in one";
    Rooms().TryToJoinIntoFriendRoom(*FriendsManager::Instance()->GetFriend(berta->Name()));
    ASSERT_TRUE(journey.Play([&] { return IsUp("UIFeedbackMessage"); }, 5));
    EXPECT_FALSE(Rooms().HasRoom());
    EXPECT_FALSE(journey.Sees("UIInputBlockingPopup"));
    ExpectMayPlay();
}

// With another person's game

struct Person {
    explicit Person(Journey& journey) : journey(journey) {}

    void Accept() {
        ASSERT_TRUE(journey.Until([&] { return journey.Sees("FriendChallange"); }));
        journey.Pass(0.7);
        journey.Tap("btAccept");
        ASSERT_TRUE(journey.Until([] { return IsUp("UIRoomPage") && Rooms().RoomOccupiedSeatsAmount() == 2; }));
    }
    void Say(const std::string& face) {
        journey.Pass(1);
        journey.Tap("btShowChat");
        journey.Pass(1);
        journey.Tap(face);
    }
    bool HearsOther() const {
        return std::ranges::any_of(Rooms().GetChatMessages(), [](const auto& line) { return line.userId != PlayerData::Instance()->Id(); });
    }
    void StartAsHost() {
        ASSERT_TRUE(journey.Until([&] { return journey.Sees("btPlayNow"); }));
        journey.Pass(0.5);
        journey.Tap("btPlayNow");
    }
    void PlayMatch() {
        ASSERT_TRUE(journey.Until([&] { return journey.Sees("ChallengeMatchStart"); }));
        ASSERT_TRUE(journey.Until([] { return Game().IsPlayingMatches(); }));
        EXPECT_EQ(Match::Instance()->GetPlayers().size(), 1u) << "nobody but those two";
        ASSERT_TRUE(golfer.PlayUntil([] { return Game().CurrentGameState() == GameStateTypes::Reward; }));
        ASSERT_TRUE(journey.Until([] { return Rooms().GetLastMatchResults() && Rooms().GetLastMatchResults()->Ranks.size() == 2; }));
    }

    Journey& journey;
    Golfer golfer{journey};
};

/// On the other phone: a guest first, then the host.
void PlayWithTheFirst() {
    Journey journey(SecondPhone::TheServers());
    journey.StartGame();
    ASSERT_NO_FATAL_FAILURE(SignIn(journey));
    Person guest(journey);
    ASSERT_NO_FATAL_FAILURE(guest.Accept());
    EXPECT_FALSE(Rooms().PlayerIsHost());
    ASSERT_TRUE(journey.Until([&] { return guest.HearsOther(); }));
    guest.Say("face2");
    ASSERT_NO_FATAL_FAILURE(guest.PlayMatch());
    ASSERT_TRUE(journey.Until([] { return Rooms().PlayerIsHost(); })) << "the host has gone";
    Rooms().Challenge({SecondPhone::Note()});
    ASSERT_TRUE(journey.Until([] { return Rooms().RoomOccupiedSeatsAmount() == 2; }));
    ASSERT_NO_FATAL_FAILURE(guest.StartAsHost());
    ASSERT_TRUE(journey.Until([] { return Game().IsPlayingMatches(); }));
    journey.Pass(2);
}

TEST(RoomOfTwo, IsLedByOneAndThenByTheOther) {
    if (SecondPhone::IsThis()) return PlayWithTheFirst();
    Journey journey;
    journey.Server().Run([&] { journey.Server().rooms.doesCastInvite = false; });
    journey.StartGame();
    ASSERT_NO_FATAL_FAILURE(SignIn(journey));
    const size_t alone = FriendsManager::Instance()->Friends().AllFriends().size();
    SecondPhone other(journey, PlayerData::Instance()->Id());
    ASSERT_TRUE(journey.Until([&] { return FriendsManager::Instance()->Friends().AllFriends().size() > alone; }));
    const std::string friendId = FriendsManager::Instance()->Friends().AllFriends().front()->CoreDetails.Id;

    Person host(journey);
    Rooms().ChallengeFriendsOnline({friendId});
    ASSERT_TRUE(journey.Until([] { return Rooms().RoomOccupiedSeatsAmount() == 2; }));
    host.Say("face1");
    ASSERT_TRUE(journey.Until([&] { return host.HearsOther(); }));
    journey.Pass(0.5);
    journey.TakePicture("room_of_two");
    ASSERT_NO_FATAL_FAILURE(host.StartAsHost());
    ASSERT_NO_FATAL_FAILURE(host.PlayMatch());
    journey.Pass(1);
    journey.TakePicture("room_of_two_results");

    LeaveRoom(journey);
    ASSERT_NO_FATAL_FAILURE(host.Accept());
    EXPECT_FALSE(Rooms().PlayerIsHost());
    ASSERT_TRUE(journey.Until([] { return Game().IsPlayingMatches(); }));
    ASSERT_TRUE(journey.Until([&] { return other.IsDone(); }));
    EXPECT_TRUE(other.HasPassed());
}

}  // namespace
