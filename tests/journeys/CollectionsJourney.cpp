// A collection from its missing piece to the frame around the player, against the practice server.
#include "gameplay/match/Match.h"
#include "journeys/AtHome.h"
#include "journeys/Golfer.h"
#include "net/GameStatus.h"
#include "progression/collections/GolfCollectionsManager.h"
#include "progression/collections/UICollectionsPage.h"
#include "protocol/Collections.h"
#include "protocol/Message.h"
#include "server/rewards/Drops.h"

namespace {

constexpr int daisy = 501, sandpiper = 600, sunnyBall = 1;  // the first collection

class CollectionsJourney : public AtHome {
protected:
    CollectionsJourney() {
        ChangePlayer([](Player& player) {
            player.state.user_level = 5;
            for (int cards : {6001, 6100}) player.Give(cards, 4);
            for (int club : {daisy, sandpiper}) player.Give(club, player.Owned(club) > 0 ? 0 : 1);
        });
        StartAnew();
    }
    static GolfCollectionsManager& Collections() { return *GolfCollectionsManager::Instance(); }

    /// The next boxes hold only this.
    void BoxesHold(int item) {
        journey.Server().Script(golf::req::bag_request, [this, item](Client& client, const golf::req&) {
            golf::req answer = golf::Message(golf::req::bag_response);
            golf::bag_response& result = answer.bag_response_data.Make();
            result.result = golf::bag_response::success;
            result.items_won = {{.items_id = item, .quantity = 1}};
            client.player.Give(3000, -1);
            Drops::Give(client.player, result.items_won, client.server.sheets);
            client.Send(answer);
        });
    }
};

TEST_F(CollectionsJourney, TheLastPieceBringsTheFrameThatEverybodySees) {
    ASSERT_TRUE(journey.Play([] { return Collections().IsFeatureUnlockedAndReady(); }, 10));
    EXPECT_EQ(journey.Read("multiplierText"), "x1.0") << "on the home page";
    UIManager::Instance->Show("UICollectionsPage");
    ASSERT_TRUE(Shows("UICollectionsPage"));
    journey.Pass(1);
    journey.TakePicture("collections_before");

    // The missing ball is in a box that is bought right here.
    BoxesHold(sunnyBall);
    journey.Tap("buyButton");
    journey.OpenBoxes();
    ASSERT_TRUE(Shows("UICollectionsPage"));
    EXPECT_DOUBLE_EQ(Collections().LeaderBoardMultiplier(), 1);
    ASSERT_TRUE(Shows("UIMultiplePrizePopup")) << "a tier is reached";
    journey.Pass(1);
    journey.TakePicture("collections_prize");
    EXPECT_EQ(Collections().OfPlayer().frame, "frame_0") << "the frame comes with the prize";
    journey.Server().Script(golf::req::bag_request, {});
    journey.Server().Script(golf::req::claim_collections_request, [](Client& client, const golf::req&) {
        golf::req answer = golf::Message(golf::req::claim_collections_response);
        answer.claim_collections_response_data.Make().status = golf::claim_collections_response::failure;
        client.Send(answer);
    });
    journey.Tap("collectBtn");
    ASSERT_TRUE(Shows("UIFeedbackMessage")) << "the server refuses";
    journey.Server().Script(golf::req::claim_collections_request, {});
    StartAnew();
    ASSERT_TRUE(Shows("UIMultiplePrizePopup")) << "it waits over the home page";
    journey.Pass(1);
    journey.Tap("collectBtn");
    journey.OpenBoxes();
    ASSERT_TRUE(Shows("UICollectionsPage"));
    EXPECT_EQ(Collections().OfPlayer().frame, "frame_1");
    journey.Pass(1);
    journey.ExpectWhatTheServerKnows();
    journey.TakePicture("collections_after");

    // A club of it grows, and the collection with it, once both have.
    ChangePlayer([](Player& player) { player.Give(Player::Coins, 5000); });
    StartAnew();
    UIManager::Instance->Show("UICollectionsPage");
    ASSERT_TRUE(Shows("UICollectionsPage"));
    for (int club = 0; club < 2; club++) {
        journey.Pass(1);
        journey.Tap("upgrade");
        ASSERT_TRUE(journey.Play([&] { return !journey.Sees("UIInputBlockingPopup"); }, 5));
        journey.Pass(club == 0 ? 2 : 1);
    }
    journey.TakePicture("collections_grow");
    ASSERT_TRUE(journey.Play([] { return Collections().LeaderBoardMultiplier() > 1.05; }, 5));
    journey.Pass(3);
    EXPECT_FALSE(UIManager::Instance->Get<UICollectionsPage>()->IsUpgradeItem());
    journey.ExpectWhatTheServerKnows();
    journey.Tap("btBack");
    ASSERT_TRUE(Shows("UIMain"));
    EXPECT_EQ(journey.Read("multiplierText"), "x2.1");
    journey.TakePicture("collections_home");

    // In the queue, and in the ranking of a match
    journey.Tap("btClassic");
    ASSERT_TRUE(Shows("UITiersPage"));
    journey.Pass(1);
    journey.Tap("TierLogo");
    ASSERT_TRUE(Shows("UIMatchmaking"));
    journey.Pass(1);
    EXPECT_EQ(journey.Read("multiplierText"), "x2.1") << "on the player's seat";
    journey.TakePicture("collections_queue");
    ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->IsPlayingMatches(); }, 40));
    Golfer golfer{journey};
    ASSERT_TRUE(golfer.PlayUntil([] { return GameStatus::Instance()->CurrentGameState() == GameStateTypes::Reward; }));
    journey.Pass(10);
    journey.TakePicture("collections_ranking");
    const SceneObject* own = journey.Find("own");
    ASSERT_TRUE(own != nullptr);
    EXPECT_EQ(own->Parent()->FindDeep("multiplierText")->Get<Text>()->GetText(), "x2.1");
}

/// The new session lays the page out anew, in the middle of the growth.
TEST_F(CollectionsJourney, ALinkThatBreaksWhileOneGrowsLeavesNothingLocked) {
    ChangePlayer([](Player& player) {
        player.Give(Player::Coins, 5000);
        player.Give(sunnyBall, 1);
        player.Give(sandpiper, 1);
    });
    StartAnew();
    ASSERT_TRUE(Shows("UIMultiplePrizePopup"));
    journey.Pass(1);
    journey.Tap("collectBtn");
    journey.OpenBoxes();
    ASSERT_TRUE(Shows("UICollectionsPage"));
    journey.Pass(1);
    journey.CutBehind(golf::req::collections_update_rank_response);
    journey.Tap("upgrade");
    journey.ComeBack();
    journey.Pass(5);
    EXPECT_FALSE(UIManager::Instance->Get<UICollectionsPage>()->IsUpgradeItem());
}

}  // namespace
