// Friends in a player's hands: signing in, who is here, gifts, profiles and notices.
#include "config/player/PlayerData.h"
#include "engine/canvas/Button.h"
#include "engine/device/Input.h"
#include "engine/device/Notifications.h"
#include "journeys/Golfer.h"
#include "journeys/SignIn.h"
#include "net/GameStatus.h"
#include "protocol/Message.h"
#include "rewards/match/UIRewardPage.h"
#include "server/Client.h"
#include "social/friends/FriendNotices.h"
#include "social/friends/UIFriendItem.h"
#include "social/gifts/UIGiftPopup.h"
#include "social/rooms/FriendsChallenges.h"
#include "ui/screens/UIManager.h"

namespace {

FriendsManager& Friends() {
    return *FriendsManager::Instance();
}
uint64_t Coins() {
    return PlayerData::Instance()->CurrenciesData->SoftCurrency;
}

class FriendsJourney : public testing::Test {
protected:
    FriendsJourney() {
        journey.StartGame();
        SignIn(journey);
    }

    void Open(const std::string& button, const std::string& screen) {
        journey.Tap(button);
        ASSERT_TRUE(journey.Play([&] { return journey.Sees(screen); }, 5)) << screen;
        journey.Pass(1);
    }
    void StartMatch() {
        ASSERT_NO_FATAL_FAILURE(Open("btClassic", "UITiersPage"));
        journey.Tap("TierLogo");
        ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->IsPlayingMatches(); }, 60));
    }
    UIFriendItem& FirstRow() const { return *journey.Find("friendScroller")->Get<FriendsListAdapter>()->VisibleRows().at(0); }
    std::string Read(const std::string& text) const { return journey.Read(text); }

    Journey journey;
};

TEST_F(FriendsJourney, ComeOnceThePlayerHasSignedIn) {
    ASSERT_NO_FATAL_FAILURE(Open("Friends", "UISocialPage"));
    journey.TakePicture("friends");
    EXPECT_GE(Friends().Friends().AllFriends().size(), 12u);
    EXPECT_GE(Friends().Friends().OnlineFriendsCount(), 2);
    EXPECT_TRUE(FirstRow().Friend()->StatusDetails.IsOnline) << "who is here comes first";

    // Somebody further down is looked for, and tapped.
    const FriendData wanted = Friends().SortFriendsList().at(8)->Clone();
    journey.Tap("searchInputField");
    Input::FeedText("  " + wanted.CoreDetails.DisplayName + " ");
    journey.Pass(1);
    EXPECT_EQ(Read("tfUserName"), wanted.CoreDetails.DisplayFirstName);
    ASSERT_NO_FATAL_FAILURE(Open("tfUserName", "UIUserProfilePopup"));
    EXPECT_TRUE(journey.Until([&] { return Read("TfUserName") == wanted.CoreDetails.DisplayName; }));
    journey.TakePicture("friends_profile");
    journey.Tap("btClose");
    journey.Pass(1);
    EXPECT_EQ(Read("tfUserName"), wanted.CoreDetails.DisplayFirstName) << "the search stands";
    journey.ExpectWhatTheServerKnows();
}

TEST_F(FriendsJourney, AnswerAPresent) {
    ASSERT_NO_FATAL_FAILURE(Open("Friends", "UISocialPage"));
    const std::string friendly = FirstRow().Friend()->CoreDetails.Id;
    journey.Tap(FirstRow().buttons->btGift->Object());
    EXPECT_TRUE(journey.Until([&] { return !GolfGifts::Instance()->CanSendGiftToUser(friendly); }));
    EXPECT_FALSE(FirstRow().buttons->btGift->IsInteractable()) << "one a day";

    // The friend gives one back within a minute, and the club has one for everybody.
    const auto hasAnswered = [&] {
        return std::ranges::any_of(GolfGifts::Instance()->GetAllReceivedGifts(),
                                   [&](const GiftData& gift) { return gift.CoreDetails.Id == friendly; });
    };
    ASSERT_TRUE(journey.Play(hasAnswered, 90));
    ASSERT_NO_FATAL_FAILURE(Open("inboxTab", "giftRow"));
    journey.TakePicture("friends_inbox");
    const uint64_t before = Coins(), promised = std::stoull(Read("tfGiftsCurrencyAmount"));
    journey.Tap("btAcceptAll");
    EXPECT_TRUE(journey.Play([&] { return Coins() == before + promised; }, 10));
    journey.TakePicture("friends_accepting");
    EXPECT_TRUE(journey.Play([&] { return !journey.Sees("UIInputBlockingPopup"); }, 10));
    EXPECT_TRUE(journey.Play([&] { return journey.Sees("UIGiftPopup"); }, 5)) << "whoever has got something likes to give";
    journey.ExpectWhatTheServerKnows();

    // To all others. Nobody can be given a second one, however the clock is set.
    journey.Pass(1);
    journey.Tap("btSend");
    EXPECT_TRUE(journey.Play([&] { return journey.Sees("btInvite"); }, 10)) << "nobody else can get one today";
    journey.EndGame();
    journey.StartGame();
    EXPECT_TRUE(journey.Until([&] { return journey.IsSignedIn() && journey.Sees("UIMain") && !Friends().Friends().AllFriends().empty(); }));
    journey.ExpectWhatTheServerKnows();
    EXPECT_FALSE(UIGiftPopup::AreThereFriendsToSendCoins());
}

TEST_F(FriendsJourney, CantBeGivenMoreThanTheServerAllows) {
    constexpr double overADay = 90'000;
    const std::string friendly = Friends().SortFriendsList().at(0)->CoreDetails.Id;
    const auto send = [&] {
        journey.Tap(FirstRow().buttons->btGift->Object());
        ASSERT_TRUE(journey.Until([&] { return !GolfGifts::Instance()->IsBusy(); }));
        EXPECT_FALSE(GolfGifts::Instance()->CanSendGiftToUser(friendly));
    };
    ASSERT_NO_FATAL_FAILURE(Open("Friends", "UISocialPage"));
    send();
    journey.Leave(overADay);  // by the clock of this device alone
    ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && !Friends().IsWaitingForResponse(); }));
    journey.Pass(1);
    if (!journey.Sees("UISocialPage")) {
        ASSERT_NO_FATAL_FAILURE(Open("Friends", "UISocialPage"));
    }
    if (GolfGifts::Instance()->CanSendGiftToUser(friendly)) send();

    // The club's present was collected on another device.
    journey.Server().Run([&] { journey.Server().Find(PlayerData::Instance()->Id())->player.state.last_received_gifts.clear(); });
    ASSERT_NO_FATAL_FAILURE(Open("inboxTab", "giftRow"));
    journey.Tap("btAccept");
    EXPECT_TRUE(journey.Until([&] { return journey.Sees("UIFeedbackMessage"); }));
    journey.Pass(1);
    EXPECT_TRUE(GolfGifts::Instance()->GetAllReceivedGifts().empty());
    journey.ExpectWhatTheServerKnows();
}

TEST_F(FriendsJourney, CallThePlayerIntoTheGame) {
    journey.EndGame();
    journey.StartGame();
    Services::Script<PushMessagesStandIn>().payload = {.available = true, .hasOpenedApp = true, .type = "friends_gift"};
    ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && journey.Sees("giftRow"); })) << "the inbox opens";
    EXPECT_FALSE(Services::Script<PushMessagesStandIn>().payload.available) << "once";
    journey.Pass(1);

    // Whoever comes because a friend is here wants to play with him.
    const std::string caller = Friends().SortFriendsList().at(0)->CoreDetails.Id;
    journey.EndGame();
    journey.StartGame();
    Services::Script<PushMessagesStandIn>().payload = {
        .available = true, .hasOpenedApp = true, .type = "friend_online", .recipientId = caller};
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("UIRoomPage"); }));
    EXPECT_TRUE(journey.Until([&] { return FriendsChallenges::Instance()->IsUserInRoom(caller); }));
}

TEST_F(FriendsJourney, AndOpponentsHaveAProfile) {
    ASSERT_NO_FATAL_FAILURE(StartMatch());
    Golfer golfer(journey);
    ASSERT_TRUE(golfer.PlayUntil([&] { return journey.Sees("UIRewardPage"); }));
    journey.Pass(12);
    for (const char* row : {"row1", "row2"}) {
        SCOPED_TRACE(row);
        const std::string name = journey.Find(row)->FindDeep("name")->Get<Text>()->GetText();
        journey.Tap(*journey.Find(row)->Find("profile"));
        EXPECT_TRUE(journey.Until([&] { return Read("TfUserName") == name && Read("TfLevel") != "" && Read("value") != "---"; })) << name;
        journey.Pass(1);
        journey.TakePicture(std::string("profile_of_") + row);
        journey.Tap("btClose");
        journey.Pass(1);
    }
}

TEST_F(FriendsJourney, DoNotStandInTheWayOfTheShop) {
    using namespace GolfNotification;
    ASSERT_NO_FATAL_FAILURE(Open("Shop", "UIShopPopup"));
    NotificationsManager& notices = *NotificationsManager::Instance();
    notices.EnqueueNotification(std::make_shared<FriendOnlineNotifData>(Friends().SortFriendsList().at(0)->CoreDetails.Id, false, false));
    const auto isShown = [&] { return notices.IsShowingNotificationOfType(NotificationType::FriendOnline); };
    ASSERT_TRUE(journey.Play(isShown, 2));
    EXPECT_TRUE(journey.Play([&] { return !isShown(); }, 15)) << "the notice stays over the page";
}

TEST_F(FriendsJourney, AreToldOfInAQuietMoment) {
    const auto somebodyComes = [&] {
        const auto& all = Friends().Friends().AllFriends();
        const auto away =
            std::ranges::find_if(all, [](const auto& one) { return !one->StatusDetails.IsOnline && !one->CoreDetails.Id.empty(); });
        golf::req news =
            golf::Message<golf::req::friend_online>({.user_id = (*away)->CoreDetails.Id, .display_name = (*away)->CoreDetails.DisplayName});
        journey.Server().Run([&] { journey.Server().Find(PlayerData::Instance()->Id())->Send(news); });
        return (*away)->CoreDetails.DisplayName;
    };
    journey.Pass(5);
    const std::string name = somebodyComes();
    const auto isTold = [&](const std::string& who) { return journey.Sees("FriendOnline") && Read("TfUserName").starts_with(who); };
    EXPECT_TRUE(journey.Until([&] { return isTold(name); }));
    journey.Pass(0.6);
    journey.TakePicture("friends_notice");
    EXPECT_TRUE(journey.Play([&] { return !isTold(name); }, 10)) << "it goes by itself";

    // In a match nobody is disturbed. The notice waits until the player is home again.
    ASSERT_NO_FATAL_FAILURE(StartMatch());
    const std::string later = somebodyComes();
    for (int i = 0; i < 200; i++) {
        journey.Pass(0.05);
        ASSERT_FALSE(isTold(later));
    }
    GameStatus::Instance()->QuitGame(false, false);
    EXPECT_TRUE(journey.Play([&] { return isTold(later); }, 30));
}

TEST(Guest, IsInvitedToSignInAfterAGoodMatchOncePerLevel) {
    Journey journey;
    journey.StartGame();
    const auto isHome = [&] { return journey.IsSignedIn() && journey.Sees("UIMain"); };
    const auto isInvited = [&] { return journey.Sees("UIFacebookInviteLoginPopup"); };
    ASSERT_TRUE(journey.Until(isHome));
    for (const int level : {1, 2, 5}) {  // 1 is too early
        SCOPED_TRACE(level);
        journey.Server().Run([&] { journey.Server().Find(PlayerData::Instance()->Id())->player.state.user_level = level; });
        journey.EndGame();
        journey.StartGame();
        ASSERT_TRUE(journey.Until(isHome));
        EXPECT_FALSE(journey.Play(isInvited, 3));
        UIRewardPage::PodiumReached.Raise(level);
        ASSERT_EQ(journey.Play(isInvited, 3), level > 1);
        if (level == 1) continue;
        journey.Pass(1);
        journey.Tap("btClose");
        journey.Pass(1);
        UIRewardPage::PodiumReached.Raise(level);
        EXPECT_FALSE(journey.Play(isInvited, 3));
    }
}

}  // namespace
