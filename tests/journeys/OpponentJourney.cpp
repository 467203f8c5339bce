// A person on another device leaves the match: whoever stays goes on with the bots.
#include "config/player/PlayerData.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "net/GameStatus.h"
#include "protocol/Message.h"
#include "protocol/Profile.h"
#include "server/PlayedMatch.h"
#include "ui/screens/UIManager.h"

namespace {

class OpponentJourney : public testing::Test {
protected:
    OpponentJourney() {
        journey.StartGame();
        EXPECT_TRUE(
            journey.Until([] { return UIManager::Instance && UIManager::Instance->FindShown("UIMain") && Game().SessionStateArrived; }));
        journey.Pass(1);
        opponent = std::make_unique<PlayedMatch>(journey.Server());
        // Whoever plays for the first time would meet only bots.
        journey.Server().Run([&] {
            for (const std::string& player : {PlayerData::Instance()->Id(), opponent->Stored().Id()}) {
                golf::user_data counted;
                counted.games_played = 10;
                journey.Server().Find(player)->player.Remember("profile", counted);
            }
        });
    }

    static GameStatus& Game() { return *GameStatus::Instance(); }
    static GolfPlayer& ThePlayer() { return *Match::Instance()->ThePlayer; }

    /// Both in one match. The opponent asks first, and so drives the bots.
    void Meet() {
        opponent->Queue(1);
        journey.Tap("btClassic");
        ASSERT_TRUE(Play([] { return UIManager::Instance->FindShown("UITiersPage") != nullptr; }, 5));
        Play([] { return false; }, 1);
        journey.Tap("TierLogo");
        ASSERT_TRUE(Play([&] { return Game().IsPlayingMatches() && opponent->isPlaying; }, 40));
    }
    bool Play(const std::function<bool()>& condition, double seconds) {
        return journey.Play([&] { return Tick(), condition(); }, seconds);
    }
    bool PlayBoth(const std::function<bool()>& condition) {
        return golfer.PlayUntil([&] { return Tick(), condition(); });
    }
    void Tick() { opponent->Tick(journey.Server().Now()); }

    Journey journey;
    Golfer golfer{journey};
    std::unique_ptr<PlayedMatch> opponent;
};

}  // namespace

TEST_F(OpponentJourney, BotsOfOneWhoLeavesPlayOn) {
    ASSERT_NO_FATAL_FAILURE(Meet());
    EXPECT_EQ(opponent->Count(golf::req::change_ownership), 4);
    EXPECT_FALSE(Match::Instance()->AreAllBots());
    ASSERT_TRUE(PlayBoth([&] { return opponent->Count(golf::req::hole_completed) > 0; }));
    opponent->Send(PlayedMatch::Message(golf::req::quit_game));
    ASSERT_TRUE(journey.Play([] { return Match::Instance()->AreAllBots(); }, 10));
    EXPECT_EQ(Match::Instance()->GetPlayers().size(), 4u);
    // They are somewhere on the hole, and still finish it.
    ASSERT_TRUE(golfer.PlayUntil([] { return ThePlayer().HoleCounter == 1; }, 200));
    ASSERT_TRUE(journey.Play(
        [] {
            return std::ranges::all_of(Match::Instance()->GetPlayers(),
                                       [](const auto& bot) { return bot->ShotsCount() > 0 || bot->IsInHole; });
        },
        60));
    ASSERT_TRUE(golfer.PlayUntil([] { return Game().CurrentGameState() == GameStateTypes::Reward; }));
}
