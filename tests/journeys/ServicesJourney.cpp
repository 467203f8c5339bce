// What the phone offers besides the game: news, ratings, reminders and pages of its maker, whatever their services answer.
#include "config/player/PlayerData.h"
#include "core/gameevents/AchievementEvent.h"
#include "engine/canvas/Button.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/device/NewsBoard.h"
#include "engine/device/Notifications.h"
#include "engine/device/SocialNetwork.h"
#include "engine/device/StoreRating.h"
#include "engine/time/Clocks.h"
#include "engine/web/Http.h"
#include "journeys/Journey.h"
#include "menu/UINewsfeedButton.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Boxes.h"
#include "rewards/boxes/BoxesManager.h"
#include "server/Client.h"
#include "services/news/UIPracticeNews.h"
#include "services/social/GolfFacebook.h"
#include "ui/screens/UIManager.h"

namespace {

class ServicesJourney : public testing::Test {
protected:
    void StartGame() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsShown("UIMain"); }));
        journey.Pass(1);
    }
    static bool IsShown(const char* screen) { return UIManager::Instance && UIManager::Instance->FindShown(screen); }
    /// The player comes home from so many matches.
    void Win(int matches) {
        for (int match = 0; match < matches; match++) {
            AchievementEvent.Raise("match_start", {});
            AchievementEvent.Raise("match_end", {{"win", 1}});
        }
        journey.Pass(1);
    }

    Journey journey;
};

// Rating

TEST_F(ServicesJourney, AsksForStarsAfterTheFifthWinOfTheSecondDay) {
    StartGame();
    journey.Pass(30);
    Win(6);
    EXPECT_FALSE(IsShown("UIUserRatePopup")) << "not in the first session";
    for (const char* answer : {"btNo", "btYes"}) {
        SCOPED_TRACE(answer);
        journey.EndGame();
        StartGame();
        Win(1);
        EXPECT_FALSE(IsShown("UIUserRatePopup")) << "not at once";
        journey.Pass(25);
        Win(7);
        ASSERT_TRUE(IsShown("UIUserRatePopup"));
        journey.TakePicture("rating");
        journey.Tap(answer);
        journey.Pass(0.5);
        const RatePopupStandIn& service = Services::Script<RatePopupStandIn>();
        EXPECT_EQ(service.rated, answer == std::string("btYes"));
        EXPECT_EQ(service.rated + service.cancelled, 1);
        Win(9);
        EXPECT_FALSE(IsShown("UIUserRatePopup")) << "once";
        journey.Leave(8 * 24 * 60 * 60);  // a week and a day later
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsShown("UIMain"); }));
    }
}

TEST_F(ServicesJourney, TheSystemsReviewCoversTheGameUntilItEnds) {
    DeviceFacts facts = Device::Facts();
    facts.systemLevel = 30;
    Device::SetFacts(facts);
    StartGame();
    journey.EndGame();
    StartGame();
    InAppReviewStandIn& review = Services::Script<InAppReviewStandIn>();
    review.initialized = false;
    journey.Pass(25);
    Win(6);
    EXPECT_FALSE(IsShown("UIInputBlockingPopup")) << "a dialogue that isn't ready counts as not asked";
    review.initialized = true;
    review.delay = 20;
    Win(1);
    EXPECT_EQ(review.shown, 1);
    EXPECT_TRUE(IsShown("UIInputBlockingPopup"));
    journey.Pass(21);
    EXPECT_FALSE(IsShown("UIInputBlockingPopup"));
    EXPECT_TRUE(GolfNetworkManager::Instance()->IsConnected());
    facts.systemLevel = 0;
    Device::SetFacts(facts);
}

// News

TEST_F(ServicesJourney, NewsOpenByThemselvesOnlyWhenTheyAreUrgent) {
    StartGame();
    NewsBoardStandIn& board = Services::Script<NewsBoardStandIn>();
    const auto canBeTapped = [&] { return journey.Find("NewsCurrencyButton")->Get<Button>()->IsInteractable(); };
    EXPECT_FALSE(canBeTapped()) << "there is nothing to read";

    board.staysOpen = true;
    board.SetUnread(3, 0);
    journey.Pass(31);
    EXPECT_FALSE(board.showing);
    EXPECT_TRUE(canBeTapped());
    journey.TakePicture("news_badge");
    journey.Tap("NewsCurrencyButton");
    journey.Pass(0.2);
    EXPECT_TRUE(board.showing && IsShown("UIInputBlockingPopup"));
    Input::Press(Key::Back);
    journey.Pass(0.3);
    EXPECT_FALSE(board.showing || IsShown("UIInputBlockingPopup"));

    board.SetUnread(1, 1);
    journey.Pass(31);
    EXPECT_TRUE(board.showing);
    board.DismissBoard();
    board.SetUnread(1, 1);
    journey.Pass(61);
    EXPECT_FALSE(board.showing) << "once for each connection";

    board.keepsSilent = true;  // it says yes, and never comes
    for (const bool isPatient : {false, true}) {
        board.SetUnread(1, 0);
        journey.Pass(0.2);
        journey.Tap("NewsCurrencyButton");
        journey.Pass(0.3);
        EXPECT_TRUE(IsShown("UIInputBlockingPopup"));
        if (!isPatient) Input::Press(Key::Back);
        journey.Pass(isPatient ? 6 : 0.3);
        EXPECT_FALSE(IsShown("UIInputBlockingPopup"));
    }
    board.keepsSilent = false;

    board.available = false;  // it refuses
    journey.Tap("NewsCurrencyButton");
    journey.Pass(0.5);
    EXPECT_FALSE(IsShown("UIInputBlockingPopup"));
    EXPECT_TRUE(IsShown("UIWhatsNewPopup")) << "the game tells itself what is new in it";
}

TEST_F(ServicesJourney, PracticeNewsAreReadOnceAndSayWhatTheyAre) {
    const auto count = [&] { return journey.Find("NewsCurrencyButton")->GetInChildren<UINewsfeedButton>()->NewsNumber->GetText(); };
    for (const char* unread : {"3", ""}) {
        journey.StartGame();
        UIPracticeNews::Serve();
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsShown("UIMain"); }));
        journey.Pass(1);
        EXPECT_EQ(count(), unread);
        journey.Tap("NewsCurrencyButton");
        journey.Pass(0.6);
        EXPECT_TRUE(IsShown("UIPracticeNews"));
        EXPECT_EQ(journey.Sees("unread"), *unread != 0);
        journey.TakePicture("practice_news");
        journey.Tap("btCloseNews");
        journey.Pass(0.6);
        EXPECT_FALSE(IsShown("UIPracticeNews") || IsShown("UIInputBlockingPopup"));
        EXPECT_EQ(count(), "");
        journey.Tap("Friends");  // touches reach the game again
        journey.EndGame();
    }
}

// Reminders

TEST_F(ServicesJourney, RemindsOfABoxThatIsReadyButNotAtNight) {
    StartGame();
    const std::string id = PlayerData::Instance()->Id();
    const auto remindersAfter = [&](unsigned box) {
        journey.Server().Run([&] {
            Client& client = *journey.Server().Find(id);
            golf::user_timed_bag& bag = client.player.state.user_timed_bags.front();
            bag.id = box;
            bag.status = golf::user_timed_bag::collected;
            journey.Server().Save(client);
        });
        journey.EndGame();
        StartGame();
        BoxesManager::Instance()->SendStartTimedBoxRequest(0);
        EXPECT_TRUE(journey.Play([] { return BoxesManager::Instance()->IsThereTimedBoxOpening(); }));
        const std::int64_t now = WallClock::UnixSeconds();
        journey.EndGame();
        std::map<std::string, std::int64_t> due;  // hour of the day, by the first letters
        for (const auto& reminder : Services::Script<LocalNotificationsStandIn>().scheduled)
            due[reminder.messageId.substr(0, 5)] = (now + reminder.delaySeconds) / 3600 % 24;
        StartGame();
        return due;
    };
    // It's a quarter past three in the afternoon.
    const auto afternoon = remindersAfter(3101);
    EXPECT_EQ(afternoon.at("timed"), 18);
    EXPECT_EQ(afternoon.at("remin"), 15);
    EXPECT_EQ(remindersAfter(3102).at("timed"), 7) << "eight hours later is night";
}

// The social network

TEST_F(ServicesJourney, FriendsOfTheNetworkHaveFaces) {
    StartGame();
    Services::Script<SocialNetworkStandIn>().loggedIn = true;
    GolfFacebook& network = *GolfFacebook::Instance();
    GolfFacebook::Pictures pictures;
    const auto ask = [&] {
        network.AskForFriends([&](const GolfFacebook::FacebookUsers& friends) {
            std::vector<std::string> ids;
            for (const auto& [id, one] : friends) ids.push_back(id);
            network.GetUsersListPictures(ids, [&](const GolfFacebook::Pictures& found) { pictures = found; });
        });
    };
    ask();
    ASSERT_TRUE(journey.Until([&] { return pictures.size() == 2; }));
    const GolfFacebook::Pictures first = std::exchange(pictures, {});
    ask();
    journey.Pass(0.1);
    EXPECT_EQ(pictures, first) << "kept, not fetched again";
}

// Pages of the maker

TEST_F(ServicesJourney, ThePagesOfTheMakerOpen) {
    StartGame();
    UIManager::Instance->Show("UIOptionsPage");
    journey.Pass(0.5);
    for (const char* row : {"moreGamesRow", "privacyRow", "termsRow"}) {
        const SceneObject* object = journey.Find(row);
        ASSERT_TRUE(object) << row;
        journey.Tap(object->GetInChildren<Button>()->Object());
        journey.Pass(0.5);
    }
    ASSERT_EQ(journey.pagesOpened.size(), 3u);
    for (const std::string& page : journey.pagesOpened) {
        const std::shared_ptr<HttpRequest> request = Http::Get(page);
        EXPECT_TRUE(journey.Until([&] { return request->IsDone(); }));
        EXPECT_TRUE(request->Succeeded()) << page;
    }
}

}  // namespace
