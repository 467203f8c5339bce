// Two games on one server, with two people or with one.
#include "config/player/PlayerData.h"
#include "engine/device/SocialNetwork.h"
#include "journeys/SecondPhone.h"
#include "journeys/SignIn.h"
#include "journeys/TextFaults.h"
#include "social/gifts/UIGiftItem.h"
#include "social/gifts/UIGiftPopup.h"
#include "social/rooms/FriendsChallenges.h"
#include "ui/screens/UIManager.h"

namespace {

const std::string& Me() {
    return PlayerData::Instance()->Id();
}
uint64_t Coins() {
    return PlayerData::Instance()->CurrenciesData->SoftCurrency;
}

/// A name is any text, and changes nothing else on a screen.
constexpr const char* oddName = "<size=300>$n1 $ رنا</b>";

/// Somebody with a friend in the other game.
struct Person {
    Journey& journey;

    void OpenInbox() {
        journey.Tap("Friends");
        journey.Pass(1);
        journey.Tap("inboxTab");
        journey.Pass(1);
    }
    /// The friend's row in the inbox; null while there is none.
    UIGiftItem* RowOf(const std::string& friendId) const {
        const SceneObject* list = journey.Find("inboxScroller");
        if (!list) return nullptr;
        for (const Ref<UIGiftItem>& row : list->Get<GiftsListAdapter>()->VisibleRows())
            if (row->Shown().giftData.CoreDetails.Id == friendId) return row.Get();
        return nullptr;
    }
    /// Accepts, returns or fulfils it; coins that come with it are the player's.
    void Answer(const std::string& friendId) {
        ASSERT_TRUE(journey.Until([&] { return RowOf(friendId) && !journey.Sees("UIInputBlockingPopup"); }));
        journey.Pass(0.5);
        const uint64_t before = Coins(), gift = RowOf(friendId)->Shown().giftData.Amount;
        journey.Tap(RowOf(friendId)->btAccept->Object());
        EXPECT_TRUE(journey.Until([&] { return Coins() == before + gift && !journey.Sees("UIInputBlockingPopup"); }));
    }
};

/// On the other phone: asks everybody for coins, gets some from the first person, and thanks.
void AskForPresent() {
    Journey journey(SecondPhone::TheServers());
    journey.StartGame();
    Services::Script<SocialNetworkStandIn>().token = std::string("practice:7:secret:") + oddName;
    ASSERT_NO_FATAL_FAILURE(SignIn(journey));
    const std::string other = SecondPhone::Note();
    ASSERT_TRUE(FriendsManager::Instance()->GetFriend(other));
    EXPECT_TRUE(FriendsManager::Instance()->GetFriend(other)->StatusDetails.IsOnline);
    Person person{journey};
    person.OpenInbox();
    journey.Tap("btRequestGifts");
    journey.Pass(1);
    journey.Tap("btRequest");
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("btInvite"); })) << "everybody has been asked";
    journey.Pass(1);
    journey.Tap("btClose");
    journey.Pass(1);
    person.Answer(other);
    journey.Pass(3);
}

/// On the other phone: the same person as in the first game.
void SignInAsTheSame() {
    Journey journey(SecondPhone::TheServers());
    journey.StartGame();
    Services::Script<SocialNetworkStandIn>().token = SecondPhone::Note();
    ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && journey.Sees("UIMain"); }));
    journey.Pass(1);
    journey.Tap("Friends");
    journey.Pass(1);
    journey.Tap("btLogin");
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("UIFeedbackButtonsPopup"); })) << "this device has an account of its own";
    journey.Pass(1);
    journey.Tap("btYes");
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("UIFeedbackPopup"); }));
    journey.Pass(1);
    journey.Tap("btContinue");
    const std::string account = Me();
    const uint64_t session = PlayerData::Instance()->SessionId;
    journey.Pass(13);  // longer than a game waits before it connects anew
    EXPECT_EQ(Me(), account);
    EXPECT_EQ(PlayerData::Instance()->SessionId, session) << "nobody threw this one out";
    EXPECT_TRUE(journey.Sees("UIMain"));
}

}  // namespace

TEST(TwoPeople, AreFriendsAndSendEachOtherPresents) {
    if (SecondPhone::IsThis()) return AskForPresent();
    Journey journey;
    journey.StartGame();
    ASSERT_NO_FATAL_FAILURE(SignIn(journey));
    const UserFriends& friends = FriendsManager::Instance()->Friends();
    const size_t alone = friends.AllFriends().size();
    SecondPhone other(journey, Me());

    ASSERT_TRUE(journey.Until([&] { return friends.AllFriends().size() == alone + 1; })) << "the other one is a friend at once";
    const std::string friendId = friends.AllFriends().front()->CoreDetails.Id;
    EXPECT_EQ(friends.AllFriends().front()->CoreDetails.DisplayName, oddName);
    Person person{journey};
    person.OpenInbox();
    ASSERT_TRUE(journey.Until([&] { return person.RowOf(friendId) != nullptr; }));
    journey.TakePicture("two_friends");
    ExpectTextsFit(*journey.Find("UISocialPage"));
    person.Answer(friendId);  // sends what was asked for
    person.Answer(friendId);  // and is thanked
    ASSERT_TRUE(journey.Until([&] { return other.IsDone(); }));
    EXPECT_TRUE(other.HasPassed());

    // The first one here has brought the other into the game, and is rewarded for it.
    journey.EndGame();
    journey.StartGame();
    ASSERT_TRUE(journey.Until([] {
        const UIObject* popup = UIManager::Instance->FindShown("UIFacebookInviteRewardPopup");
        return popup && !popup->IsAnimating();
    }));
    journey.TakePicture("friend_has_joined");
    EXPECT_TRUE(journey.Read("TfDescr").starts_with(oddName));
    journey.Tap("CollectBtn");
    journey.Pass(3);
    journey.ExpectWhatTheServerKnows();
    journey.Tap("ChallengeBtn");
    EXPECT_TRUE(journey.Until([&] { return FriendsChallenges::Instance()->IsUserInRoom(friendId); })) << "a match with the new friend";
}

TEST(TwoPeople, AreOneWhenTheSamePersonSignsInTwice) {
    if (SecondPhone::IsThis()) return SignInAsTheSame();
    Journey journey;
    journey.StartGame();
    ASSERT_NO_FATAL_FAILURE(SignIn(journey));
    SecondPhone other(journey, Services::Script<SocialNetworkStandIn>().token);
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("UIFeedbackPopup"); })) << "this game is told";
    journey.Pass(1);
    journey.TakePicture("signed_in_elsewhere");
    journey.Tap("btContinue");
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("PlayAsGuestButton"); }));
    ASSERT_TRUE(journey.Until([&] { return other.IsDone(); }));
    EXPECT_TRUE(other.HasPassed());
    EXPECT_TRUE(journey.Sees("PlayAsGuestButton")) << "and doesn't come back by itself";
}
