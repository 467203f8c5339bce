// Whole matches against bots, as fast as they run: none hangs, the bots' scores lie where their levels put them, and playing five of them
// costs next to nothing. bench_matches [how many]
#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>
#include <ctime>
#include <map>
#include <utility>

#include "bots/MonkeyAgent.h"
#include "config/ConfigurationHandlers.h"
#include "config/player/PlayerData.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "net/GameStatus.h"
#include "ui/screens/UIManager.h"

namespace {

int matches = 200;

/// Seconds of work, all threads together: what else runs on the machine doesn't count.
double Now() {
    return static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}

GameStatus& Status() {
    return *GameStatus::Instance();
}
bool IsUp(const char* screen) {
    return UIManager::Instance && UIManager::Instance->FindShown(screen);
}

/// Strokes beside par on finished holes, by the bots' level.
struct Scores {
    int holes = 0, strokes = 0;
    double expected = 0;
};

class Season {
public:
    Season() {
        journey.StartGame();
        if (!journey.Until([] { return IsUp("UIMain") && Status().SessionStateArrived; }))
            throw std::runtime_error("the game doesn't start");
        journey.Pass(1);
    }

    void Play(int number) {
        const bool isRush = number % 3 == 2;
        journey.Server().Run([&] {  // money for the next one, and opponents of all levels
            Player& player = journey.Server().Find(PlayerData::Instance()->Id())->player;
            player.Give(8000, 1000);
            player.state.user_xp = 0;  // a new level would open other tiers
            golf::user_data counted;
            counted.games_played = number % 4 == 0 ? 2 : 20;
            player.Remember("profile", counted);
        });
        PlayerData::Instance()->CurrenciesData->SoftCurrency += 1000;
        journey.Tap(isRush ? "btRush" : "btClassic");
        Expect(journey.Play([] { return IsUp("UITiersPage"); }, 5), "no way to the tiers");
        journey.Pass(1);
        journey.Tap("TierLogo");
        Expect(journey.Play([] { return Status().IsPlayingMatches(); }, 40), "the match doesn't start");

        const double from = Now();
        double playedUntil = 0;
        Expect(golfer.PlayUntil([&] { return Watch(), playedUntil += 1.0 / 60, Status().IsInReward(); }, 600), "a match hangs");
        seconds += Now() - from;
        inGame += playedUntil;

        Expect(journey.Play([&] { return journey.Sees("BtBack") || journey.Sees("CollectBtn"); }, 60), "no way out of the results");
        journey.Pass(1);
        if (journey.Sees("CollectBtn")) {  // a new level
            journey.Tap("CollectBtn");
            Expect(journey.Play([&] { return journey.Sees("BtBack"); }, 60), "no way on from a new level");
            journey.Pass(1);
        }
        journey.Tap("BtBack");
        Expect(journey.Play([] { return IsUp("UIMain"); }, 10), "no way home");
        journey.Pass(2);
        balls.clear();
    }

    void Report() const {
        std::printf("%d matches, %.0f times as fast as they are played\n", matches, inGame / seconds);
        EXPECT_GE(inGame / seconds, 50);
        // All of a frame, bots included, against a tenth of a frame on the screen.
        const double frame = seconds / (inGame * 60);
        std::printf("a frame with five bots takes %.2f ms\n", frame * 1000);
        EXPECT_LE(frame, 0.1 / 60);
        for (const auto& [level, score] : scores) {
            const double mean = double(score.strokes) / score.holes, expected = score.expected / score.holes;
            std::printf("%-10s %5d holes, %+.2f strokes beside par, %+.2f by its level\n", Name(level).c_str(), score.holes, mean,
                        expected);
            EXPECT_TRUE(score.holes < 100 || std::abs(mean - expected) < 0.5);
        }
    }

private:
    /// Counts each bot's strokes when it holes out.
    void Watch() {
        for (const auto& player : Match::Instance()->GetPlayers()) {
            auto* bot = player ? player->Get<MonkeyAgent>() : nullptr;
            if (!bot || !bot->IsPlaying() || !player->CurrentHole()) continue;
            Ball& ball = balls[player->ID()];
            if (!player->IsInHole) {
                ball = {
                    .strokes = player->ShotsCount(), .par = player->CurrentHole()->Par(), .isPlayed = !player->CurrentHole()->IsShootout()};
            } else if (std::exchange(ball.isPlayed, false)) {
                Scores& score = scores[bot->Type];
                const MonkeyConfig& config = ConfigurationHandlers::Current().MonkeyConfigs->GetNew(bot->Type);
                score.holes++;
                score.strokes += ball.strokes - ball.par;
                for (const BotCalibration& calibration : config.CalibrationsClassic)
                    score.expected += calibration.Rate * calibration.DistanceFromPar;
            }
        }
    }

    struct Ball {
        int strokes = 0, par = 0;
        bool isPlayed = false;
    };
    Journey journey;
    Golfer golfer{journey};
    std::map<std::uint32_t, Ball> balls;
    std::map<BotLevel, Scores> scores;
    double seconds = 0, inGame = 0;
};

}  // namespace

TEST(Matches, OneAfterTheOther) {
    Season season;
    for (int i = 0; i < matches && !HasFailure(); i++) {
        SCOPED_TRACE(i);
        season.Play(i);
    }
    season.Report();
}

int main(int count, char** words) {
    testing::InitGoogleTest(&count, words);
    if (count > 1) matches = std::atoi(words[1]);
    return RUN_ALL_TESTS();
}
