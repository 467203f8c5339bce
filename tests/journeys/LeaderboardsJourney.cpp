// The weekly competition: from a win to a place, over the week's end to the prizes.
#include "config/player/PlayerData.h"
#include "journeys/QuietHome.h"
#include "journeys/SignIn.h"
#include "net/login/GolfLoginFlow.h"
#include "protocol/Message.h"
#include "seasons/leaderboards/UILeaderboardPage.h"
#include "server/Client.h"
#include "server/Profile.h"
#include "server/Tier.h"
#include "server/people/Boards.h"
#include "server/rewards/Progress.h"
#include "ui/screens/UIManager.h"

namespace {

class LeaderboardsJourney : public testing::Test {
protected:
    LeaderboardsJourney() {
        journey.StartGame();
        SignIn(journey);
    }

    static bool IsUp(const char* screen) { return UIManager::Instance && UIManager::Instance->FindShown(screen); }
    static LeaderboardsManager& Boards() { return *LeaderboardsManager::Instance(); }
    static std::uint64_t Coins() { return PlayerData::Instance()->CurrenciesData->SoftCurrency; }
    void WinMatches(int count) {
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] {
            Client& client = *journey.Server().Find(id);
            for (int i = 0; i < count; i++)
                Progress::Pay(client.server, client.player, Tier::All(client.server.sheets).front(), {.position = 1});
            client.server.Save(client);
        });
    }
    void WaitForHome() {
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain"); }));
        journey.Pass(1);
    }
    void Restart() {
        journey.EndGame();
        journey.StartGame();
        WaitForHome();
    }
    void OpenBoard(const std::string& tab) {
        if (!IsUp("UILeaderboardPage")) {
            WaitForQuietHome(journey);
            journey.Tap("Leaderboard");
            ASSERT_TRUE(journey.Play([] { return IsUp("UILeaderboardPage"); }, 5));
            journey.Pass(1);
        }
        journey.Tap(*journey.Find("tabs")->FindDeep(tab));
        ASSERT_TRUE(journey.Play([&] { return !journey.Sees("LoadingFillScroller"); }, 10));
        journey.Pass(0.5);
    }
    /// A board that the player stands on shows him, wherever it is scrolled to.
    void ExpectOwnRowInSight() {
        LeaderboardListAdapter& list = *journey.Find("newScroller")->Get<LeaderboardListAdapter>();
        for (double part : {1.0, 0.5, 0.0}) {
            list.SetNormalizedPosition(part);
            journey.Pass(0.2);
            int seen = 0;
            for (const Ref<UILeaderboardItem>& row : list.VisibleRows()) seen += row->UserId() == PlayerData::Instance()->Id();
            for (const Ref<UILeaderboardItem>& card : {list.playerLeaderboardItemTop, list.playerLeaderboardItemBottom})
                seen += card->Object().IsActive();
            EXPECT_GE(seen, 1) << part;
        }
    }

    Journey journey;
};

TEST_F(LeaderboardsJourney, LeadsFromAWinOverTheWeeksEndToThePrizes) {
    WinMatches(12);
    Restart();
    for (const char* tab : {"league", "friends", "country", "world"}) {
        SCOPED_TRACE(tab);
        ASSERT_NO_FATAL_FAILURE(OpenBoard(tab));
        journey.TakePicture(std::string("board_") + tab);
        ExpectOwnRowInSight();
    }
    const double scrolledTo = journey.Find("newScroller")->Get<LeaderboardListAdapter>()->Offset();
    journey.Tap("Home");
    WaitForHome();
    ASSERT_NO_FATAL_FAILURE(OpenBoard("world"));
    EXPECT_NEAR(journey.Find("newScroller")->Get<LeaderboardListAdapter>()->Offset(), scrolledTo, 1) << "where the player left it";
    const std::string id = PlayerData::Instance()->Id();
    const std::uint64_t before = Coins();

    // The week ends while the game is open.
    const double left = Boards().TimeToNextCompetition();
    journey.EndGame();
    journey.Server().Advance(left - 30);
    Restart();
    ASSERT_TRUE(journey.Play([] { return Boards().HasEndedMeanwhile(); }, 60));
    WaitForQuietHome(journey);
    journey.Tap("Leaderboard");
    ASSERT_TRUE(journey.Play([] { return IsUp("UILeaderboardPrizePopup"); }, 20));
    journey.Pass(1.5);
    journey.TakePicture("board_prizes");
    EXPECT_EQ(Coins(), before) << "not collected yet";

    // The link breaks while the popup is open: the next session's balance has the prizes, and they come once more to be collected.
    journey.Server().Run([&] { journey.Server().Find(id)->Disconnect(golf::disconnect::network_error); });
    journey.Play(
        [&] {
            if (journey.Sees("btRetry")) journey.Tap("btRetry");
            return false;
        },
        8);
    if (IsUp("UILeaderboardPrizePopup")) journey.Tap("collectBtn");
    ASSERT_TRUE(journey.Play([] { return !IsUp("UILeaderboardPrizePopup"); }, 20));
    journey.Pass(2);
    journey.ExpectWhatTheServerKnows();

    Restart();
    journey.Pass(3);
    EXPECT_FALSE(IsUp("UILeaderboardPrizePopup")) << "once";
    journey.ExpectWhatTheServerKnows();
    ASSERT_NO_FATAL_FAILURE(OpenBoard("league"));
    journey.Tap("btLastWeekResults");
    journey.Pass(1);
    journey.TakePicture("board_last_week");
    // Behind it is the board of a week that has only just begun.
    const UIObject* lastWeek = UIManager::Instance->FindShown("UILeaderboardLastWeekResultsPopup");
    ASSERT_TRUE(lastWeek);
    EXPECT_FALSE(lastWeek->Object().FindDeep("NoResultsGo")->IsActive());
    journey.Tap("btClose");
    journey.Pass(1);

    // Somebody else on the same device sees nothing of all that.
    GolfLoginFlow::Instance()->LogOut();
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("PlayAsGuestButton"); }));
    journey.Pass(1);
    journey.Tap("PlayAsGuestButton");
    WaitForHome();
    EXPECT_NE(PlayerData::Instance()->Id(), id);
    ASSERT_NO_FATAL_FAILURE(OpenBoard("world"));
    journey.Tap("btLastWeekResults");
    journey.Pass(1);
    EXPECT_TRUE(journey.Sees("NoResultsGo"));
    journey.ExpectWhatTheServerKnows();
}

/// A server may name the player among his friends alone.
TEST_F(LeaderboardsJourney, WhoStandsOnlyAmongHisFriendsIsThereToo) {
    WinMatches(12);
    journey.Server().Script(golf::req::get_leaderboard_request, [&](Client& client, const golf::req&) {
        golf::leaderboard standings = ::Boards::Of(client.server, client.player);
        standings.user_friends_leaderboard.clear();
        client.Send(golf::Message<golf::req::get_leaderboard_response>(standings));
    });
    ASSERT_NO_FATAL_FAILURE(OpenBoard("friends"));
    EXPECT_FALSE(journey.Sees("NoResultsGo"));
    ExpectOwnRowInSight();
}

TEST_F(LeaderboardsJourney, WhoHasWonNothingReadsAboveHisFriendsWhatToDo) {
    ASSERT_NO_FATAL_FAILURE(OpenBoard("friends"));
    ASSERT_TRUE(journey.Sees("NoResultsGo"));
    journey.TakePicture("board_friends_not_won");
    const auto& list = *journey.Find("newScroller")->Get<LeaderboardListAdapter>();
    ASSERT_FALSE(list.VisibleRows().empty());
    const float message = RectPlace::Of(*journey.Find("NoResultsGo")).WorldCorners()[0].y;
    EXPECT_LT(RectPlace::Of(list.VisibleRows().front()->Object()).WorldCorners()[1].y, message);
}

}  // namespace
