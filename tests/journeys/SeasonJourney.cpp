// The season, from the level that opens it to its last prize and into the next one, against the practice server.
#include <atomic>
#include <cstdlib>

#include "config/handlers/SeasonConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "engine/device/Input.h"
#include "engine/device/ProductStore.h"
#include "engine/device/Screen.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "journeys/Journey.h"
#include "journeys/QuietHome.h"
#include "net/GameStatus.h"
#include "protocol/Message.h"
#include "rewards/cards/UIOpenBoxPage.h"
#include "seasons/pass/UISeasonMenu.h"
#include "server/Client.h"
#include "server/rewards/Moments.h"
#include "server/rewards/Season.h"
#include "ui/screens/UIManager.h"

namespace {

class SeasonJourney : public testing::Test {
protected:
    SeasonJourney() { StartGame(); }

    void StartGame() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return IsHome(); }));
        WaitForTheme();
        journey.Pass(2);
    }
    /// It comes as a pack, which takes real time.
    void WaitForTheme() {
        ASSERT_TRUE(journey.Until([] { return Season().State == SeasonState::INACTIVE || Season().GetBundleData(); }, 30));
    }
    bool IsHome() const { return journey.IsSignedIn() && IsUp("UIMain"); }
    static bool IsUp(const char* screen) { return UIManager::Instance && UIManager::Instance->FindShown(screen); }
    static SeasonManager& Season() { return *SeasonManager::Instance(); }
    void OnServer(const std::function<void(Client&)>& action) {
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] { action(*journey.Server().Find(id)); });
    }
    void Restart() {
        journey.EndGame();
        StartGame();
    }
    /// As somebody who has played for a while.
    void Begin(int level, int points = 0, int gems = 100, bool hasClaimed = false) {
        OnServer([&](Client& client) {
            client.player.state.user_level = level;
            ::Season(client.server, client.player).Tell();
            if (points > 0) ::Season(client.server, client.player).AddPoints(static_cast<std::uint64_t>(points));
            for (std::uint32_t rank = 0; hasClaimed && rank < 30; rank++)
                ::Season(client.server, client.player).Claim({.type = golf::season_pass_prize::free, .rank = rank});
            client.player.state.user_bucks = static_cast<std::uint64_t>(gems);
            client.server.Save(client);
        });
        Restart();
    }
    void OpenSeason() {
        WaitForTheme();
        WaitForQuietHome(journey);
        ASSERT_TRUE(journey.Play([&] { return journey.Sees("btSeason") && journey.Find("btSeason")->FindDeep("root")->IsActive(); }, 10));
        journey.Tap(*journey.Find("btSeason")->FindDeep("root"));
        ASSERT_TRUE(journey.Play([] { return IsUp("UISeasonMenu"); }, 5));
        ASSERT_TRUE(journey.Play([] { return Page().AreInputsEnabled(); }, 15));
        journey.Pass(0.5);
    }
    void PassTime(std::int64_t seconds) {
        OnServer(
            [&](Client& client) { Moments::Set(client.player, "seasons began", Moments::Of(client.player, "seasons began") - seconds); });
        journey.Leave(static_cast<double>(seconds));
    }
    static UISeasonMenu& Page() { return *UIManager::Instance->Get<UISeasonMenu>(); }
    void ClosePopup(const char* popup, const std::string& button) {
        ASSERT_TRUE(journey.Play([&] { return IsUp(popup); }, 10)) << popup;
        journey.Pass(1);
        journey.TakePicture(std::string("season_") + popup);
        journey.Tap(*UIManager::Instance->FindShown(popup)->Object().FindDeep(button));
        ASSERT_TRUE(journey.Play([&] { return !IsUp(popup); }, 10)) << popup;
        journey.Pass(0.5);
    }

    Journey journey;
    Golfer golfer{journey};
    bool sawPoints = false;
};

TEST_F(SeasonJourney, OpensWithTheSecondLevelAndGrowsWithMatches) {
    EXPECT_EQ(Season().State, SeasonState::INACTIVE);
    journey.TakePicture("home_without_season");
    // The next match brings the level.
    OnServer([](Client& client) {
        const Sheets::Row* level = client.server.sheets.Find("xpProgressionList", "id", "1");
        client.player.state.user_xp = level->Number("xpNeeded") - 1;
    });
    Restart();
    const auto playMatch = [&] {
        journey.Tap("btClassic");
        ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
        journey.Pass(1);
        journey.Tap("TierLogo");
        ASSERT_TRUE(golfer.PlayUntil([] { return GameStatus::Instance()->IsInReward(); }));
        ASSERT_TRUE(journey.Play(
            [&] {
                if (journey.Sees("CollectBtn")) journey.Tap("CollectBtn");
                if (IsUp("UISeasonPointsFeedback") && !std::exchange(sawPoints, true)) {
                    journey.Pass(0.5);
                    journey.TakePicture("season_points");
                }
                return journey.Sees("BtBack");
            },
            60));
        journey.Pass(1);
        journey.Tap("BtBack");
        ASSERT_TRUE(journey.Play([&] { return IsHome(); }, 10));
        journey.Pass(2);
    };
    playMatch();
    EXPECT_FALSE(sawPoints) << "no season ran yet";
    ASSERT_TRUE(journey.Play([] { return Season().IsActive(); }, 5));
    journey.TakePicture("home_season");
    OpenSeason();
    ClosePopup("UISeasonWelcomePopup", "btClose");
    journey.TakePicture("season_first");
    journey.Tap("btBack");
    ASSERT_TRUE(journey.Play([&] { return IsHome(); }, 10));
    journey.Pass(1);
    WaitForQuietHome(journey);
    playMatch();
    EXPECT_TRUE(sawPoints);
    EXPECT_GT(Season().ActualProgressionData.points, 0);
    int atServer = 0;
    OnServer([&](Client& client) { atServer = static_cast<int>(::Season(client.server, client.player).State().season_points); });
    EXPECT_EQ(Season().ActualProgressionData.points, atServer);
    journey.ExpectWhatTheServerKnows();
}

TEST_F(SeasonJourney, PrizesAreClaimedOneByOneAndAllAtOnce) {
    Begin(5, 70);  // on rank 5
    EXPECT_EQ(Season().Rank(), 5);
    OpenSeason();
    journey.TakePicture("season_claims");
    journey.Tap("btFree");  // the flag's: coins
    ClosePopup("UIGenericPrizePopup", "continueBtn");
    journey.Pass(2);
    journey.ExpectWhatTheServerKnows();
    EXPECT_TRUE(Season().IsPrizeAlreadyClaimed(0, PrizeType::FREE));
    journey.TakePicture("season_one_claimed");

    const int left = Season().HowManyClaimablesPrizes();
    EXPECT_EQ(left, 4);
    journey.Tap("btClaimAll");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMultiplePrizePopup"); }, 10));
    journey.Pass(1);
    journey.TakePicture("season_claim_all");
    journey.Tap("button");
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIMultiplePrizePopup"); }, 20));
    journey.Pass(2);
    EXPECT_EQ(Season().HowManyClaimablesPrizes(), 0);
    journey.TakePicture("season_all_claimed");
    journey.ExpectWhatTheServerKnows();
    Restart();
    EXPECT_EQ(Season().HowManyClaimablesPrizes(), 0);
    journey.ExpectWhatTheServerKnows();
}

TEST_F(SeasonJourney, ABoxOpensAndLeadsBackToTheTrack) {
    Begin(5, 20);
    Season().SendClaimPrizeRequest(1, PrizeType::FREE);
    ASSERT_TRUE(journey.Play([] { return IsUp("UIOpenBoxPage"); }, 10));
    for (int tap = 0; tap < 40 && !journey.Sees("btBack"); tap++) {
        Input::Tap({static_cast<float>(Screen::Width()) * 0.02f, static_cast<float>(Screen::Height()) * 0.5f});
        journey.Pass(0.5);
    }
    journey.Pass(1);
    journey.Tap("btBack");
    ASSERT_TRUE(journey.Play([] { return IsUp("UISeasonMenu"); }, 10));
    journey.Pass(1);
    journey.ExpectWhatTheServerKnows();
}

TEST_F(SeasonJourney, WhatIsClaimedIsWornAndShownAtOnce) {
    constexpr int trail = 1011, badge = 10001;
    Begin(5, 1750);
    OnServer([](Client& client) {
        client.player.Give(60000, 1);
        ::Season::TellOfPass(client);
    });
    ASSERT_TRUE(journey.Play([] { return Season().IsPremiumUser(); }, 5));
    Season().SendClaimPrizeRequest(3, PrizeType::PREMIUM1);
    Season().SendClaimPrizeRequest(29, PrizeType::FREE);
    ASSERT_TRUE(journey.Play([] { return Season().IsPrizeAlreadyClaimed(29, PrizeType::FREE); }, 5));
    EXPECT_TRUE(PlayerCustomizationDataManager::Instance()->IsEquipped(CustomizationSlotId::BallItems, trail));
    EXPECT_EQ(PlayerData::Instance()->ActivityDetails->Badges, std::vector{badge});
}

TEST_F(SeasonJourney, ARankIsSkippedForGems) {
    Begin(5, 70, 30, true);
    OpenSeason();
    journey.Tap("skipRankBg");
    journey.Pass(1);
    journey.TakePicture("season_skip");
    journey.Tap("btSkip");
    ASSERT_TRUE(journey.Play([] { return Season().Rank() == 6; }, 5));
    EXPECT_EQ(PlayerData::Instance()->CurrenciesData->HardCurrency, 10u);
    for (int i = 0; i < 8; i++) {
        journey.Pass(0.7);
        journey.TakePicture("season_rank_up_" + std::to_string(i));
    }
    ASSERT_TRUE(journey.Play([] { return Page().AreInputsEnabled(); }, 15));
    EXPECT_FALSE(Season().RankUp);
    journey.ExpectWhatTheServerKnows();
    journey.Tap("skipRankBg");
    journey.Pass(1);
    journey.Tap("btSkip");
    journey.Pass(2);
    EXPECT_EQ(Season().Rank(), 6) << "too dear";
}

TEST_F(SeasonJourney, WhatNobodyCollectedComesWhenItIsOver) {
    Begin(5, 70);
    PassTime(::Season::running + ::Season::extended + 10);
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMultiplePrizePopup"); }, 30));
    EXPECT_EQ(Season().State, SeasonState::COMINGSOON);
    journey.Pass(1.5);
    journey.TakePicture("season_uncollected");
    journey.Tap("button");
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIMultiplePrizePopup"); }, 20));
    journey.Pass(2);
    journey.ExpectWhatTheServerKnows();
}

TEST_F(SeasonJourney, ThePassUnlocksTheOtherSideUntilTheLastPrizeAndTheNextSeason) {
    Begin(5, 1750);
    Services::Script<ProductStoreStandIn>().answer = ProductStoreStandIn::Answer::Pay;
    EXPECT_TRUE(Season().SeasonCompleted());
    OpenSeason();
    journey.Tap("btPass");
    ASSERT_TRUE(journey.Play([] { return IsUp("UISeasonPassPopup"); }, 5));
    journey.Pass(1);
    journey.TakePicture("season_pass_offer");
    journey.Tap("btBuy");
    ASSERT_TRUE(journey.Play([] { return Season().IsPremiumUser(); }, 10));
    journey.Pass(1);
    journey.TakePicture("season_pass_unlocked");
    ASSERT_TRUE(journey.Play([] { return Page().AreInputsEnabled(); }, 15));
    journey.TakePicture("season_with_pass");
    EXPECT_EQ(Season().HowManyClaimablesPrizes(), 60);

    // The link breaks in the middle of it.
    const auto left = std::make_shared<std::atomic<int>>(20);
    journey.Server().Run([&] {
        journey.Server().CutAfter = [left](Fault::Direction, const golf::req& message) {
            return message.type == golf::req::claim_season_pass_prize_response && --*left == 0;
        };
    });
    journey.Tap("btClaimAll");
    ASSERT_TRUE(journey.Until([&] { return *left <= 0; }, 30));
    journey.Server().Run([&] { journey.Server().CutAfter = {}; });
    ASSERT_TRUE(journey.Play(
        [&] {
            if (journey.Sees("btRetry")) journey.Tap("btRetry");
            return IsHome() && Season().HowManyClaimablesPrizes() == 0;
        },
        60));
    journey.Pass(3);
    journey.ExpectWhatTheServerKnows();
    EXPECT_TRUE(Season().AllPrizesClaimed());

    // The season ends while the player looks on, and after a while the next one begins by itself.
    OpenSeason();
    PassTime(::Season::running);
    ASSERT_TRUE(journey.Play([] { return Season().State == SeasonState::EXTENDED; }, 20));
    journey.Pass(1);
    journey.TakePicture("season_over");
    PassTime(::Season::extended);
    ASSERT_TRUE(journey.Play([&] { return Season().State == SeasonState::COMINGSOON && IsHome(); }, 20));
    journey.Pass(2);
    journey.TakePicture("home_season_soon");
    PassTime(::Season::pause);
    ASSERT_TRUE(journey.Play([] { return Season().IsActive(); }, 20));
    EXPECT_EQ(Season().seasonId, "season_2");
    EXPECT_FALSE(Season().IsPremiumUser());
    EXPECT_EQ(Season().Rank(), 1);
    journey.Pass(1);
    OpenSeason();
    ClosePopup("UISeasonWelcomePopup", "btClose");
    journey.TakePicture("season_next");
    journey.ExpectWhatTheServerKnows();
}

}  // namespace
