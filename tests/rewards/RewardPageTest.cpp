// The page after a match. Pictures go to the build's folder "pictures".
#include "config/handlers/ProgressionConfigurationHandlers.h"
#include "menu/doors/Promotions.h"
#include "menu/doors/Season.h"
#include "rewards/AfterMatch.h"
#include "rewards/match/UILevelUpPopup.h"

namespace {

using enum GolfPlayer::ShootoutStatus;

TEST(RewardPage, PaysOnceWheneverThePlayerLeaves) {
    for (float moment : {0.0f, 0.5f, 1.5f, 2.2f, 3.0f, 4.0f, 6.0f, 9.0f}) {
        SCOPED_TRACE(moment);
        AfterMatch world;
        world.Finish(1);
        MatchResultsData& results = *world.match->LastMatchResults;
        results.IsLevellingUp = true;
        results.PrevLevel = 3;
        results.NewLevel = 5;
        int awardedCoins = 0, awardedGems = 0;
        for (int level : {3, 4}) {
            const XpProgressionConfig& row = *ConfigurationHandlers::Current().XpProgressionConfigs->progressDictionary.Find(level);
            (row.SoftCurrencyAward > 0 ? awardedCoins : awardedGems) +=
                row.SoftCurrencyAward > 0 ? row.SoftCurrencyAward : row.HardCurrencyAward;
        }
        const uint64_t coins = world.Coins() + static_cast<uint64_t>(results.Winnings + awardedCoins);
        const uint64_t gems = world.Gems() + static_cast<uint64_t>(awardedGems);

        world.Show();
        world.RunFor(moment);
        if (moment > 5 && world.Screens().FindShown("UILevelUpPopup")) world.Screens().Get<UILevelUpPopup>()->Signal_OnCollectRelease();
        world.Screens().HideAll<UIPopup>();
        world.Screens().HideAll<UIPage>();
        world.RunFor(0.5f);
        EXPECT_EQ(world.Coins(), coins);
        EXPECT_EQ(world.Gems(), gems);

        world.Show();  // as after a box was opened
        world.RunFor(2);
        EXPECT_EQ(world.Coins(), coins);
        EXPECT_TRUE(world.Page().BtBack->IsActive()) << "nothing is won again: only the ranking comes";
        EXPECT_FALSE(world.Page().prizes->YouWin->IsActive());
    }
}

TEST(RewardPage, GoesOnAtEachTap) {
    AfterMatch world;
    world.Finish(1);
    world.match->LastMatchResults->BoxEarned = 3101;
    const uint64_t coins = world.Coins() + static_cast<uint64_t>(world.match->LastMatchResults->Winnings);
    world.Show();
    float passed = 0;
    for (; passed < 9 && !world.Page().BtBack->IsActive(); passed += 0.1f) {
        world.TapAnywhere();
        world.RunFor(0.1f - 2 / 60.0f);
    }
    EXPECT_LT(passed, 3.5f) << "the same takes 8 seconds at leisure";
    EXPECT_EQ(world.Coins(), coins);
}

/// Notes where its points are asked to show themselves.
struct SeasonOfTest final : Component, ISeason {
    Vector3 place;
    void OnWake() override { ServeRoomsBelow<ISeason>(this); }
    bool IsActive() const override { return true; }
    bool IsPremiumUser() const override { return false; }
    int Rank() const override { return 1; }
    bool TakePoints(int) override { return true; }
    float ShowPoints(const Vector3& from, int) override { return place = from, 1; }
    void OfferPass() override {}
};

TEST(RewardPage, ShowsAllPrizesInOnePlace) {
    AfterMatch world;
    const SeasonOfTest& season = SceneObject::Create("Season").Add<SeasonOfTest>();
    world.Finish(1);
    world.match->LastMatchResults->SeasonPoint = 10;
    world.Show();
    Vector3 coins;
    for (int tenth = 0; tenth < 60 && season.place == Vector3(); tenth++) {
        if (coins == Vector3() && world.Page().prizes->GoldReward->IsActive()) coins = world.Page().prizes->GoldReward->Position();
        world.RunFor(0.1f);
    }
    EXPECT_LT(Vector3::Distance(season.place, coins), 0.01f);
}

/// Has one offer, and counts how often it was shown.
struct PromotionsOfTest final : Component, IPromotions {
    int offered = 0;
    void OnWake() override { ServeRoomsBelow<IPromotions>(this); }
    ShopBadge GetShopBadge() const override { return {}; }
    bool IsOfferActive(const std::string&) const override { return true; }
    bool WantsStartPagePopup() const override { return false; }
    std::string LobbyButtonLayout() const override { return {}; }
    bool OfferCoins() override { return ++offered; }
};

TEST(RewardPage, WithoutCoinsAnOfferComesOnceAndThenTheShop) {
    AfterMatch world;
    const PromotionsOfTest& promotions = SceneObject::Create("Promotions").Add<PromotionsOfTest>();
    world.Finish(5);
    world.player->CurrenciesData->SoftCurrency = 0;
    const auto isShopAskedFor = [&] { return world.Screens().FindShown("UIComingSoonPopup") != nullptr; };  // no shop is built here
    for (int visit = 1; visit <= 2; visit++) {
        world.Show();
        world.RunFor(6);
        world.Page().Signal_OnBtPlayAgainClick();
        EXPECT_EQ(promotions.offered, visit);
        EXPECT_FALSE(isShopAskedFor());
        world.Page().Signal_OnBtPlayAgainClick();
        EXPECT_EQ(promotions.offered, visit);
        EXPECT_TRUE(isShopAskedFor());
        world.Screens().HideAll<UIPopup>();
        world.Screens().HideAll<UIPage>();
        world.RunFor(1);
    }
}

TEST(RewardPage, NumbersTies) {
    struct Row {
        int score, time;
        GolfPlayer::ShootoutStatus status;
    };
    struct Case {
        const char* what;
        std::vector<Row> rows;
        bool withShootout;
        std::vector<int> places, stopwatches, times;
    };
    for (const Case& test : {
             Case{"three with one score",
                  {{7, 10'000}, {7, 11'000}, {7, 12'000}, {9, 5'000}},
                  false,
                  {1, 2, 3, 4},
                  {1, 2, 3, 0},
                  {100, 110, 120, 50}},
             Case{"times that read the same",
                  {{3, 10'000}, {3, 10'020}, {3, 10'040}, {3, 0}},
                  false,
                  {1, 2, 3, 4},
                  {1, 2, 3, 4},
                  {100, 101, 102, 0}},
             Case{"cut short, before anybody holed out", {{0, 0}, {0, 0}}, false, {1, 2}, {0, 0}, {0, 0}},
             Case{"a tie that nobody played off", {{7, 0, normal}, {7, 0, normal}, {8, 0, normal}}, true, {1, 1, 3}, {1, 2, 0}, {0, 0, 0}},
             Case{"a tie that was played off", {{7, 0, shootout_done}, {7, 0, shootout_done}}, true, {1, 2}, {1, 2}, {0, 0}},
         }) {
        SCOPED_TRACE(test.what);
        std::vector<PlayerInRankData> ranks;
        for (const Row& row : test.rows) {
            PlayerInRankData rank;
            rank.score = row.score;
            rank.time = row.time;
            rank.shootoutStatus = row.status;
            ranks.push_back(rank);
        }
        const ShootoutInfo shootout;
        const std::vector<RankRow> rows =
            MakeRankRows(ranks, {{.ID = 9, .displayName = "Gone"}}, 6, test.withShootout ? &shootout : nullptr);
        ASSERT_EQ(rows.size(), ranks.size() + 1);
        for (size_t i = 0; i < ranks.size(); i++) {
            EXPECT_EQ(rows[i].place, test.places[i]) << i;
            EXPECT_EQ(rows[i].stopwatch, test.stopwatches[i]) << i;
            EXPECT_EQ(ranks[i].time / 100, test.times[i]) << i;
        }
        EXPECT_TRUE(rows.back().hasLeft);
    }
}

TEST(RewardPage, Pictures) {
    {
        AfterMatch world;
        world.Finish(1);
        world.match->LastMatchResults->BoxEarned = 3101;
        world.Show();
        world.RunFor(2.2f);
        world.Photograph("reward_win_coins");
        world.RunFor(2);
        world.Photograph("reward_win_xp");
        world.RunFor(1.9f);
        world.Photograph("reward_win_box");
        world.RunFor(3);
        world.Photograph("reward_win");
    }
    {
        AfterMatch world;
        world.Finish(5);
        world.match->PlayerThatHaveLeft = {{.ID = 14, .displayName = "Wren", .longUserId = "Guest_77"}};
        world.match->LastMatchResults->Ranks.pop_back();
        world.Show();
        world.RunFor(8);
        world.Photograph("reward_loss");
    }
    {
        AfterMatch world;
        world.Finish(2);
        world.match->ShootoutHoleId = 4001;
        auto& ranks = world.match->LastMatchResults->Ranks;
        for (size_t i : {0, 1}) {
            ranks[i].shootoutStatus = shootout_done;
            ranks[i].shootoutPosition = static_cast<int>(i) + 1;
            ranks[i].shootoutFlagDist = 1.3f + static_cast<float>(i);
        }
        ranks[2].shootoutStatus = ranks[3].shootoutStatus = shootout_in_progress;
        world.Show();
        world.RunFor(9);
        world.Photograph("reward_shootout");
    }
    {
        AfterMatch world;
        world.Finish(3, GameplayTypes::rush);
        for (size_t i : {3, 4, 5}) world.match->LastMatchResults->Ranks[i].time = 0;
        MatchResultsData& results = *world.match->LastMatchResults;
        results.IsLevellingUp = true;
        results.PrevLevel = 3;
        results.NewLevel = 4;
        world.Show();
        for (int i = 0; i < 12 && !world.Screens().FindShown("UILevelUpPopup"); i++) world.RunFor(1);
        world.RunFor(1);
        world.Photograph("level_up");
        world.Screens().Get<UILevelUpPopup>()->Signal_OnCollectRelease();
        world.RunFor(3);
        world.Photograph("reward_rush");
    }
}

}  // namespace
