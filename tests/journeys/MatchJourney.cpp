// Whole matches, from the home page to the reward and back, against the practice server's bots.
#include "config/player/PlayerData.h"
#include "engine/picture/Picture.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "net/GameStatus.h"
#include "ui/screens/UIManager.h"

namespace {

class MatchJourney : public testing::Test {
protected:
    MatchJourney() {
        journey.StartGame();
        EXPECT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain"); }));
        journey.Pass(1);
    }

    static bool IsUp(const std::string& screen) { return UIManager::Instance->FindShown(screen) != nullptr; }
    static bool IsIn(GameStateTypes state) { return GameStatus::Instance()->CurrentGameState() == state; }
    static std::uint64_t Coins() { return PlayerData::Instance()->CurrenciesData->SoftCurrency; }

    void Photograph(const std::string& name) {
        if (!Picture::DrawOffscreen(720, 1280)) return;
        journey.Pass(0.05);
        journey.TakePicture(name);
        Picture::DrawNothing();
    }

    /// From the home page into the queue.
    void AskForMatch(const std::string& button) {
        journey.Tap(button);
        ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
        journey.Pass(1);
        journey.Tap("TierLogo");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMatchmaking"); }, 5));
    }

    Journey journey;
    Golfer golfer{journey};
};

TEST_F(MatchJourney, AClassicMatchLeadsToTheRewardAndHome) {
    AskForMatch("btClassic");
    journey.Pass(1);
    Photograph("match_queue");
    ASSERT_TRUE(journey.Play([] { return IsIn(GameStateTypes::PlayingStandard); }, 40));
    EXPECT_EQ(Match::Instance()->GetPlayers().size(), 5u);
    journey.Pass(2);
    Photograph("match_start");
    ASSERT_TRUE(golfer.PlayUntil([] { return Match::Instance()->ThePlayer->HoleCounter == 1; }, 150));
    journey.Pass(3);
    Photograph("match_second_hole");
    ASSERT_TRUE(golfer.PlayUntil([] { return IsIn(GameStateTypes::Reward); }));
    journey.Pass(12);
    Photograph("match_reward");
    const MatchResultsData& results = *Match::Instance()->LastMatchResults;
    EXPECT_EQ(results.Ranks.size(), 6u);
    EXPECT_GT(results.XpEarned, 0);

    journey.Tap("BtBack");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }, 10));
    journey.Pass(2);
    const std::uint64_t shown = Coins();
    journey.EndGame();
    journey.StartGame();
    ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain"); }));
    EXPECT_EQ(Coins(), shown);  // the server counts as the game does
}

}  // namespace
