// The player's way through a season, as the manager reckons it.
#include "config/ConfigurationHandlers.h"
#include "config/handlers/SeasonConfigurationHandler.h"
#include "matchview/MatchPages.h"
#include "seasons/pass/SeasonManager.h"

namespace {

using Status = SeasonManager::SeasonStatusServerData;

class Season : public testing::Test {
protected:
    Season() { Receive({}, true); }

    void Receive(Status status, bool isNewUser = false) {
        if (status.ID.empty()) status.ID = "season_1";
        if (status.state == SeasonState::INACTIVE) status.state = SeasonState::ACTIVE;
        if (status.secsToEnd == 0) status.secsToEnd = 1000;
        season.OnSeasonStatusReceived(status, isNewUser);
    }

    MatchPages world;
    SeasonManager& season = SceneObject::Create("Season").Add<SeasonManager>();
};

/// The ranks of this season end at 0, 15, 30, 45 ... 1570, 1750 points.
TEST_F(Season, PointsLeadFromRankToRank) {
    struct Case {
        int points, rank, step, cap;
    };
    for (const auto& [points, rank, step, cap] : {Case{0, 1, 0, 15}, Case{14, 1, 14, 15}, Case{15, 2, 0, 15}, Case{40, 3, 10, 15},
                                                  Case{1749, 29, 179, 180}, Case{1750, 30, 180, 180}}) {
        SCOPED_TRACE(points);
        const SeasonManager::ProgressionData data = season.PointsToProgressionData(points);
        EXPECT_EQ(data.rank, rank);
        EXPECT_EQ(data.progressionStep, step);
        EXPECT_EQ(data.progressionStepCap, cap);
    }
}

TEST_F(Season, APrizeIsThereForWhoEarnedItAndOnce) {
    using enum ItemDataStatus;
    struct Case {
        bool hasPass, isClaimed;
        int rank;
        PrizeType type;
        ItemDataStatus status;
    };
    for (const auto& [hasPass, isClaimed, rank, type, status] :
         {Case{false, false, 2, PrizeType::FREE, CLAIMABLE}, Case{false, true, 2, PrizeType::FREE, CLAIMED},
          Case{false, false, 3, PrizeType::FREE, UNCLAIMABLE}, Case{false, false, 2, PrizeType::PREMIUM1, LOCKED},
          Case{true, false, 2, PrizeType::PREMIUM1, CLAIMABLE}, Case{true, true, 2, PrizeType::PREMIUM1, CLAIMED}}) {
        SCOPED_TRACE(static_cast<int>(status));
        Status now{.isPremiumUser = hasPass, .points = 40};
        if (isClaimed) now.claimedPrizes = {{rank, type}};
        Receive(now);
        EXPECT_EQ(season.GetItemStatus(rank, type), status);
    }
    EXPECT_EQ(season.HowManyClaimablesPrizes(), 5) << "six prizes of three ranks, one of them claimed";
}

/// What the page shows of a change that it hasn't shown yet; another season has nothing to show of the last one.
TEST_F(Season, ARankIsGainedOnce) {
    ItemDataStatus shown{};
    EXPECT_TRUE(season.TakePoints(20));
    EXPECT_TRUE(season.RankUp);
    ASSERT_TRUE(season.GetPreviousItemStatus(1, PrizeType::FREE, shown));
    EXPECT_EQ(shown, ItemDataStatus::UNCLAIMABLE) << "the page moves it";
    Receive({.ID = "season_2"});
    EXPECT_FALSE(season.RankUp);
    EXPECT_EQ(season.LastSeenProgressionData.rank, 1);

    Receive({.points = 1750});
    EXPECT_FALSE(season.TakePoints(10)) << "all ranks are complete";
    Receive({.state = SeasonState::EXTENDED, .points = 10});
    EXPECT_FALSE(season.TakePoints(10)) << "over";
    season.OnSeasonStatusReceived({.ID = "season_unknown", .state = SeasonState::ACTIVE}, false);
    EXPECT_EQ(season.State, SeasonState::INACTIVE);
}

}  // namespace
