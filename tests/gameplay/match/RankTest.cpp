#include "MatchWorld.h"
#include "gameplay/match/Match.h"
#include "protocol/Match.h"

namespace {

/// Four who play on one hole; the first is the local player.
class Ranks : public testing::Test {
protected:
    Ranks() {
        match.ThePlayer = world.player;
        match.GolfPlayerTemplate = "golfPlayer";
        world.player->TotalScore = 0;
        for (std::uint32_t id : {2u, 3u, 4u}) {
            golf::golf_player player;
            player.id = id;
            match.AddPlayer(player);
        }
        match.RankManager.Initialize();
    }

    struct Standing {
        std::uint32_t id;
        int score;
        float time;
        int holes = 0;
    };
    std::vector<std::uint32_t> Order(const std::vector<Standing>& standings) {
        for (const auto& [id, score, time, holes] : standings) {
            GolfPlayer& player = *match.GetPlayerById(id);
            player.TotalScore = score;
            player.HoleInTime = time;
            player.HoleCounter = holes;
        }
        match.RankManager.UpdateUsersRank();
        std::vector<std::uint32_t> order;
        for (const Ref<GolfPlayer>& player : match.RankManager.OrdererPlayers) order.push_back(player->ID());
        return order;
    }

    MatchWorld world{"forest_practice"};
    Match& match = SceneObject::Create("Match").Add<Match>();
};

using Ids = std::vector<std::uint32_t>;

TEST_F(Ranks, FewestStrokesThenTheFastest) {
    world.game->state = GameStateTypes::PlayingStandard;
    EXPECT_EQ(Order({{1, 4, 9}, {2, 0, 0}, {3, 3, 20}, {4, 4, 8}}), (Ids{3, 4, 1, 2})) << "nobody's score is the worst";
    EXPECT_EQ(Order({{1, 4, 8}, {2, 4, 8}, {3, 4, 8}, {4, 4, 8}}).back(), 1u) << "among equals the local player is last";
}

TEST_F(Ranks, InARushWhoHasMoreHoles) {
    world.game->state = GameStateTypes::PlayingRush;
    EXPECT_EQ(Order({{1, 0, 0, 1}, {2, 0, 0, 0}, {3, 0, 0, 2}, {4, 0, 0, 0}}).front(), 3u);
}

TEST_F(Ranks, WhoHasHoledOutLeadsUntilTheNextHole) {
    world.game->state = GameStateTypes::PlayingStandard;
    world.RunFrame();
    match.GetPlayerById(4)->OnReachHole();
    EXPECT_EQ(Order({{1, 3, 5}, {2, 2, 5}, {3, 4, 5}, {4, 9, 9}}).front(), 4u);
    world.stage->OnFadeForLoadingNextHole.Raise();
    EXPECT_EQ(Order({{1, 3, 5}, {2, 2, 5}, {3, 4, 5}, {4, 9, 9}}).front(), 2u);
}

TEST_F(Ranks, WhoLeavesIsOutOfEverything) {
    world.game->state = GameStateTypes::PlayingStandard;
    match.LastMatchResults = MatchResultsData{.Ranks = {{.PlayerID = 2}, {.PlayerID = 3}}};
    match.DestroyPlayer(2, true);
    match.DestroyPlayer(2, true);
    EXPECT_EQ(match.GetPlayerById(2), nullptr);
    EXPECT_EQ(match.PlayerThatHaveLeft.size(), 1u);
    EXPECT_EQ(match.LastMatchResults->Ranks.size(), 1u);
    EXPECT_EQ(match.RankManager.OrdererPlayers.size(), 3u);
}

}  // namespace
