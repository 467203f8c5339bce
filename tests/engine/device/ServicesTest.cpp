#include "TestWorld.h"
#include "engine/data/Log.h"
#include "engine/device/Device.h"
#include "engine/device/GamesService.h"
#include "engine/device/MobileAds.h"
#include "engine/device/NewsBoard.h"
#include "engine/device/OutsideApps.h"
#include "engine/device/SocialNetwork.h"
#include "engine/device/StoreRating.h"
#include "engine/storage/TemporaryPlayerFolder.h"

namespace {

class ServicesTest : public testing::Test {
protected:
    ServicesTest() { Device::PretendNetwork(Reachability::LocalNetwork); }
    ~ServicesTest() override {
        Services::Reset();
        Device::Reset();
    }
    TestWorld test;
    std::string heard;
};

TEST_F(ServicesTest, AnswersComeInALaterFrame) {
    Services::Script<SocialNetworkStandIn>().token = "known";
    auto& network = Services::Get<SocialNetwork>();
    auto hear = [&](SocialNetwork::LoginAnswer answer) { heard += answer.error.empty() && !answer.cancelled ? "in; " : "failed; "; };
    network.LogIn({"email"}, hear);
    EXPECT_EQ(heard, "");
    EXPECT_FALSE(network.IsLoggedIn());
    test.RunFrame();
    EXPECT_EQ(heard, "in; ");
    EXPECT_EQ(network.AccessToken(), "known");

    auto& answers = Services::Script<SocialNetworkStandIn>();
    answers.loginError = "no network";
    answers.delay = 0.5f;
    network.LogOut();
    network.LogIn({}, hear);
    test.RunFor(0.4);
    EXPECT_EQ(heard, "in; ");
    test.RunFor(0.2);
    EXPECT_EQ(heard, "in; failed; ");
    EXPECT_EQ(network.UserId(), "");
}

TEST_F(ServicesTest, WhoSignedInStaysSoUntilHeSignsOut) {
    TemporaryPlayerFolder folder;
    const auto afterRestart = [] {
        Services::Reset();
        Services::Get<SocialNetwork>().Initialize({});
        return Services::Get<SocialNetwork>().AccessToken();
    };
    EXPECT_EQ(afterRestart(), "");
    Services::Get<SocialNetwork>().LogIn({}, {});
    test.RunFrame();
    const std::string token = Services::Get<SocialNetwork>().AccessToken();
    EXPECT_NE(token, "");
    EXPECT_EQ(afterRestart(), token);
    Services::Get<SocialNetwork>().LogOut();
    EXPECT_EQ(afterRestart(), "");
}

TEST_F(ServicesTest, RewardedVideoFromLoadingToReward) {
    auto& ads = Services::Script<MobileAdsStandIn>();
    ads.watchSeconds = 0.5f;
    std::unique_ptr<MobileAd> ad = Services::Get<MobileAds>().CreateAd(AdKind::RewardedVideo, "unit");
    MobileAd::Listener listener;
    listener.loaded = [&] { heard += "loaded; "; };
    listener.opening = [&] { heard += "opening; "; };
    listener.rewarded = [&](const std::string& type, double amount) { heard += type + (amount == 1 ? " 1; " : "?"); };
    listener.closed = [&] { heard += "closed; "; };
    listener.failedToShow = [&](const std::string&) { heard += "failed; "; };
    ad->SetListener(listener);
    ad->Show();
    test.RunFrame();
    ad->Load({{"npa", "1"}});
    test.RunFor(0.5);
    EXPECT_TRUE(ad->IsLoaded());
    ad->SetVerification("7", "token");
    ad->Show();
    test.RunFor(0.3);
    EXPECT_EQ(heard, "failed; loaded; opening; ");
    test.RunFor(0.4);
    EXPECT_EQ(heard, "failed; loaded; opening; reward 1; closed; ");
    EXPECT_EQ(ads.shown[0].customData, "token");

    ad->Load({});
    ad.reset();
    test.RunFor(0.5);
    EXPECT_EQ(heard, "failed; loaded; opening; reward 1; closed; ") << "one that is gone reports nothing";
}

TEST_F(ServicesTest, GamesServiceWorksOnlyWhenConnected) {
    auto& games = Services::Get<GamesService>();
    Services::Script<GamesServiceStandIn>().connects = true;
    auto hear = [&](bool done) { heard += done ? "yes; " : "no; "; };
    games.UnlockAchievement("birdie", hear);
    games.Connect(true, hear);
    games.Connect(false, hear);
    games.UnlockAchievement("birdie", hear);
    games.ProgressAchievement("birdie", 40, hear);
    test.RunFrame();
    EXPECT_EQ(heard, "no; no; yes; yes; yes; ");
    EXPECT_EQ(Services::Script<GamesServiceStandIn>().achievements["birdie"], 100);
}

TEST_F(ServicesTest, BoardAndRatingPopupOpenAndClose) {
    NewsBoard::Listener board;
    board.OnBoardDidAppear = [&] { heard += "board; "; };
    board.OnBoardDidDisappear = [&] { heard += "gone; "; };
    board.OnUnreadMessagesCountChanged = [&](uint32_t count) { heard += std::to_string(count) + " unread; "; };
    auto& news = Services::Script<NewsBoardStandIn>();
    EXPECT_FALSE(news.ShowBoard()) << "not started";
    news.StartNewsfeed({}, board);
    news.SetUnread(2, 1);
    EXPECT_TRUE(news.ShowUrgentBoard());
    test.RunFrame();
    EXPECT_EQ(heard, "2 unread; board; 0 unread; gone; ");

    heard.clear();
    RatePopup::Listener popup;
    std::function<void()> rate;
    popup.ShowRatePopupBehaviour = [&](std::function<void()> yes, std::function<void()>) { rate = std::move(yes); };
    popup.PopupDidDisappearBehaviour = [&] { heard += "rated; "; };
    Services::Get<RatePopup>().StartWithDelegate({}, popup);
    EXPECT_TRUE(Services::Get<RatePopup>().ShowRatePopup());
    EXPECT_FALSE(Services::Get<RatePopup>().ShowRatePopup()) << "it is up";
    test.RunFrame();
    rate();
    test.RunFrame();
    EXPECT_EQ(heard, "rated; ");
    Services::Reset();
    rate();  // the game's popup outlived the service
}

TEST_F(ServicesTest, BrowserOpensNothingButWebPages) {
    std::string opened;
    Browser::Redirect([&](const std::string& address) { opened += address + " "; });
    LogCapture log;
    struct Case {
        const char* address;
        bool opens;
    };
    for (auto [address, opens] :
         {Case{"https://example.com/a?b=c&d=%20#e", true}, Case{"HTTP://example.com", true}, Case{"file:///etc/passwd", false},
          Case{"javascript:alert(1)", false}, Case{"https://", false}, Case{"https:///x", false}, Case{"", false},
          Case{"https://example.com/ --option", false}, Case{"--help", false}, Case{"https://a\nb", false}})
        EXPECT_EQ(Browser::Open(address), opens) << address;
    EXPECT_EQ(opened, "https://example.com/a?b=c&d=%20#e HTTP://example.com ");
    Browser::Redirect(nullptr);
}

TEST_F(ServicesTest, DialogueTellsThePressedButton) {
    auto hear = [&](const std::string& button) { heard += button + "; "; };
    NativeDialog::Show({"", "Leave?", {"Stay", "Quit"}, false}, hear);
    EXPECT_EQ(heard, "");
    test.RunFrame();
    EXPECT_EQ(heard, "Stay; ") << "without a presenter the main button";
    NativeDialog::SetPresenter([](const NativeDialog::Question& question, const auto& answer) { answer(question.buttons[1]); });
    NativeDialog::Show({"", "Leave?", {"Stay", "Quit"}, false}, hear);
    test.RunFrame();
    EXPECT_EQ(heard, "Stay; Quit; ");
    NativeDialog::SetPresenter({});
}

TEST_F(ServicesTest, DeviceKnowsItself) {
    const DeviceFacts& facts = Device::Facts();
    EXPECT_GT(facts.systemMemory, 100);
    EXPECT_FALSE(facts.system.empty() || facts.processor.empty() || facts.language.empty() || facts.model.empty());
    EXPECT_GT(Device::UsedMemory(), 1u << 20);
    Device::PretendNetwork(Reachability::None);
    EXPECT_EQ(Device::Network(), Reachability::None);
    for (auto [variable, locale, country] :
         {std::tuple("pt_BR.UTF-8", "pt-BR", "BR"), std::tuple("de", "de", ""), std::tuple("C.UTF-8", "en-US", "US")}) {
        Device::Reset();
        setenv("LC_ALL", variable, 1);
        EXPECT_EQ(Device::Facts().locale, locale);
        EXPECT_EQ(Device::Facts().country, country);
    }
    unsetenv("LC_ALL");
}

}  // namespace
