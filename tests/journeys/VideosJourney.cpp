// Videos that are watched for a prize, and ads between matches: a watched video pays exactly once, and whatever breaks leaves nothing
// locked.
#include "ads/ProgressiveReward.h"
#include "ads/UIPracticeAd.h"
#include "config/player/PlayerData.h"
#include "core/gameevents/AchievementEvent.h"
#include "engine/device/Input.h"
#include "engine/device/MobileAds.h"
#include "engine/device/Screen.h"
#include "engine/time/Clocks.h"
#include "journeys/Journey.h"
#include "menu/Menu.h"
#include "menu/doors/Ads.h"
#include "menu/doors/VideoLadder.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "notices/NotificationsManager.h"
#include "protocol/Boxes.h"
#include "protocol/Message.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/cards/UIOpenBoxPage.h"
#include "server/Client.h"
#include "server/rewards/Moments.h"
#include "ui/screens/UIManager.h"

namespace {

class VideosJourney : public testing::Test {
public:
    void StartGame() {
        journey.StartGame();
        ExpectHome();
    }
    /// With a finger for what lies in the way.
    void ExpectHome() {
        ASSERT_TRUE(journey.Until([&] {
            const bool isCovered = UIManager::Instance && UIManager::Instance->Popups().ActivePopupsCount() > 0;
            if (journey.Sees("btRetry"))
                journey.Tap("btRetry");
            else if (isCovered && UIManager::Instance->FindShown("UIFeedbackMessage"))
                UIManager::Instance->HandleBackButton();
            else if (!isCovered && journey.Sees("btBack"))
                journey.Tap("btBack");
            return IsHome();
        }));
        journey.Pass(1);
    }
    bool IsHome() const { return journey.IsSignedIn() && UIManager::Instance->FindShown("UIMain"); }
    void OnServer(const std::function<void(Client&)>& action) {
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] { action(*journey.Server().Find(id)); });
    }
    std::int64_t AtServer(std::int64_t (*read)(const Player& player)) {
        std::int64_t found = 0;
        OnServer([&](Client& client) { found = read(client.player); });
        return found;
    }
    /// The server has given this box to the player, and he sees it.
    void GiveBox(unsigned box, int slot) {
        OnServer([&](Client& client) {
            golf::req message = golf::Message(golf::req::timed_bag_updated);
            for (golf::user_timed_bag& bag : client.player.state.user_timed_bags)
                if (bag.slot == slot) bag.id = box, bag.status = golf::user_timed_bag::collected;
            message.timed_bag_updated_data.Make().user_timed_bags = client.player.state.user_timed_bags;
            client.Send(message);
        });
        ASSERT_TRUE(journey.Until([&] { return BoxesManager::Instance()->InSlot(slot - 1) != nullptr; }));
        journey.Pass(0.3);
    }
    /// Their notices wait.
    static bool AreFriendsPaused() {
        using namespace GolfNotification;
        return NotificationsManager::Instance()->IsPaused(NotificationType::FriendOnline);
    }
    static MobileAdsStandIn& Ads() { return Services::Script<MobileAdsStandIn>(); }

    Journey journey;
};

// The places that offer a video

void OpenLadder(VideosJourney& test) {
    Menu::Open("UIFreeCoinsPopup");
    test.journey.Pass(0.6);
}
void TapLadder(VideosJourney& test) {
    test.journey.Tap("collectButton");
}

void OpenWaitingBox(VideosJourney& test) {
    if (!BoxesManager::Instance()->IsThereTimedBoxOpening()) {
        test.GiveBox(3102, 1);
        BoxesManager::Instance()->SendStartTimedBoxRequest(0);
        ASSERT_TRUE(test.journey.Play([] { return BoxesManager::Instance()->IsThereTimedBoxOpening(); }));
    }
    test.journey.Tap("UIBoxItem");
    test.journey.Pass(0.6);
}
void TapTimeSkip(VideosJourney& test) {
    test.journey.Tap("btVideoAds");
}

/// With all its cards turned but for the one that costs a video.
void OpenCommonBox(VideosJourney& test) {
    constexpr int common = 3101;
    test.GiveBox(common, 2);
    test.OnServer([](Client& client) { client.player.state.user_timed_bags[1].status = golf::user_timed_bag::ready; });
    golf::user_timed_bag ready;
    ready.slot = 2;
    ready.id = common;
    ready.status = golf::user_timed_bag::ready;
    BoxesManager::Instance()->AddTimedBoxInSlot(ready);
    BoxesManager::Instance()->currentSelectedSlot = 1;
    BoxesManager::Instance()->OpenTimedBox();
    UIOpenBoxPage& page = *UIManager::Instance->Get<UIOpenBoxPage>();
    ASSERT_TRUE(test.journey.Play([&] { return page.IsShown(); }));
    const auto isTurned = [&, next = 0.0]() mutable {
        if (FrameTime::Now() > next) Input::Tap({5, static_cast<float>(Screen::Height()) * 0.5f}), next = FrameTime::Now() + 0.4;
        return test.journey.Sees("btBack");
    };
    ASSERT_TRUE(test.journey.Play(isTurned, 30));
    test.journey.Pass(1.5);
}
void TapVideoCard(VideosJourney& test) {
    test.journey.Tap("offer");
}

struct Place {
    const char* name;
    void (*open)(VideosJourney&);
    void (*tap)(VideosJourney&);
    std::int64_t (*paid)(const Player&);
};
void PrintTo(const Place& place, std::ostream* out) {
    *out << place.name;
}

const Place places[] = {
    {"ladder", OpenLadder, TapLadder, [](const Player& player) { return Moments::Of(player, "videos_seen"); }},
    {"time_skip", OpenWaitingBox, TapTimeSkip, [](const Player& player) { return Moments::Of(player, "video_skips"); }},
    {"card", OpenCommonBox, TapVideoCard,
     [](const Player& player) -> std::int64_t { return player.records.contains("video_card_box") ? 0 : 1; }},
};

TEST_F(VideosJourney, FourInARowPayMoreAndMore) {
    StartGame();
    OpenLadder(*this);
    for (int step = 0; step < 4; step++) {
        SCOPED_TRACE(step);
        TapLadder(*this);
        EXPECT_TRUE(AreFriendsPaused());
        ASSERT_TRUE(journey.Play([&] { return AtServer(places[0].paid) == step + 1; }, 20));
        journey.Play([] { return false; }, 2.5);
        EXPECT_EQ(AreFriendsPaused(), UIManager::Instance->FindShown("UIOpenBoxPage") != nullptr);
        journey.TakePicture("videos_ladder_" + std::to_string(step));
        if (step < 3) journey.ExpectWhatTheServerKnows();
    }
    journey.EndGame();
    StartGame();
    journey.ExpectWhatTheServerKnows();
}

/// A new ladder is due while the player watches for the last prize of the old one.
TEST_F(VideosJourney, TheLastPrizeIsPaidWhenTheTimeEndsDuringTheVideo) {
    StartGame();
    OpenLadder(*this);
    for (int step = 0; step < 3; step++) {
        TapLadder(*this);
        journey.Play([] { return false; }, 6);
    }
    UIManager::Instance->HideAll<UIPopup>();
    journey.PassQuickly([] { return RoomAbove<IVideoLadder>()->GetResetTime() < 10; }, 1900);
    OpenLadder(*this);
    Ads().watchSeconds = 30;
    TapLadder(*this);
    EXPECT_TRUE(journey.Play([] { return UIManager::Instance->FindShown("UIOpenBoxPage"); }, 45));
    EXPECT_TRUE(journey.Play([] { return RoomAbove<IVideoLadder>()->Ladder()->prize_index == 1; }, 10)) << "then it begins anew";
}

TEST_F(VideosJourney, ALadderWithoutACooldownIsAskedForOnce) {
    StartGame();
    int asked = 0;
    journey.Server().Script(golf::req::video_ads_reset_progressive_request, [&](Client& client, const golf::req&) {
        using Answer = golf::video_ads_reset_progressive_response;
        Answer answer{.result = Answer::success, .placement = Answer::progressiveReward};
        answer.video_ads_data.Make().video_progressive_reward_data = golf::video_progressive{.cooldown = 0, .prize_index = 1};
        client.Send(golf::Message<golf::req::video_ads_reset_progressive_response>(answer));
        asked++;
    });
    ProgressiveReward::Instance()->StartSession(golf::video_progressive{.cooldown = 0, .prize_index = 1});
    journey.Pass(20);
    journey.Server().Run([&] { EXPECT_EQ(asked, 1); });
}

// What goes wrong on the way

struct Break {
    const char* name;
    std::int64_t paid;  // in the end
    void (*ads)(MobileAdsStandIn& ads);
    void (*duringAd)(VideosJourney& test) = nullptr;
};

void LoseLink(VideosJourney&) {
    GolfNetworkManager& link = *GolfNetworkManager::Instance();
    link.DisconnectFromServer(false);
    link.TryToLoginToServer(true);
}

const Break breaks[] = {
    {"no ad", 0, [](MobileAdsStandIn& ads) { ads.loads = false; }},
    {"an ad that takes too long", 0, [](MobileAdsStandIn& ads) { ads.loadSeconds = 30; }},
    {"an ad that can't be shown", 0, [](MobileAdsStandIn& ads) { ads.shows = false; }},
    {"an ad that never answers", 0, [](MobileAdsStandIn& ads) { ads.keepsSilent = true; }},
    {"closed early", 0, [](MobileAdsStandIn& ads) { ads.finishes = false; }},
    {"link lost during the ad", 1, [](MobileAdsStandIn& ads) { ads.watchSeconds = 4; }, LoseLink},
    {"link lost unseen", 1, [](MobileAdsStandIn&) {},
     [](VideosJourney& test) {
         test.journey.Server().Run(
             [&] { test.journey.Server().CutAfter = [](auto, const golf::req& m) { return m.type == golf::req::video_ads_end_request; }; });
     }},
    {"late answer", 1, [](MobileAdsStandIn&) {},
     [](VideosJourney& test) {
         test.journey.Server().Script(golf::req::video_ads_end_request,
                                      [&server = test.journey.Server()](Client& client, const golf::req& request) {
                                          server.Later(25, [&server, &client, request] { server.AnswerAsUsual(client, request); });
                                      });
     }},
    {"game ended during the ad", 0, [](MobileAdsStandIn& ads) { ads.watchSeconds = 4; },
     [](VideosJourney& test) {
         test.journey.EndGame();
         test.StartGame();
     }},
};

class EachVideo : public VideosJourney, public testing::WithParamInterface<Place> {};

TEST_P(EachVideo, PaysOnceOrNotAtAllAndLocksNothing) {
    const Place& place = GetParam();
    for (const Break& what : breaks) {
        SCOPED_TRACE(what.name);
        journey.StartGame();
        what.ads(Ads());
        ExpectHome();
        OnServer([&](Client& client) {
            for (const char* counter : {"videos_seen", "video_skips"}) client.player.records.erase(counter);
        });
        place.open(*this);
        const std::int64_t before = AtServer(place.paid);
        place.tap(*this);
        if (what.duringAd) {
            ASSERT_TRUE(journey.Play([] { return !Ads().shown.empty(); }, 10));
            what.duringAd(*this);
        }
        journey.Play([] { return false; }, 40);
        journey.Server().Run([&] { journey.Server().CutAfter = {}; });
        ExpectHome();
        EXPECT_EQ(AtServer(place.paid) - before, what.paid);
        journey.ExpectWhatTheServerKnows();

        EXPECT_FALSE(AreFriendsPaused());

        // Nothing is locked: the next one pays.
        journey.Server().Script(golf::req::video_ads_end_request, {});
        Ads().loads = Ads().shows = Ads().finishes = true;
        Ads().keepsSilent = false;
        Ads().loadSeconds = 0.2f;
        UIManager::Instance->HideAll<UIPopup>();
        journey.Pass(0.5);
        place.open(*this);
        const std::int64_t beforeNext = AtServer(place.paid);
        place.tap(*this);
        EXPECT_TRUE(journey.Play([&] { return AtServer(place.paid) == beforeNext + 1; }, 20));
        journey.Play([] { return !UIManager::Instance->FindShown("UIWaitingPopup"); }, 20);
        journey.Play([] { return false; }, 6);  // cards turn, coins fly
        journey.ExpectWhatTheServerKnows();
        journey.EndGame();
    }
}
INSTANTIATE_TEST_SUITE_P(Places, EachVideo, testing::ValuesIn(places));

TEST_F(VideosJourney, APracticeAdSaysSoAndCanBeClosed) {
    StartGame();
    UIPracticeAd::Serve();
    for (const bool isWatched : {false, true}) {
        SCOPED_TRACE(isWatched);
        if (!UIManager::Instance->FindShown("UIFreeCoinsPopup")) OpenLadder(*this);
        TapLadder(*this);
        ASSERT_TRUE(journey.Play([] { return UIManager::Instance->FindShown("UIPracticeAd"); }, 10));
        journey.Pass(1);
        journey.TakePicture("practice_ad");
        if (!isWatched) journey.Tap("btCloseAd");
        ASSERT_TRUE(journey.Play([] { return !UIManager::Instance->FindShown("UIPracticeAd"); }, 10));
        journey.Play([] { return false; }, 3);
        EXPECT_EQ(AtServer(places[0].paid), isWatched);
        EXPECT_FALSE(UIManager::Instance->FindShown("UIWaitingPopup"));
        journey.ExpectWhatTheServerKnows();
    }
}

/// Leaves the reward page after so many matches; "x" for each that an ad came after.
class AdBreakJourney : public VideosJourney {
protected:
    std::string PlayMatches(int count) {
        std::string ads;
        for (int match = 0; match < count; match++) {
            const size_t before = Ads().shown.size();
            AchievementEvent.Raise("match_start", {});
            AchievementEvent.Raise("match_end", {});
            GameStatus::Instance()->QuitGame(false, true);
            journey.Play([] { return false; }, 0.9);
            if (UIManager::Instance->FindShown("UIAdBreakPopup")) journey.TakePicture("ad_break");
            journey.Play([&] { return IsHome() && !UIManager::Instance->FindShown("UIAdBreakPopup"); }, 20);
            journey.Play([] { return false; }, 0.5);
            ads += Ads().shown.size() > before ? "x" : "-";
        }
        return ads;
    }
    void StartAgain() {
        journey.EndGame();
        StartGame();
    }
};

TEST_F(AdBreakJourney, ComesSeldomAndNeverForWhoHasPaid) {
    StartGame();
    EXPECT_EQ(PlayMatches(5), "-----") << "nobody is disturbed in his first session";
    StartAgain();
    EXPECT_EQ(PlayMatches(9), "-x--x----") << "every third match, and twice at most";
    StartAgain();
    Ads().finishes = false;
    EXPECT_EQ(PlayMatches(2), "-x") << "closed early is seen, too";
    StartAgain();
    OnServer([](Client& client) { client.player.state.is_paying_customer = true; });
    StartAgain();
    EXPECT_EQ(PlayMatches(4), "----");
}

TEST_F(AdBreakJourney, GoesHomeWhateverTheAdDoes) {
    StartGame();
    for (const auto& script : {+[](MobileAdsStandIn& ads) { ads.loads = false; }, +[](MobileAdsStandIn& ads) { ads.shows = false; },
                               +[](MobileAdsStandIn& ads) { ads.keepsSilent = true; }}) {
        journey.EndGame();
        journey.StartGame();
        script(Ads());
        ExpectHome();
        PlayMatches(3);
        EXPECT_TRUE(IsHome());
        EXPECT_FALSE(RoomAbove<IAds>()->InterstitialWasShownAfterLastMatch());
        EXPECT_TRUE(UIManager::InputsEnabled());
    }
}

}  // namespace
