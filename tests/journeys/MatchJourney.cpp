// Whole matches, from the home page to the reward and back, against the practice server's bots.
#include "config/player/PlayerData.h"
#include "engine/device/Input.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/Hole.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "matchview/page/UIIngameRank.h"
#include "net/GameStatus.h"
#include "net/login/GolfLoginFlow.h"
#include "presentation/audio/GameAudioManager.h"
#include "protocol/Message.h"
#include "rewards/match/UIRewardInfo.h"
#include "server/Client.h"
#include "server/PlayedMatch.h"
#include "server/Profile.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

namespace {

class MatchJourney : public testing::Test {
protected:
    MatchJourney() {
        journey.StartGame();
        EXPECT_TRUE(journey.Until([] { return IsHome(); }));
        journey.Pass(1);
    }

    /// Somebody's first match is played alone, and never played off.
    void CountMatch(const std::string& userId) {
        PracticeServer& server = journey.Server();
        server.Run([&] { Profile::CountMatch(server.Find(userId)->player, {}); });
    }

    static bool IsUp(const std::string& screen) { return UIManager::Instance && UIManager::Instance->FindShown(screen); }
    static bool IsHome() { return IsUp("UIMain") && Game().SessionStateArrived; }
    static GameStatus& Game() { return *GameStatus::Instance(); }
    static bool IsIn(GameStateTypes state) { return Game().CurrentGameState() == state; }
    static GolfPlayer& ThePlayer() { return *Match::Instance()->ThePlayer; }
    /// Where everybody is, for whoever reads why a match didn't go on.
    static std::string Places() {
        const auto describe = [](const GolfPlayer& player) {
            return "\nball " + std::to_string(player.ID()) + ": place " + std::to_string(player.HoleCounter) + " of the match, hole " +
                   (player.CurrentHole() ? std::to_string(player.CurrentHole()->Id()) : "none") + ", shots " +
                   std::to_string(player.ShotsCount()) + (player.IsInHole ? ", in the cup" : "") + (player.IsMoving() ? ", rolling" : "") +
                   ", to go " + std::to_string(player.DistanceFromGoal());
        };
        std::string places = describe(ThePlayer());
        for (const Ref<GolfPlayer>& other : Match::Instance()->GetPlayers())
            if (other) places += describe(*other);
        return places;
    }

    /// From the home page into the queue.
    void AskForMatch(const std::string& button) {
        journey.Tap(button);
        ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
        journey.Pass(1);
        journey.Tap("TierLogo");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMatchmaking"); }, 5));
    }
    void StartMatch(const std::string& button) {
        AskForMatch(button);
        ASSERT_TRUE(journey.Play([] { return Game().IsPlayingMatches(); }, 40));
    }
    /// Nobody's strokes may count, so that all are equal.
    void PlayToShootout() {
        const auto isInShootout = [] {
            return AppStateManager::Instance()->GetState().MajorState() == StateManager::State::In_Game_Shootout;
        };
        for (int match = 0; match < 5 && !isInShootout(); match++) {
            if (match > 0) GoHome();  // who didn't finish a hole in time pays for it, and then there may be no tie
            StartMatch("btClassic");
            ASSERT_TRUE(golfer.PlayUntil([&] { return isInShootout() || IsIn(GameStateTypes::Reward); }));
        }
        ASSERT_TRUE(isInShootout());
    }
    void QuitByPause() {
        journey.Tap("pauseBtn");
        journey.Pass(1);
        journey.Tap("btQuitMatch");
        journey.Pass(1);
        journey.Tap("btQuit");
    }
    void GoHome() {
        ASSERT_TRUE(journey.Play([&] { return journey.Sees("BtBack"); }, 60));
        journey.Pass(1);
        journey.Tap("BtBack");
        ASSERT_TRUE(journey.Play([] { return IsHome(); }, 10));
        journey.Pass(2);
    }

    /// All that a player would miss.
    static std::string Possessions() {
        const PlayerData& player = *PlayerData::Instance();
        return std::to_string(player.CurrenciesData->SoftCurrency) + " coins, " + std::to_string(player.CurrenciesData->HardCurrency) +
               " gems, level " + std::to_string(player.ActivityDetails->Level()) + ", " + std::to_string(player.ActivityDetails->Xp) +
               " xp";
    }
    void ExpectServerAgrees() {
        const std::string shown = Possessions();
        journey.EndGame();
        journey.StartGame();
        ASSERT_TRUE(journey.Until([] { return IsHome() && Game().UserInfoArrived; }));
        EXPECT_EQ(shown, Possessions());
    }

    void CutBehind(std::function<bool(golf::req::type_enum)> isLast) {
        journey.Server().Run([&] {
            journey.Server().CutAfter = [isLast = std::move(isLast)](Fault::Direction, const golf::req& message) {
                return isLast(message.type);
            };
        });
    }

    Journey journey;
    Golfer golfer{journey};
};

TEST_F(MatchJourney, AClassicMatchLeadsToTheRewardAndHome) {
    AskForMatch("btClassic");
    journey.Pass(1);
    journey.TakePicture("match_queue");
    ASSERT_TRUE(journey.Play([] { return IsIn(GameStateTypes::PlayingStandard); }, 40));
    EXPECT_EQ(Match::Instance()->GetPlayers().size(), 5u);
    journey.Pass(2);
    journey.TakePicture("match_start");
    const auto isOnSecondHole = [] { return ThePlayer().HoleCounter == 1 && !ThePlayer().IsInHole; };  // the others may be quicker
    ASSERT_TRUE(golfer.PlayUntil([&] { return ThePlayer().IsInHole || isOnSecondHole(); }, 150)) << Places();
    journey.Pass(0.3);
    journey.TakePicture("match_holed");
    ASSERT_TRUE(golfer.PlayUntil(isOnSecondHole, 150)) << Places();
    journey.Pass(6);
    journey.TakePicture("match_second_hole");
    ASSERT_TRUE(golfer.PlayUntil([] { return IsIn(GameStateTypes::Reward); }));
    const MatchResultsData& results = *Match::Instance()->LastMatchResults;
    EXPECT_EQ(results.Ranks.size(), 6u);
    EXPECT_GT(results.XpEarned, 0);
    journey.Pass(12);
    journey.TakePicture("match_reward");
    GoHome();
    ExpectServerAgrees();
}

TEST_F(MatchJourney, ARushEndsForEachByItself) {
    StartMatch("btRush");
    ASSERT_TRUE(golfer.PlayUntil([] { return ThePlayer().HoleCounter == 1; }, 100));
    journey.Pass(2);
    journey.TakePicture("rush_second_hole");
    ASSERT_TRUE(golfer.PlayUntil([] { return IsIn(GameStateTypes::Reward); }));
    journey.Pass(8);
    journey.TakePicture("rush_reward");
    GoHome();
    ExpectServerAgrees();
}

TEST_F(MatchJourney, SigningInBehindAMatchBeginsANewSession) {
    StartMatch("btRush");
    ASSERT_TRUE(golfer.PlayUntil([] { return IsIn(GameStateTypes::Reward); }));
    journey.Pass(8);
    GolfLoginFlow::Instance()->LoginWithFacebook();
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("UIGenericPrizePopup"); })) << "the session tells what one gets for it";
    journey.Pass(1);
    journey.Tap("continueBtn");
    journey.Pass(4);
    journey.ExpectWhatTheServerKnows();
}

/// Another person in the same match: a client that plays by the clock, without a picture.
class Rival {
public:
    explicit Rival(Journey& journey) : journey(journey), play(journey.Server()) {
        journey.EachFrame = [this] { play.Tick(Now()); };
    }
    ~Rival() { journey.EachFrame = {}; }
    double Now() const {
        double now = 0;
        journey.Server().Run([&] { now = journey.Server().Now(); });
        return now;
    }

    Journey& journey;
    PlayedMatch play;
};

TEST_F(MatchJourney, TwoPeopleSeeTheSameMatch) {
    Rival rival(journey);
    CountMatch(PlayerData::Instance()->Id());
    CountMatch(rival.play.state.user_id);
    AskForMatch("btClassic");
    rival.play.Queue(1);
    ASSERT_TRUE(journey.Play([] { return Game().IsPlayingMatches(); }, 40));
    const GolfPlayer* other = Match::Instance()->GetPlayerById(rival.play.Id());
    ASSERT_TRUE(other && !other->IsBot());
    ASSERT_TRUE(golfer.PlayUntil([] { return IsIn(GameStateTypes::Reward); }));

    const std::vector<golf::rank_data>& theirs = rival.play.Last(golf::req::update_user_stats)->update_user_stats_data->rank;
    const std::vector<PlayerInRankData>& ours = Match::Instance()->LastMatchResults->Ranks;
    ASSERT_EQ(ours.size(), theirs.size());
    for (size_t place = 0; place < ours.size(); place++) {
        EXPECT_EQ(ours[place].PlayerID, theirs[place].match_id);
        EXPECT_EQ(ours[place].score, theirs[place].points);
    }
    GoHome();
    ExpectServerAgrees();
}

TEST_F(MatchJourney, ATieIsPlayedOff) {
    CountMatch(PlayerData::Instance()->Id());
    journey.Server().Script(golf::req::shot_taken, [](Client&, const golf::req&) {});
    ASSERT_NO_FATAL_FAILURE(PlayToShootout());
    journey.Pass(6);
    journey.TakePicture("shootout");
    ASSERT_TRUE(golfer.PlayUntil([] { return ThePlayer().HasCompletedShootout(); }, 25));  // the server gives up after 35
    journey.Pass(1);
    journey.TakePicture("shootout_done");
    ASSERT_TRUE(journey.Play([] { return IsIn(GameStateTypes::Reward); }, 60));
    journey.Pass(8);
    journey.TakePicture("shootout_reward");
    const std::vector<PlayerInRankData>& ranks = Match::Instance()->LastMatchResults->Ranks;
    EXPECT_LT(std::ranges::find(ranks, ThePlayer().ID(), &PlayerInRankData::PlayerID)->shootoutFlagDist, 20);
    GoHome();

    // Who lets the time run out reads the same on both pages.
    ASSERT_NO_FATAL_FAILURE(PlayToShootout());
    std::string onBoard;
    ASSERT_TRUE(journey.Play(
        [&] {
            for (const UIIngameRankItem* row : journey.TheWorld().FindAll<UIIngameRankItem>())
                if (row->userId == PlayerData::Instance()->Id()) onBoard = row->TfShootoutDistance->GetText();
            return IsIn(GameStateTypes::Reward);
        },
        90));
    EXPECT_TRUE(onBoard.ends_with(" yd")) << onBoard;
    journey.Pass(8);
    const auto rows = journey.TheWorld().FindAll<UIRewardInfo>();
    const auto own = std::ranges::find_if(rows, &UIRewardInfo::IsThePlayer);
    ASSERT_NE(own, rows.end());
    EXPECT_EQ((*own)->PointsText->GetText(), onBoard);
    GoHome();
}

/// Wherever a player leaves, the way leads home, and the next match is open.
TEST_F(MatchJourney, CanBeLeftAtEachStep) {
    struct Case {
        const char* name;
        std::function<bool()> moment;
        std::function<void()> leave;
    };
    const Case cases[]{
        {"in the queue", [] { return IsUp("UIMatchmaking"); }, [&] { journey.Pass(1), journey.Tap("BackButton"); }},
        {"at the start", [] { return Game().IsPlayingMatches() && IsUp("UIIngame"); }, [&] { journey.Pass(7), QuitByPause(); }},
        {"in the cup", [&] { return golfer.PlayUntil([] { return ThePlayer().IsInHole; }, 200); }, [&] { journey.Pass(1), QuitByPause(); }},
        {"on the result", [&] { return golfer.PlayUntil([] { return IsIn(GameStateTypes::Reward); }); }, [&] { GoHome(); }},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        ASSERT_NO_FATAL_FAILURE(AskForMatch("btClassic"));
        ASSERT_TRUE(journey.Play([&] { return each.moment(); }, 400));
        each.leave();
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMain") || IsUp("UITiersPage"); }, 10));
        journey.Pass(1);
        if (IsUp("UITiersPage")) journey.Tap("btBack");
        ASSERT_TRUE(journey.Play([] { return IsHome() && !Game().IsStartedPlaying; }, 10));
        journey.Pass(2);
    }
}

/// The link breaks behind the first message of each kind; the match goes on, and nothing is lost or counted twice.
TEST_F(MatchJourney, OutlivesABrokenLink) {
    using enum golf::req::type_enum;
    const std::set<golf::req::type_enum> kinds{game_started, shot_taken, stop_moving, hole_completed, next_hole, update_user_stats};
    const auto seen = std::make_shared<std::set<golf::req::type_enum>>();  // the server asks as long as it lives
    CutBehind([kinds, seen](golf::req::type_enum type) { return kinds.contains(type) && seen->insert(type).second; });
    StartMatch("btClassic");
    ASSERT_TRUE(golfer.PlayUntil([] { return IsIn(GameStateTypes::Reward); }, 600));
    EXPECT_EQ(*seen, kinds);
    GoHome();
    ExpectServerAgrees();
}

TEST_F(MatchJourney, WhoWasAwayTooLongReadsWhyItIsOver) {
    StartMatch("btClassic");
    journey.Pass(5);
    const std::string before = Possessions();
    journey.Server().Run([&, id = ThePlayer().ID()] {
        Client& client = *journey.Server().Find(PlayerData::Instance()->Id());
        client.Send(golf::Message<golf::req::quit_game>({.match_id = id, .reason = golf::quit_game::disconnected}));
        client.Send(golf::Message(golf::req::update_user_stats));
    });
    ASSERT_TRUE(journey.Play([] { return IsIn(GameStateTypes::Reward); }, 10));
    journey.Pass(3);
    EXPECT_TRUE(journey.Sees("AwayNote"));
    EXPECT_EQ(Possessions(), before);
    journey.TakePicture("match_away");
    GoHome();
}

/// A match that hasn't begun can't be gone on with: the player hears of it and is at home again, with all that he had.
TEST_F(MatchJourney, ComesHomeWhenTheLinkBreaksBeforeTheStart) {
    const std::string before = Possessions();
    for (golf::req::type_enum kind : {golf::req::game_starting, golf::req::field_ready, golf::req::change_ownership}) {
        SCOPED_TRACE(kind);
        CutBehind([kind, isCut = false](golf::req::type_enum type) mutable { return type == kind && !std::exchange(isCut, true); });
        ASSERT_NO_FATAL_FAILURE(AskForMatch("btClassic"));
        ASSERT_TRUE(journey.Play([] { return IsUp("UINetworkPopup"); }, 40));
        journey.Pass(1);
        journey.Tap("btRetry");
        ASSERT_TRUE(journey.Play([] { return IsHome() && !IsUp("UINetworkPopup"); }, 30));
        EXPECT_FALSE(Game().IsStartedPlaying);
        journey.Pass(2);
        EXPECT_EQ(Possessions(), before);
    }
}

/// The server forms a match of those who were in the queue, though one of them has just been let out.
TEST_F(MatchJourney, BeginsForNobodyWhoHasLeftTheQueue) {
    const golf::req left = PlayedMatch::Message(golf::req::leave_game_queue);
    journey.Server().Script(left.type, [left](Client& client, const golf::req&) { client.Send(left); });
    AskForMatch("btClassic");
    journey.Pass(0.5);
    journey.Tap("BackButton");
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIMatchmaking"); }, 10));
    journey.Server().Script(left.type, {});
    EXPECT_FALSE(journey.Play([] { return Game().IsPlayingMatches(); }, 40));
    EXPECT_TRUE(IsUp("UITiersPage"));
    ExpectServerAgrees();
}

TEST_F(MatchJourney, WhoIsNotReadyInTimePaysNothing) {
    journey.Server().Script(golf::req::field_ready, [](Client&, const golf::req&) {});
    AskForMatch("btClassic");
    ASSERT_TRUE(journey.Play([] { return Game().IsStartedPlaying; }, 20));
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIMatchmaking") && !Game().IsStartedPlaying; }, 60));
    journey.Pass(2);
    EXPECT_TRUE(IsUp("UITiersPage"));
    EXPECT_TRUE(GameAudioManager::Instance->IsPlayingMusic("music_offgame"));
    ExpectServerAgrees();
}

/// A match waits for nothing that was damaged on its way: it is fetched again, or the match given up.
TEST_F(MatchJourney, GoesOnAfterADamagedMessage) {
    const auto isThrough = [] { return IsIn(GameStateTypes::Reward) || (IsHome() && !Game().IsStartedPlaying); };
    for (golf::req::type_enum kind : {golf::req::game_started, golf::req::next_hole}) {
        SCOPED_TRACE(kind);
        const auto isSpoilt = std::make_shared<bool>(false);
        journey.Server().Run([&] {
            journey.Server().Spoil = [=](const golf::req& message, std::string& frame) {
                constexpr size_t lengthBytes = 4;
                if (message.type == kind && !std::exchange(*isSpoilt, true)) frame[lengthBytes] = '\xff';
            };
        });
        ASSERT_NO_FATAL_FAILURE(AskForMatch("btClassic"));
        const auto isGivenUp = [] { return IsUp("UINetworkPopup"); };
        ASSERT_TRUE(golfer.PlayUntil([&] { return *isSpoilt && (isThrough() || isGivenUp()); }, 200)) << Places();
        if (isGivenUp()) {
            journey.Pass(1);
            journey.Tap("btRetry");
            ASSERT_TRUE(journey.Play(isThrough, 30));
        }
        if (IsIn(GameStateTypes::Reward)) GoHome();
        ExpectServerAgrees();
        journey.Pass(1);
    }
}

}  // namespace
