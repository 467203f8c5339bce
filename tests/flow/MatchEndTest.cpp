#include "MatchWorld.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "flow/match/MatchEnd.h"
#include "gameplay/match/Match.h"

/// Among equals the player is shown first, but not on a place whose prize went to somebody else.
TEST(MatchEnd, ATieBehindTheWinnersBringsNoPrize) {
    MatchWorld world("forest_practice");
    Match& match = SceneObject::Create("Match").Add<Match>();
    match.ThePlayer = world.player;
    match.GolfPlayerTemplate = "golfPlayer";
    match.ShootoutHoleId = 1;
    std::vector<golf::rank_data> ranks;
    for (std::uint32_t id : {2u, 3u, 4u, 5u, 1u, 6u}) {
        if (id > 1) match.AddPlayer(golf::golf_player{.id = id});
        const int place = static_cast<int>(ranks.size()) + 1;
        ranks.push_back({.match_id = id, .position = place, .points = place < 3 ? 8 : place < 6 ? 9 : 12});
    }
    match.LastMatchResults = MatchResultsData{.TierCfg = ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(1)};
    SceneObject::Create("Game").Add<MatchEnd>().UpdateRanks(ranks);
    EXPECT_EQ(match.LastMatchResults->PlayerRank, 4);
}
